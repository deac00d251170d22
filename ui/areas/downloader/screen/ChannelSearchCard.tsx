/*
 * Draws the card where the user types a channel and looks it up. The text lives in the shared
 * `browsing` state of the work and is changed through its actions, while the lookup and its
 * outcome come from `channel`. Sending the form passes the text to `lookUp`, and the result
 * returns as a user or a problem, which is shown below the field and told to screen readers.
 */
import { useAtom } from '@xstate/store-react'
import { Info, Search } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { hasOwnService } from '../../../client/ipcClient'
import { Alert, AlertDescription } from '../../../kit/content/Alert'
import { Button } from '../../../kit/controls/Button'
import { Card, CardDescription, CardHeader, CardPanel, CardTitle } from '../../../kit/controls/Card'
import { Input } from '../../../kit/controls/Input'
import { BusyLabel } from '../../../kit/controls/SteadyLabel'
import { useWork } from '../../../project/work'
import { downloadWork } from '../work/downloadWork'
import { channelStats } from './ChannelUserCard'
import type { Channel } from './useChannel'

export function ChannelSearchCard({ channel }: { channel: Channel }) {
  const { t } = useTranslation()
  const { browsing, actions } = useWork(downloadWork)
  const { typed } = useAtom(browsing)
  // A user from an earlier lookup may still be there while a new one runs or after it has failed.
  // The status line for screen readers therefore checks all three, or it would announce the old
  // channel as found.
  const { user, problem, isLookingUp, lookUp } = channel
  // Only the check ignores spaces around the text. `lookUp` gets it exactly as it was typed.
  const isEmpty = typed.trim() === ''
  return (
    <Card>
      <CardHeader>
        <CardTitle>{t('tiktok.downloader.searchTitle')}</CardTitle>
        <CardDescription>{t('tiktok.downloader.ownChannelNote')}</CardDescription>
      </CardHeader>
      <CardPanel className="grid gap-3">
        <form
          className="flex gap-2"
          onSubmit={(event) => {
            // Without this the browser would send the form itself and reload the page.
            event.preventDefault()
            // During a lookup the button is only marked with `aria-disabled`, so that it keeps the
            // focus. It can still be pressed, as can Enter in the field, and this check is what
            // stops a second lookup.
            if (!isEmpty && !isLookingUp) lookUp(typed)
          }}
        >
          <Input
            id="tiktok-username"
            aria-label={t('tiktok.downloader.usernameLabel')}
            placeholder={t('tiktok.downloader.usernamePlaceholder')}
            value={typed}
            onValueChange={(text) => actions.browse({ typed: text })}
          />
          <Button
            type="submit"
            variant={user ? 'outline' : 'default'}
            disabled={isEmpty}
            aria-disabled={isLookingUp}
          >
            <BusyLabel
              isBusy={isLookingUp}
              icon={<Search />}
              busy={t('tiktok.downloader.resolving')}
            >
              {t('tiktok.downloader.resolve')}
            </BusyLabel>
          </Button>
        </form>
        {problem ? (
          <p role="alert" className="text-destructive-foreground text-sm">
            {t(`tiktok.downloader.${problem}`)}
          </p>
        ) : (
          <p className="text-muted-foreground text-sm">{t('tiktok.downloader.inputHint')}</p>
        )}
        {/* Always there, so that a screen reader tells what comes into it. */}
        <p role="status" className="sr-only">
          {user &&
            !isLookingUp &&
            !problem &&
            t('tiktok.downloader.found', { name: user.uniqueId, stats: channelStats(t, user) })}
        </p>
        {hasOwnService() && (
          <Alert variant="info" role="note">
            <Info aria-hidden />
            <AlertDescription className="text-foreground">
              {t('tiktok.downloader.standIn')}
            </AlertDescription>
          </Alert>
        )}
      </CardPanel>
    </Card>
  )
}

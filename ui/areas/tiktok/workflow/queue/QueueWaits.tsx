import { Clock, TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertAction } from '../../../../kit/content/Alert'
import { Button } from '../../../../kit/controls/Button'
import { Link } from '../../../../kit/Link'
import { failureText } from '../../work/failures'
import { profileDisplayName, useTikTokProfiles } from '../../work/tiktokProfiles'
import type { Wait } from '../../work/tiktokState'
import { useTikTokWork } from '../../work/tiktokWork'
import { clockText } from './clockText'

/** Says what videos wait for that are due, and what the user can do about it. */
export function QueueWaits() {
  const { waits } = useTikTokWork()
  const kindOf = ({ profileId, code, reason }: Wait) => [profileId === null, code, reason].join(' ')
  const kinds = [...new Set(waits.map(kindOf))]
  return kinds.map((kind) => (
    <QueueWait key={kind} waits={waits.filter((wait) => kindOf(wait) === kind)} />
  ))
}

/** Several accounts wait for the same thing. */
function QueueWait({ waits }: { waits: Wait[] }) {
  const { t } = useTranslation()
  const { actions, rows } = useTikTokWork()
  const profiles = useTikTokProfiles()
  const [first] = waits
  if (!first) return null
  const { code, reason } = first
  const next = waits.flatMap(({ until }) => until ?? []).sort()[0]
  const isForUser = next === undefined
  const names = waits.map(({ profileId }) => {
    if (profileId === null) return t('tiktok.uploader.wait.everybody')
    const profile = profiles.find(({ id }) => id === profileId)
    const label = rows.find((row) => row.profileId === profileId)?.profileLabel
    return profile ? profileDisplayName(profile) : (label ?? '')
  })
  return (
    <Alert variant={isForUser ? 'error' : 'warning'} role="status" className="items-center py-1.5">
      {isForUser ? (
        <TriangleAlert aria-hidden className="row-span-2" />
      ) : (
        <Clock aria-hidden className="row-span-2" />
      )}
      <p className="row-span-2">
        <strong className="font-medium">{names.join(', ')}:</strong> {failureText(t, code, reason)}
        {next && (
          <span className="block text-muted-foreground">
            {t('tiktok.uploader.wait.nextTry', { time: clockText(next) })}
          </span>
        )}
      </p>
      <AlertAction>
        {isForUser ? (
          <Button size="sm" variant="outline" render={<Link to="/tiktok-profiles" />}>
            {t(code === 'TikTokLoginExpired' ? 'tiktok.profiles.login' : 'nav.tiktokProfiles')}
          </Button>
        ) : (
          <Button
            size="sm"
            variant="outline"
            onClick={() => {
              for (const { profileId } of waits) actions.tryAgain(profileId)
            }}
          >
            {t('tiktok.uploader.wait.tryNow')}
          </Button>
        )}
      </AlertAction>
    </Alert>
  )
}

/*
 * Shows who is signed in, with a button to sign out and the dialog that links another device. User
 * and signOut both come from useSignedIn, so the card keeps no state of its own.
 */
import { useTranslation } from 'react-i18next'
import { CutText } from '../../../kit/content/CutText'
import { Section } from '../../../kit/content/Section'
import { Button } from '../../../kit/controls/Button'
import { UserAvatar } from '../../../kit/layout/UserAvatar'
import { useSignedIn } from '../../../online/signedIn'
import { LinkDeviceDialog } from './LinkDeviceDialog'

export function AccountCard() {
  const { t } = useTranslation()
  // The user may be missing or incomplete: an absent or empty name gives way to the general
  // account title, and without an email that line is left out.
  const { user, signOut } = useSignedIn()
  return (
    <Section title={t('settings.account')} description={t('settings.accountDesc')}>
      <div className="flex items-center gap-3">
        <UserAvatar user={user} />
        <div className="grid min-w-0">
          <CutText className="font-semibold">{user?.name || t('account.title')}</CutText>
          {user?.email && <CutText className="text-muted-foreground text-sm">{user.email}</CutText>}
        </div>
      </div>
      <div className="flex flex-wrap gap-2">
        <Button variant="outline" onClick={signOut}>
          {t('settings.logout')}
        </Button>
        <LinkDeviceDialog />
      </div>
    </Section>
  )
}

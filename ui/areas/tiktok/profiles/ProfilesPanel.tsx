/*
 * Lists the accounts and lets the user add one by signing in. The component waits until the
 * accounts are known, then reads the list and renders a `ProfileRow` for each, or an empty row
 * that invites the user to connect one. While an account is being added, the button shows a
 * spinner and a hint stands below it; a problem with adding appears above the table.
 */
import { UserPlus } from 'lucide-react'
import { use } from 'react'
import { useTranslation } from 'react-i18next'
import {
  Frame,
  Table,
  TableBody,
  TableEmptyRow,
  TableHead,
  TableHeader,
  TableRow,
} from '../../../kit/content/Table'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { ProfileErrorAlert } from '../work/ProfileErrorAlert'
import { addProfile, useProfileState } from '../work/profileActions'
import { knowProfiles, useTikTokProfiles } from '../work/tiktokProfiles'
import { useSignInHint } from '../work/useSignInHint'
import { ProfileRow } from './ProfileRow'

/** The list of accounts, to which signing in adds one. */
export function ProfilesPanel() {
  const { t } = useTranslation()
  const hint = useSignInHint()
  // Suspends until the promise settles, so a `Suspense` boundary is needed further up, which
  // `TikTokProfilesPage` has. The promise has to stay the same from render to render, or React
  // would suspend again each time.
  use(knowProfiles())
  // Read after the wait above, so that an empty list means that there are no accounts, and not
  // that they are still loading.
  const profiles = useTikTokProfiles()
  // Without a profile this is the state of adding an account, which has no row yet to show it. The
  // rows ask for the state of their own accounts.
  const { underWay, problem } = useProfileState()
  return (
    <section className="grid grid-cols-1 gap-4">
      <div className="flex flex-wrap items-start justify-between gap-3">
        <div className="grid gap-1">
          <h2 className="font-heading font-semibold text-lg">{t('tiktok.profiles.listTitle')}</h2>
          <p className="text-muted-foreground text-sm">{t('tools.tiktokProfiles.description')}</p>
        </div>
        <Button aria-disabled={underWay !== null} onClick={addProfile}>
          {underWay ? <Spinner /> : <UserPlus />}
          {t(underWay ? 'tiktok.profiles.addLoggingIn' : 'tiktok.profiles.add')}
        </Button>
      </div>
      {underWay && (
        <p role="status" className="text-muted-foreground text-sm">
          {hint}
        </p>
      )}
      {problem && <ProfileErrorAlert problem={problem} />}
      <Frame>
        <Table>
          <TableHeader>
            <TableRow>
              <TableHead>{t('tiktok.profiles.colProfile')}</TableHead>
              <TableHead>{t('tiktok.profiles.colStatus')}</TableHead>
              <TableHead className="text-end">{t('tiktok.profiles.colActions')}</TableHead>
            </TableRow>
          </TableHeader>
          <TableBody>
            {profiles.map((profile) => (
              <ProfileRow key={profile.id} profile={profile} />
            ))}
            {profiles.length === 0 && (
              <TableEmptyRow
                colSpan={3}
                icon={<UserPlus />}
                title={t('refactor.uploaderGate.title')}
                description={t('refactor.uploaderGate.description')}
              />
            )}
          </TableBody>
        </Table>
      </Frame>
    </section>
  )
}

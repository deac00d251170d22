/*
 * Renders one account as a table row, with a second row below it while there is a problem to show.
 * `ProfileRow` shows who the account is and leaves the controls to `ProfileActions`. Both read
 * `useProfileState` for the same profile, one for the problem and the other for what is under way,
 * so a failed action appears in the table without a callback between the two. Removal takes two
 * steps: the icon opens a confirmation, and the button in it starts the deletion.
 */
import { Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { CutText } from '../../../kit/content/CutText'
import { TableCell, TableRow } from '../../../kit/content/Table'
import { Button } from '../../../kit/controls/Button'
import { IconAction } from '../../../kit/controls/IconAction'
import { Switch } from '../../../kit/controls/Switch'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { Tooltip, TooltipPopup, TooltipTrigger } from '../../../kit/overlays/Tooltip'
import { useVideosWait } from '../useVideosWait'
import { LoginBadge } from '../work/LoginBadge'
import { ProfileAvatar } from '../work/ProfileAvatar'
import { ProfileButton } from '../work/ProfileButton'
import { ProfileErrorAlert } from '../work/ProfileErrorAlert'
import { deleteProfile, useProfileState } from '../work/profileActions'
import {
  isProfileEnabled,
  profileDisplayName,
  type TikTokProfile,
  updateProfile,
} from '../work/tiktokProfiles'

/** An account: who it is, whether it is signed in, and what can be done with it. */
export function ProfileRow({ profile }: { profile: TikTokProfile }) {
  // A problem adds a table row whose `colSpan` of 3 has to match the three cells of the first row,
  // and the headings of the table around it.
  const { problem } = useProfileState(profile)
  const { avatarUrl, loginStatus } = profile
  return (
    <>
      <TableRow>
        {/* As wide as the others leave it, however long the name is. */}
        <TableCell className="w-full max-w-0">
          <div className="flex items-center gap-3">
            <ProfileAvatar url={avatarUrl} />
            <CutText>{profileDisplayName(profile)}</CutText>
          </div>
        </TableCell>
        <TableCell>
          <LoginBadge status={loginStatus} />
        </TableCell>
        <TableCell>
          <ProfileActions profile={profile} />
        </TableCell>
      </TableRow>
      {problem && (
        <TableRow>
          <TableCell colSpan={3} className="whitespace-normal leading-normal">
            <ProfileErrorAlert problem={problem} profile={profile} />
          </TableCell>
        </TableRow>
      )}
    </>
  )
}

/**
 * The sign-in button follows `loginStatus`: 'ok' offers 'logout', and any other value, such as
 * 'expired' or 'never', offers 'login'. The switch writes `enabled` at once, without a question.
 */
function ProfileActions({ profile }: { profile: TikTokProfile }) {
  const { t } = useTranslation()
  const [isRemoving, setRemoving] = useState(false)
  const { underWay } = useProfileState(profile)
  // Added to the label of the switch, so that a screen reader can tell the switches of several
  // accounts apart, and shown as the subject of the confirmation.
  const name = profileDisplayName(profile)
  const isEnabled = isProfileEnabled(profile)
  const question = t('tiktok.profiles.removeConfirm')
  // The predicate picks out the videos of this account. Where some wait, the confirmation adds a
  // sentence about them to its usual question.
  const doVideosWait = useVideosWait(isRemoving, ({ profileId }) => profileId === profile.id)
  return (
    <div className="flex items-center justify-end gap-2 @max-2xl:w-54 @max-2xl:flex-wrap">
      <Tooltip>
        <TooltipTrigger
          render={
            <Switch
              aria-label={`${t('tiktok.profiles.enabledLabel')}: ${name}`}
              checked={isEnabled}
              onCheckedChange={(enabled) => updateProfile(profile.id, { enabled })}
            />
          }
        />
        <TooltipPopup>{t(`tiktok.profiles.enabled${isEnabled ? 'On' : 'Off'}`)}</TooltipPopup>
      </Tooltip>
      <ProfileButton profile={profile} action={profile.loginStatus === 'ok' ? 'logout' : 'login'} />
      <ProfileButton profile={profile} action="verify" />
      <IconAction
        size="icon-sm"
        label={t('tiktok.profiles.remove')}
        name={name}
        aria-disabled={underWay !== null}
        onClick={() => setRemoving(true)}
      >
        <Trash2 />
      </IconAction>
      <Confirmation
        open={isRemoving}
        onOpenChange={setRemoving}
        title={t('tiktok.profiles.removeConfirmTitle')}
        description={doVideosWait ? `${question} ${t('tiktok.profiles.removeWaiting')}` : question}
        subject={name}
        cancel={t('tiktok.profiles.cancel')}
      >
        <Button
          variant="destructive"
          onClick={() => {
            // The dialog closes without waiting for the deletion. Should that fail, for instance
            // because the folder is in use, the account is still listed and its row shows the
            // problem.
            setRemoving(false)
            deleteProfile(profile)
          }}
        >
          {t('tiktok.profiles.remove')}
        </Button>
      </Confirmation>
    </div>
  )
}

import { Trash2, User } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { CutText } from '../../../kit/content/CutText'
import { TableCell, TableRow } from '../../../kit/content/Table'
import { Button } from '../../../kit/controls/Button'
import { IconAction } from '../../../kit/controls/IconAction'
import { Spinner } from '../../../kit/controls/Spinner'
import { StatusBadge } from '../../../kit/controls/StatusBadge'
import { Switch } from '../../../kit/controls/Switch'
import { Avatar, AvatarFallback, AvatarImage } from '../../../kit/layout/Avatar'
import { Confirmation } from '../../../kit/overlays/Confirmation'
import { Tooltip, TooltipPopup, TooltipTrigger } from '../../../kit/overlays/Tooltip'
import { isProfileEnabled, type TikTokProfile, updateProfile } from '../work/tiktokProfiles'
import { ProfileErrorAlert } from './ProfileErrorAlert'
import {
  deleteProfile,
  dismissProblem,
  loginProfile,
  logoutProfile,
  useProfileState,
  verifyProfile,
} from './profileActions'

const TONES = { ok: 'success', expired: 'danger', never: 'neutral', unknown: 'neutral' } as const

/** An account: who it is, whether it is signed in, and what can be done with it. */
export function ProfileRow({ profile }: { profile: TikTokProfile }) {
  const { t } = useTranslation()
  const { problem } = useProfileState(profile)
  const { username, label, avatarUrl, loginStatus } = profile
  return (
    <>
      <TableRow>
        {/* As wide as the others leave it, however long the name is. */}
        <TableCell className="w-full max-w-0">
          <div className="flex items-center gap-3">
            <Avatar>
              {avatarUrl && <AvatarImage src={avatarUrl} alt="" referrerPolicy="no-referrer" />}
              <AvatarFallback>
                <User aria-hidden className="size-4 text-muted-foreground" />
              </AvatarFallback>
            </Avatar>
            <CutText>{username ? `@${username}` : label}</CutText>
          </div>
        </TableCell>
        <TableCell>
          <StatusBadge
            tone={TONES[loginStatus]}
            label={t(`tiktok.profiles.status.${loginStatus}`)}
          />
        </TableCell>
        <TableCell>
          <ProfileActions profile={profile} />
        </TableCell>
      </TableRow>
      {problem && (
        <TableRow>
          <TableCell colSpan={3} className="whitespace-normal leading-normal">
            <ProfileErrorAlert problem={problem} onDismiss={() => dismissProblem(profile)} />
          </TableCell>
        </TableRow>
      )}
    </>
  )
}

function ProfileActions({ profile }: { profile: TikTokProfile }) {
  const { t } = useTranslation()
  const [isRemoving, setRemoving] = useState(false)
  const { underWay } = useProfileState(profile)
  const isBusy = underWay !== null
  const isEnabled = isProfileEnabled(profile)
  return (
    <div className="flex items-center justify-end gap-2 @max-2xl:w-52 @max-2xl:flex-wrap">
      <Tooltip>
        <TooltipTrigger
          render={
            <Switch
              aria-label={t('tiktok.profiles.enabledLabel')}
              checked={isEnabled}
              onCheckedChange={(enabled) => updateProfile(profile.id, { enabled })}
            />
          }
        />
        <TooltipPopup>{t(`tiktok.profiles.enabled${isEnabled ? 'On' : 'Off'}`)}</TooltipPopup>
      </Tooltip>
      {profile.loginStatus === 'ok' ? (
        <Button
          size="sm"
          variant="outline"
          className="min-w-20"
          disabled={isBusy}
          onClick={() => logoutProfile(profile)}
        >
          {underWay === 'logout' && <Spinner />}
          {t(underWay === 'logout' ? 'tiktok.profiles.loggingOut' : 'tiktok.profiles.logout')}
        </Button>
      ) : (
        <Button
          size="sm"
          className="min-w-20"
          disabled={isBusy}
          onClick={() => loginProfile(profile)}
        >
          {underWay === 'login' && <Spinner />}
          {t(underWay === 'login' ? 'tiktok.profiles.loggingIn' : 'tiktok.profiles.login')}
        </Button>
      )}
      <Button size="sm" variant="outline" disabled={isBusy} onClick={() => verifyProfile(profile)}>
        {underWay === 'verify' && <Spinner />}
        {t(underWay === 'verify' ? 'tiktok.profiles.verifying' : 'tiktok.profiles.verify')}
      </Button>
      <IconAction
        size="icon-sm"
        label={t('tiktok.profiles.remove')}
        disabled={isBusy}
        onClick={() => setRemoving(true)}
      >
        <Trash2 />
      </IconAction>
      <Confirmation
        open={isRemoving}
        onOpenChange={setRemoving}
        title={t('tiktok.profiles.removeConfirmTitle')}
        description={t('tiktok.profiles.removeConfirm')}
        subject={profile.username ? `@${profile.username}` : profile.label}
        cancel={t('tiktok.profiles.cancel')}
      >
        <Button
          variant="destructive"
          onClick={() => {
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

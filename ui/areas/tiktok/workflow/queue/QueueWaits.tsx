/*
 * Shows one alert per obstacle that holds up due videos, with a button for dealing with it. The
 * waits from the shared work state are split in two: an expired sign-in gets an alert per account,
 * since each has to sign in by itself, while the rest are grouped by cause, so that several
 * accounts share one alert. Both paths end in the same alert layout, where a wait with a next try
 * counts as passing by itself and one without it as the user's to solve.
 */
import { Clock, TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertAction } from '../../../../kit/content/Alert'
import { Button } from '../../../../kit/controls/Button'
import { Link } from '../../../../kit/Link'
import { clockText } from '../../work/clockText'
import { failureText } from '../../work/failures'
import { ProfileButton } from '../../work/ProfileButton'
import { ProfileErrorAlert } from '../../work/ProfileErrorAlert'
import { useProfileState } from '../../work/profileActions'
import {
  profileDisplayName,
  type TikTokProfile,
  useTikTokProfiles,
} from '../../work/tiktokProfiles'
import type { Wait } from '../../work/tiktokState'
import { useTikTokWork } from '../../work/tiktokWork'
import { useSignInHint } from '../../work/useSignInHint'
import { useAccountName } from '../useAccountName'

/** Says what videos wait for that are due, and what the user can do about it. */
export function QueueWaits() {
  const { t } = useTranslation()
  const { waits, run } = useTikTokWork()
  const profiles = useTikTokProfiles()
  // A wait whose account is no longer among the profiles yields no alert here, since there would
  // be nothing to sign in to. It isn't among `others` either.
  const signedOut = waits.flatMap(({ profileId, code }) =>
    code === 'TikTokLoginExpired' ? profiles.filter(({ id }) => id === profileId) : [],
  )
  const others = waits.filter(({ code }) => code !== 'TikTokLoginExpired')
  // Waits with the same key share one alert. `until` is left out, so accounts with different next
  // tries still come together. Whether the wait is for everybody is part of the key: with the same
  // code and reason, accounts a and b form one group, and a wait with a null `profileId` forms
  // another.
  const kindOf = ({ profileId, code, reason }: Wait) => [profileId === null, code, reason].join(' ')
  const kinds = [...new Set(others.map(kindOf))]
  return (
    <>
      {run.kind === 'telling' && (
        <p role="status" className="text-muted-foreground text-sm">
          {t('tiktok.uploader.tellsOthers', { time: clockText(run.until) })}
        </p>
      )}
      {signedOut.map((profile) => (
        <SignedOut key={profile.id} profile={profile} />
      ))}
      {kinds.map((kind) => (
        <QueueWait key={kind} waits={others.filter((wait) => kindOf(wait) === kind)} />
      ))}
    </>
  )
}

/** Each account has a sign-in of its own, which begins here. */
function SignedOut({ profile }: { profile: TikTokProfile }) {
  const { t } = useTranslation()
  // While the sign-in is under way, the hint replaces the failure text; a problem with the profile
  // gets an alert of its own below.
  const { underWay, problem } = useProfileState(profile)
  const hint = useSignInHint()
  return (
    <>
      <WaitAlert
        isForUser
        who={profileDisplayName(profile)}
        action={<ProfileButton profile={profile} action="login" />}
      >
        {underWay === 'login' ? hint : failureText(t, 'TikTokLoginExpired', null)}
      </WaitAlert>
      {problem && <ProfileErrorAlert problem={problem} profile={profile} />}
    </>
  )
}

/** Several accounts wait for the same thing. */
function QueueWait({ waits }: { waits: Wait[] }) {
  const { t } = useTranslation()
  const { actions } = useTikTokWork()
  const nameOf = useAccountName()
  const [first] = waits
  if (!first) return null
  // The earliest next try of the group; waits without one drop out. The sort compares text, which
  // gives the order in time for ISO times of the same form. If one account has a time and another
  // has none, the group counts as passing by itself.
  const next = waits.flatMap(({ until }) => until ?? []).sort()[0]
  const isForUser = next === undefined
  const names = waits.map(({ profileId }) =>
    profileId === null ? t('tiktok.uploader.wait.everybody') : nameOf(profileId),
  )
  const who = names.join(', ')
  return (
    <WaitAlert
      isForUser={isForUser}
      who={who}
      action={
        isForUser ? (
          <Button size="sm" variant="outline" render={<Link to="/tiktok-profiles" />}>
            {t('nav.tiktokProfiles')}
          </Button>
        ) : (
          <Button
            size="sm"
            variant="outline"
            aria-label={`${t('tiktok.uploader.wait.tryNow')}: ${who}`}
            onClick={() => {
              // The alert stands for the whole group, so each of its waits is tried again, with
              // null passed on for the one that concerns everybody.
              for (const { profileId } of waits) actions.tryAgain(profileId)
            }}
          >
            {t('tiktok.uploader.wait.tryNow')}
          </Button>
        )
      }
    >
      {failureText(t, first.code, first.reason)}
      {next && (
        <span className="block text-muted-foreground">
          {t('tiktok.uploader.wait.nextTry', { time: clockText(next) })}
        </span>
      )}
    </WaitAlert>
  )
}

/**
 * The look follows from `isForUser` alone: an error with a triangle, or a warning with a clock.
 */
interface WaitAlertProps {
  /** Else it passes by itself. */
  isForUser: boolean
  who: string
  action: ReactNode
  children: ReactNode
}

function WaitAlert({ isForUser, who, action, children }: WaitAlertProps) {
  const Icon = isForUser ? TriangleAlert : Clock
  return (
    <Alert variant={isForUser ? 'error' : 'warning'} role="status" className="items-center py-1.5">
      <Icon aria-hidden className="row-span-2" />
      <p className="row-span-2">
        <strong className="font-medium">{who}:</strong> {children}
      </p>
      <AlertAction>{action}</AlertAction>
    </Alert>
  )
}

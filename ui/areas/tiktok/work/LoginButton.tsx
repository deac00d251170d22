/*
 * Draws a button that starts the sign-in of one account, and swaps its text and adds a spinner
 * while that runs.
 */
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { loginProfile, useProfileState } from './profileActions'
import type { TikTokProfile } from './tiktokProfiles'

interface LoginButtonProps {
  profile: TikTokProfile
  className?: string
}

/** Has the user sign in to an account again. */
export function LoginButton({ profile, className }: LoginButtonProps) {
  const { t } = useTranslation()
  // Null when nothing runs for this account; any action marks the button as disabled, but only
  // 'login' changes what it shows.
  const { underWay } = useProfileState(profile)
  return (
    <Button
      size="sm"
      variant="outline"
      className={className}
      aria-disabled={underWay !== null}
      onClick={() => loginProfile(profile)}
    >
      {underWay === 'login' && <Spinner />}
      {t(underWay === 'login' ? 'tiktok.profiles.loggingIn' : 'tiktok.profiles.login')}
    </Button>
  )
}

import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { loginProfile, useProfileState } from './profileActions'
import type { TikTokProfile } from './tiktokProfiles'

interface LoginButtonProps extends Pick<ComponentProps<typeof Button>, 'variant' | 'className'> {
  profile: TikTokProfile
}

/** Has the user sign in to an account again. */
export function LoginButton({ profile, ...props }: LoginButtonProps) {
  const { t } = useTranslation()
  const { underWay } = useProfileState(profile)
  return (
    <Button size="sm" disabled={underWay !== null} onClick={() => loginProfile(profile)} {...props}>
      {underWay === 'login' && <Spinner />}
      {t(underWay === 'login' ? 'tiktok.profiles.loggingIn' : 'tiktok.profiles.login')}
    </Button>
  )
}

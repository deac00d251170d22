import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
import { SteadyLabel } from '../../../kit/controls/SteadyLabel'
import { loginProfile, logoutProfile, useProfileState, verifyProfile } from './profileActions'
import { profileDisplayName, type TikTokProfile } from './tiktokProfiles'

const ACTIONS = {
  login: { run: loginProfile, busy: 'loggingIn' },
  logout: { run: logoutProfile, busy: 'loggingOut' },
  verify: { run: verifyProfile, busy: 'verifying' },
} as const

interface ProfileButtonProps {
  profile: TikTokProfile
  action: keyof typeof ACTIONS
}

/** Has the user sign in to an account, signs them out, or checks whether they are in. */
export function ProfileButton({ profile, action }: ProfileButtonProps) {
  const { t } = useTranslation()
  const { underWay } = useProfileState(profile)
  const textsOf = (name: keyof typeof ACTIONS) =>
    [t(`tiktok.profiles.${name}`), t(`tiktok.profiles.${ACTIONS[name].busy}`)] as const
  const [idle, busy] = textsOf(action)
  const text = underWay === action ? busy : idle
  const isCheck = action === 'verify'
  return (
    <Button
      size="sm"
      variant={isCheck ? 'ghost' : 'outline'}
      aria-label={`${text}: ${profileDisplayName(profile)}`}
      aria-disabled={underWay !== null} // an account does one thing at a time
      onClick={() => ACTIONS[action].run(profile)}
    >
      <SteadyLabel
        icon={underWay === action && <Spinner />}
        // In a list all are as wide, whoever is signed in.
        others={isCheck ? [idle, busy] : [...textsOf('login'), ...textsOf('logout')]}
      >
        {text}
      </SteadyLabel>
    </Button>
  )
}

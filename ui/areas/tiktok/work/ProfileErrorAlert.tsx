/*
 * Shows one problem with an account as an error alert, with a text made from the problem and a
 * button that dismisses it. The optional profile both names the account in the button's label and
 * tells `dismissProblem` whose problem is meant.
 */
import { TriangleAlert, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertAction, AlertDescription, AlertTitle } from '../../../kit/content/Alert'
import { Button } from '../../../kit/controls/Button'
import { labelFor } from '../../../kit/format'
import { problemText } from './failures'
import { dismissProblem, type ProfileProblem } from './profileActions'
import { profileDisplayName, type TikTokProfile } from './tiktokProfiles'

interface ProfileErrorAlertProps {
  problem: ProfileProblem
  /** Undefined where it was to be added. */
  profile?: TikTokProfile
}

/** Says why an account is not as the user wanted to have it. */
export function ProfileErrorAlert({ problem, profile }: ProfileErrorAlertProps) {
  const { t } = useTranslation()
  // The button holds nothing but an icon, so this text, joined with the account's name if there is
  // a profile, is its accessible label.
  const dismiss = t('tiktok.profiles.dismissError')
  return (
    <Alert variant="error">
      <TriangleAlert aria-hidden />
      <AlertTitle>{t('tiktok.profiles.errorTitle')}</AlertTitle>
      <AlertDescription>{problemText(t, problem)}</AlertDescription>
      <AlertAction>
        <Button
          variant="ghost"
          size="icon-xs"
          aria-label={labelFor(dismiss, profile && profileDisplayName(profile))}
          onClick={() => dismissProblem(profile)}
        >
          <X />
        </Button>
      </AlertAction>
    </Alert>
  )
}

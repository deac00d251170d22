import { TriangleAlert, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { type FailureName, fileProblemIn, isFailure } from '../../../../common/errors'
import { Alert, AlertAction, AlertDescription, AlertTitle } from '../../../kit/content/Alert'
import { Button } from '../../../kit/controls/Button'
import { labelFor } from '../../../kit/format'
import { useFileProblemText } from '../../../media/fileProblems'
import { dismissProblem, type ProfileProblem } from './profileActions'
import { profileDisplayName, type TikTokProfile } from './tiktokProfiles'

/** Failures that the user can do something about. */
const KNOWN = [
  'TikTokRuntimeMissing',
  'TikTokLaunchFailed',
  'TikTokLoginExpired',
  'TikTokRateLimited',
  'TikTokProxyError',
  'TikTokProfileLocked',
  'TikTokNoDisplay',
  'TikTokPersonNeeded',
] as const satisfies FailureName[]

interface ProfileErrorAlertProps {
  problem: ProfileProblem
  /** Undefined where it was to be added. */
  profile?: TikTokProfile
}

/** Says why an account is not as the user wanted to have it. */
export function ProfileErrorAlert({ problem, profile }: ProfileErrorAlertProps) {
  const { t } = useTranslation()
  const text = useProblemText()
  const dismiss = t('tiktok.profiles.dismissError')
  return (
    <Alert variant="error">
      <TriangleAlert aria-hidden />
      <AlertTitle>{t('tiktok.profiles.errorTitle')}</AlertTitle>
      <AlertDescription>{text(problem)}</AlertDescription>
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

function useProblemText() {
  const { t } = useTranslation()
  const fileProblemText = useFileProblemText()
  return (problem: ProfileProblem): string => {
    if (problem.kind === 'otherAccount') {
      return t('tiktok.profiles.otherAccount', { name: problem.username })
    }
    const { error } = problem
    const known = KNOWN.find((name) => isFailure(error, name))
    return (
      fileProblemText(fileProblemIn(error)) ??
      t(known ? `tiktok.uploader.errors.${known}` : 'tiktok.profiles.actionFailed')
    )
  }
}

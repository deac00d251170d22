/*
 * Fills the place of the accounts with an invitation to connect one, and follows the sign-in while
 * it runs. The button starts it, and the shared profile state then decides what stands below: a
 * hint or the last problem.
 */
import { UserPlus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { focusNode } from '../../../kit/canvas/useLeadToStep'
import { EmptyState } from '../../../kit/content/Empty'
import { ProfileErrorAlert } from '../work/ProfileErrorAlert'
import { addProfile, useProfileState } from '../work/profileActions'
import { useSignInHint } from '../work/useSignInHint'

/** Connects the first account. */
export function NoAccount() {
  const { t } = useTranslation()
  // While underWay is set, the button is busy and the hint takes the place of a problem from an
  // earlier try.
  const { underWay, problem } = useProfileState()
  const hint = useSignInHint()
  return (
    <EmptyState
      className="md:py-12"
      icon={<UserPlus />}
      title={t('refactor.uploaderGate.title')}
      description={t('refactor.uploaderGate.description')}
      actionLabel={t(underWay ? 'tiktok.profiles.addLoggingIn' : 'refactor.uploaderGate.cta')}
      busy={underWay !== null}
      onAction={() => {
        focusNode('account') // the button goes when there is one
        addProfile()
      }}
      secondary={
        underWay ? (
          <p role="status" className="text-muted-foreground">
            {hint}
          </p>
        ) : (
          problem && <ProfileErrorAlert problem={problem} />
        )
      }
    />
  )
}

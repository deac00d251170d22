import { UserPlus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { EmptyState } from '../../../kit/content/Empty'
import { ProfileErrorAlert } from '../work/ProfileErrorAlert'
import { addProfile, dismissProblem, useProfileState } from '../work/profileActions'
import { useTikTokRuntime } from '../work/tiktokRuntime'

/** Connects the first account. */
export function NoAccount() {
  const { t } = useTranslation()
  const { underWay, problem } = useProfileState()
  const { state } = useTikTokRuntime()
  const hasDisplay = state.kind === 'ready' && state.status.hasDisplay
  return (
    <EmptyState
      className="md:py-12"
      icon={<UserPlus />}
      title={t('refactor.uploaderGate.title')}
      description={t('refactor.uploaderGate.description')}
      actionLabel={t(underWay ? 'tiktok.profiles.addLoggingIn' : 'refactor.uploaderGate.cta')}
      busy={underWay !== null}
      onAction={addProfile}
      secondary={
        underWay ? (
          <p role="status" className="text-muted-foreground">
            {t(hasDisplay ? 'tiktok.profiles.addHint' : 'tiktok.profiles.addHintNoDisplay')}
          </p>
        ) : (
          problem && <ProfileErrorAlert problem={problem} onDismiss={() => dismissProblem()} />
        )
      }
    />
  )
}

import { useTranslation } from 'react-i18next'
import { videoConfig } from '../work/titleBatch'
import { lateTexts, timedFor } from '../work/videoTimes'
import { useTitleWorkflow } from './titleWorkflow'

/** Names a text that an export would leave out, for the user has set a time at which the video is over. */
export function LateTexts() {
  const { t } = useTranslation()
  const { state, plan } = useTitleWorkflow()
  const [first, ...others] = plan.due.flatMap((video) => {
    const config = videoConfig(state.sharedConfig, video)
    const [text] = lateTexts(timedFor(config, video.durationSec), video)
    return text === undefined ? [] : { text, name: video.fileName }
  })
  if (!first || state.startTooLate) return null
  return (
    <p role="status" className="wrap-anywhere text-sm text-warning-foreground">
      {t('titleWorkflow.lateText', first)}{' '}
      {others.length > 0 && t('titleWorkflow.lateTextOthers', { count: others.length })}
    </p>
  )
}

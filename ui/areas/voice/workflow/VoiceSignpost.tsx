import { ArrowLeft, ArrowRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useIsInView } from '../../../kit/canvas/useLeadToStep'
import { Button } from '../../../kit/controls/Button'
import { useLeadTo } from './useLeadTo'
import { useResultsTitle, useVoiceWorkflow } from './voiceWorkflow'

/** Leads to the voices while they are out of view, and from there back to the first step. */
export function VoiceSignpost() {
  const { t } = useTranslation()
  const { jobs, isBusy, canGenerate, batch } = useVoiceWorkflow()
  const title = useResultsTitle()
  const leadTo = useLeadTo()
  const seesVoice = useIsInView('voice')
  const seesGenerate = useIsInView('generate')
  const seesResults = useIsInView('results')

  if (!seesResults && (isBusy || jobs.length > 0)) {
    return (
      <Button size="sm" onClick={() => leadTo('results')}>
        {title}
        <ArrowRight />
      </Button>
    )
  }
  // A batch has its button under the canvas.
  if (!seesGenerate && canGenerate && !batch.active) {
    return (
      <Button size="sm" onClick={() => leadTo('generate')}>
        {t('voice.generate')}
        <ArrowRight />
      </Button>
    )
  }
  return (
    !seesVoice && (
      <Button size="sm" variant="outline" onClick={() => leadTo('voice')}>
        <ArrowLeft />
        {t('voiceWorkflow.step1')}
      </Button>
    )
  )
}

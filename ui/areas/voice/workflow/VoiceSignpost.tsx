import { ArrowLeft, ArrowRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useIsInView } from '../../../kit/canvas/useLeadToStep'
import { Button } from '../../../kit/controls/Button'
import { useLeadTo } from './useLeadTo'
import { useResultsTitle, useVoiceWorkflow } from './voiceWorkflow'

/** Leads to the choice of a voice, and onwards, while these are out of view. */
export const VoiceSignpost = () => (
  <div className="flex gap-2">
    <ToBeginning />
    <Onwards />
  </div>
)

function ToBeginning() {
  const { t } = useTranslation()
  const isInView = useIsInView('step-1')
  const leadTo = useLeadTo()
  if (isInView) return null
  return (
    <Button size="sm" variant="outline" onClick={() => leadTo('voice')}>
      <ArrowLeft />
      {t('voiceWorkflow.step1')}
    </Button>
  )
}

/** To the button that has a voice made, or else to the voices. A batch has its button under the canvas. */
function Onwards() {
  const { t } = useTranslation()
  const { jobs, isBusy, canGenerate, batch } = useVoiceWorkflow()
  const title = useResultsTitle()
  const seesGenerate = useIsInView('generate')
  const seesResults = useIsInView('results')
  const leadTo = useLeadTo()
  const step = canGenerate && !seesGenerate && !batch.active ? 'generate' : 'results'
  if (step === 'results' && (seesResults || (jobs.length === 0 && !isBusy))) return null
  return (
    <Button size="sm" onClick={() => leadTo(step)}>
      {step === 'generate' ? t('voice.generate') : title}
      <ArrowRight />
    </Button>
  )
}

import { ArrowLeft, ArrowRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { LeadButton } from '../../../kit/canvas/LeadButton'
import { useIsInView } from '../../../kit/canvas/useLeadToStep'
import { useVoiceFlow } from '../work/voiceFlow'
import { viewOf } from './useLeadTo'
import { useResultsTitle } from './useResultsTitle'

/** Leads to the choice of a voice, and onwards, while these are out of view. */
export function VoiceSignpost() {
  const { t } = useTranslation()
  const { sourceReady } = useVoiceFlow().state
  return (
    <div className="flex gap-2">
      <LeadButton to="voice" viewOf={viewOf}>
        <ArrowLeft />
        {t(sourceReady ? 'voiceWorkflow.tabVoice' : 'voiceWorkflow.step1')}
      </LeadButton>
      <Onwards />
    </div>
  )
}

/**
 * To the button that has a voice made, or else to the voices, and from there to the next tools. A batch has
 * its buttons under the canvas.
 */
function Onwards() {
  const { t } = useTranslation()
  const { jobs, isBusy, canGenerate, batch } = useVoiceFlow().state
  const title = useResultsTitle()
  const seesGenerate = useIsInView('generate')
  const seesResults = useIsInView('results')
  if (canGenerate && !batch.active && !seesGenerate && !seesResults) {
    return (
      <LeadButton to="generate" viewOf={viewOf} variant="default">
        {t('voice.generate')}
        <ArrowRight />
      </LeadButton>
    )
  }
  if (jobs.length === 0 && !isBusy) return null
  return seesResults && !isBusy ? (
    <LeadButton to="next" viewOf={viewOf}>
      {t('nextStep.tab')}
      <ArrowRight />
    </LeadButton>
  ) : (
    <LeadButton to="results" viewOf={viewOf} variant={isBusy ? 'default' : 'outline'}>
      {title}
      <ArrowRight />
    </LeadButton>
  )
}

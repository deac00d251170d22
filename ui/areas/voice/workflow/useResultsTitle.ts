/*
 * Chooses the title of the results by precedence: a busy flow names its phase, a batch with voices
 * still running tells its progress, and otherwise the voices are counted. An active batch with
 * none running thus shows the count.
 */
import { useTranslation } from 'react-i18next'
import { voicePhaseLabel } from '../form/voiceTexts'
import { useVoiceFlow } from '../work/voiceFlow'
import { countVoices } from '../work/voiceJob'

/** What is being made, or else what there is. */
export function useResultsTitle(): string {
  const { t } = useTranslation()
  const { state } = useVoiceFlow()
  const { jobs, batch } = state
  const { running, done, started: count } = batch.summary
  if (state.isBusy) return voicePhaseLabel(state, t)
  return batch.active && running > 0
    ? t('voiceBatch.running', { done, count })
    : t('voiceWorkflow.resultsTitle', { count: countVoices(jobs) })
}

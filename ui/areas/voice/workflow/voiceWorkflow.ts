import { createContext, useContext } from 'react'
import { useTranslation } from 'react-i18next'
import { voicePhaseLabel } from '../form/voiceTexts'
import type { VoiceFlow } from '../work/useVoiceFlow'

export const VoiceWorkflowContext = createContext<VoiceFlow | null>(null)

/** The voices of the project, for the nodes of the canvas. */
export function useVoiceWorkflow(): VoiceFlow {
  const workflow = useContext(VoiceWorkflowContext)
  if (!workflow) throw new Error('A node of the voice workflow stands outside of it.')
  return workflow
}

/** What is being made, or else what there is. */
export function useResultsTitle(): string {
  const { t } = useTranslation()
  const { state } = useVoiceWorkflow()
  const { jobs, batch } = state
  const { running, done, started: count } = batch.summary
  if (state.isBusy) return voicePhaseLabel(state, t)
  return batch.active && running > 0
    ? t('voiceBatch.running', { done, count })
    : t('voiceWorkflow.resultsTitle', { count: jobs.length })
}

import { createContext, useContext } from 'react'
import { useTranslation } from 'react-i18next'
import type { useVoiceBatch } from '../batch/useVoiceBatch'
import type { useVoiceFlow } from '../form/useVoiceFlow'

/** All that the nodes of the canvas show and do. */
type VoiceWorkflow = ReturnType<typeof useVoiceFlow> & {
  batch: ReturnType<typeof useVoiceBatch>
}

export const VoiceWorkflowContext = createContext<VoiceWorkflow | null>(null)

export function useVoiceWorkflow(): VoiceWorkflow {
  const workflow = useContext(VoiceWorkflowContext)
  if (!workflow) throw new Error('A node of the voice workflow stands outside of it.')
  return workflow
}

/** What is being made, or else what there is. */
export function useResultsTitle(): string {
  const { t } = useTranslation()
  const { jobs, isBusy, phaseLabel, batch } = useVoiceWorkflow()
  const { running, done, started: count } = batch.summary
  if (isBusy) return phaseLabel
  return batch.active && running > 0
    ? t('voiceBatch.running', { done, count })
    : t('voiceWorkflow.resultsTitle', { count: jobs.length })
}

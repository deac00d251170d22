import { createContext, useContext } from 'react'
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

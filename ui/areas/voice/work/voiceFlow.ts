import { createContext, useContext } from 'react'
import { isUnlimited } from '../../../kit/format'
import type { VoiceActions } from './voiceActions'
import type { VoiceState } from './voiceState'

export interface VoiceFlow {
  state: VoiceState
  actions: VoiceActions
}

export const VoiceFlowContext = createContext<VoiceFlow | null>(null)

/** The voices that the screen around this part shows, and what can be done with them. */
export function useVoiceFlow(): VoiceFlow {
  const flow = useContext(VoiceFlowContext)
  if (!flow) throw new Error('A part of the voice screens stands outside of them.')
  return flow
}

/** Whether a voice uses up credits, as far as anybody knows. Where none are counted, no screen speaks of them. */
export function useCountsCredits(): boolean {
  const { balance } = useVoiceFlow().state
  return balance === null || !isUnlimited(balance)
}

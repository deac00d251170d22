import type { VOICE_SECTIONS } from './voiceJob'
import type { VoiceProblem } from './voiceProblem'

export type VoiceSection = (typeof VOICE_SECTIONS)[number]
export type BySection<Value> = Record<VoiceSection, Value>

/** A text that becomes one voice. */
export interface VoiceBatchBox {
  id: string
  /** As it was typed; the spaces around it are neither read nor paid. */
  text: string
  /** Of the voice that was last made from the box. */
  jobId?: string
  /** Of those made before, whose place it takes. */
  earlierJobIds?: string[]
}

/** The boxes of all sections together are no more than this. */
export const MAX_BATCH_BOXES = 30

/** A box whose voice is still to be made. */
export interface VoiceBatchPendingItem {
  section: VoiceSection
  boxId: string
  /** Without the spaces around it. */
  text: string
}

/** How far the boxes are. */
export interface VoiceBatchSummary {
  /** In the order of the screen. */
  pending: VoiceBatchPendingItem[]
  pendingBySection: BySection<number>
  /** What the pending ones cost. */
  credits: number
  /** How many of them have a voice, which they keep until the next has arrived. */
  redone: number
  /** How many boxes have a job, and how many of these jobs are in which state. */
  started: number
  running: number
  done: number
  /** Their boxes are pending again. */
  failed: number
  /** Finished, but not on this computer yet. */
  saving: number
  /** Of those being saved: the last attempt failed. */
  saveFailed: number
  /** Finished, but the service no longer has the file. */
  expired: number
  /** What the finished ones have cost. */
  spent: number
  /** The files on this computer. */
  readyPaths: BySection<string[]>
  /** The names of the files whose place each of them takes. */
  earlierFiles: Record<string, string[]>
}

export interface VoiceBatchStatus {
  submitting: boolean
  /** Why the last one was not accepted. */
  errorKey: VoiceProblem | null
}

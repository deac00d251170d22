import type { VOICE_SECTIONS } from './voiceJobs'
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
}

/** Many voices at once: how far they are, and what the user can do. */
export interface VoiceBatch {
  /** Whether the user makes many voices rather than one. */
  active: boolean
  setMode(mode: 'single' | 'batch'): void
  enable(): void
  boxes: BySection<VoiceBatchBox[]>
  summary: VoiceBatchSummary
  /** How many credits the user lacks. */
  missing: number
  /** Null while nobody knows. */
  balance: number | null
  /** Whether a voice is chosen. */
  sourceReady: boolean
  /** There can be no more boxes. */
  isFull: boolean
  submitting: boolean
  /** Why the last batch was not accepted. */
  errorKey: VoiceProblem | null
  canSubmit: boolean
  submit(): void
  addBox(section: VoiceSection): void
  removeBox(section: VoiceSection, boxId: string): void
  setBoxText(boxId: string, text: string): void
  /** Has the box's voice made again with the next batch. */
  redoBox(boxId: string): void
  redoAll(): void
  /** Begins anew, with one empty box for each section. */
  reset(): void
}

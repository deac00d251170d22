// What the online service is asked to read aloud, and what it answers.

/** A voice like that of a recording, or one made from a description. */
export type VoiceKind = 'clone' | 'design'

/** How far a text is that the service reads aloud. */
export interface VoiceJobRecord {
  id: string
  kind: VoiceKind
  status: 'queued' | 'processing' | 'completed' | 'failed'
  /** Of the text; this is what it costs. */
  charCount: number
  /** An ISO date, as is `updatedAt`. */
  createdAt: string
  updatedAt: string
  queuePosition?: number
  /** Of the finished WAV file; it expires. */
  downloadUrl?: string
  errorMessage?: string
}

/** One of the service's own voices. */
export interface VoiceTemplate {
  id: string
  name: string
  durationSeconds?: number
  /** Where a sample of it can be heard. */
  previewUrl: string
}

/** Whose voice reads. */
export type VoiceSource =
  | {
      kind: 'design'
      /** What the voice is like, in words with commas between them. */
      instruct: string
    }
  | { kind: 'clone'; templateId: string }
  | {
      kind: 'clone'
      /** Names an uploaded recording. */
      refAudioKey: string
      /** What is said in it. */
      refText?: string
    }

export interface VoiceParams {
  /** In how many steps the sound is made. */
  numStep?: number
  speed?: number
  duration?: number
}

export type VoiceSubmitBody = VoiceSource & VoiceParams & { text: string }

/** Many texts in one voice. The id of each becomes that of its job. */
export type VoiceBatchRequest = VoiceSource &
  VoiceParams & { items: { id: string; text: string }[] }

// What the online service is asked to read aloud, and what it answers.

import { z } from 'zod'
import { maybe, number, text } from './checks'

/** Of what is read aloud, about an hour: all of a voice is in the memory for a moment. */
export const LONGEST_TEXT = 50_000

/** Of what is said in a recording. */
export const LONGEST_REF_TEXT = 500

export const LONGEST_VOICE_NAME = 255

/** A voice like that of a recording, or one made from a description. */
const voiceKind = z.enum(['clone', 'design'])
export type VoiceKind = z.infer<typeof voiceKind>

/** How far a text is that the service reads aloud. */
export const voiceJobRecord = z.object({
  id: text,
  kind: voiceKind,
  status: z.enum(['queued', 'processing', 'completed', 'failed']),
  /** Of the text; this is what it costs. */
  charCount: number,
  /** An ISO date, as is `updatedAt`. */
  createdAt: text,
  updatedAt: text,
  queuePosition: maybe(number),
  /** Of the finished WAV file; it expires. */
  downloadUrl: maybe(text),
  errorMessage: maybe(text),
})
export type VoiceJobRecord = z.infer<typeof voiceJobRecord>

/** One of the service's own voices. */
export const voiceTemplate = z.object({
  id: text,
  name: text,
  durationSeconds: maybe(number),
  /** Where a sample of it can be heard. */
  previewUrl: text,
})
export type VoiceTemplate = z.infer<typeof voiceTemplate>

/** Whose voice reads. */
export type ReadingVoice =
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

export type VoiceSubmitBody = ReadingVoice & VoiceParams & { text: string }

/** Many texts in one voice. The id of each becomes that of its job. */
export type VoiceBatchRequest = ReadingVoice &
  VoiceParams & { items: { id: string; text: string }[] }

/** A voice that the user keeps at the service, as it answers. */
export const cloudVoiceRecord = z.object({
  id: text,
  name: text,
  /** What is said in the recording. */
  refText: maybe(text),
  durationSeconds: maybe(number),
  createdAt: text,
  /** Names the recording, to clone it without another upload. */
  refAudioKey: text,
  previewUrl: text,
  sizeBytes: number,
})
export type CloudVoiceRecord = z.infer<typeof cloudVoiceRecord>

export type UserVoice = Required<CloudVoiceRecord>

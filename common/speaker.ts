import type { SttLanguage } from './speech'

export interface SpokenVoice {
  isFemale: boolean
  isOld: boolean
  /** The usual one; while it speaks, a voice rises and falls. */
  pitchHz: number
  /** The id of the sample voice that it is. No two of these sound the same. */
  sample?: string
}

/** A text that a program of this computer is to read aloud. */
export interface Speech {
  text: string
  language: SttLanguage
  voice: SpokenVoice
  /** 2 takes half the time. */
  speed: number
  /** The user was promised a real voice, and pays for that. */
  isReal?: boolean
}

/** Answers a WAV file. */
export type Speak = (speech: Speech, signal?: AbortSignal) => Promise<Uint8Array>

export interface Speaker {
  speak: Speak
  /** Whether real voices read now. */
  isReal?(): Promise<boolean>
  /** Names who would read with a voice now, where that can change: a sample of it is then another one. */
  readerOf?(voice: SpokenVoice): Promise<string | undefined>
}

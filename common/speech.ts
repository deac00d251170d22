import { z } from 'zod'
import { number } from './checks'

export type SttLanguage = 'vi' | 'en'

const VIETNAMESE = /[àáạảãâầấậẩẫăằắặẳẵèéẹẻẽêềếệểễìíịỉĩòóọỏõôồốộổỗơờớợởỡùúụủũưừứựửữỳýỵỷỹđ]/i

export const guessTextLanguage = (text: string): SttLanguage =>
  VIETNAMESE.test(text.normalize()) ? 'vi' : 'en'

export const speechSpan = z.object({ startSec: number, endSec: number })

export type SpeechSpan = z.infer<typeof speechSpan>

/** What was heard in the first seconds of a voice reference recording. */
export interface SttAnalysis {
  /** Null when speech could not be told from silence. */
  speech: SpeechSpan[] | null
  text: string
  tokens: string[]
  /** The start of each token, in seconds. */
  timestamps: number[]
  /** The loudness envelope, one value every `rmsHopSec`. */
  rms: number[]
  rmsHopSec: number
  durationSec: number
}

export interface CaptionWord {
  text: string
  startSec: number
  endSec: number
}

/** What is said in a file. */
export interface Transcript {
  segments: CaptionSegment[]
  /** Somebody speaks, but no word was understood. */
  isUnclear?: boolean
  /** The words are sung, or music plays under them. */
  isOverMusic?: boolean
}

/** One line of subtitles. */
export interface CaptionSegment {
  text: string
  startSec: number
  endSec: number
  /** Absent when the recogniser gave no times; the one line then covers everything. */
  words?: CaptionWord[]
}

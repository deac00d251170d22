import type { ParseKeys } from 'i18next'
import { taggedErrorClass } from '../../../client/taggedError'
import { type VoiceError, VoiceHttpError, VoiceUnauthorized } from './voiceClient'

/** Why no voice is made. Each has its text in the catalogues. */
export type VoiceProblem = Extract<
  ParseKeys,
  | 'voice.insufficientCredits'
  | `voice.errors.${'sessionExpired' | 'audioFileMissing' | 'presignFailed' | 'uploadFailed' | 'submitFailed'}`
>

/** The service was not asked for a voice, or didn't take the request. */
export class VoiceNotSent extends taggedErrorClass('VoiceNotSent')<{ problem: VoiceProblem }> {
  override get message(): string {
    return this.problem
  }
}

/** The answer of a step on the way to a voice. A failure that has no text of its own gets `usual`. */
export function accepted<Answer>(answer: Answer | VoiceError, usual: VoiceProblem): Answer {
  if (!(answer instanceof Error)) return answer
  throw new VoiceNotSent({ problem: problemOf(answer) ?? usual })
}

function problemOf(error: VoiceError): VoiceProblem | null {
  if (error instanceof VoiceUnauthorized) return 'voice.errors.sessionExpired'
  const isTooDear = error instanceof VoiceHttpError && error.body.includes('Insufficient credits')
  return isTooDear ? 'voice.insufficientCredits' : null
}

export const problemIn = (error: unknown): VoiceProblem =>
  error instanceof VoiceNotSent ? error.problem : 'voice.errors.submitFailed'

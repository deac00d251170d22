import type { SttLanguage } from '../../common/speech'
import { InvalidInputError } from './errors'

/** Whether there is a speech model for the language. */
export const isSttLanguage = (language: string): language is SttLanguage =>
  language === 'vi' || language === 'en'

export function sttLanguage(language: string) {
  if (isSttLanguage(language)) return language
  throw new InvalidInputError({ message: `Unsupported STT language: ${language}` })
}

import type { SttLanguage } from '../../../common/speech'
import { InvalidInputError } from '../../lib/errors'

/** The language, once it is known that there is a speech model for it. */
export function sttLanguage(language: string): SttLanguage {
  if (language === 'vi' || language === 'en') return language
  throw new InvalidInputError({ message: `Unsupported STT language: ${language}` })
}

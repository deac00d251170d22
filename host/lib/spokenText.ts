import type { SttLanguage } from '../../common/speech'

/** A text as it is to be read aloud. */
export function spokenText(text: string, _language: SttLanguage): string {
  return text
}

import type { SttLanguage } from '../../common/speech'
import { english } from './spoken/english'
import type { Rule } from './spoken/rules'
import { vietnamese } from './spoken/vietnamese'

const RULES: Record<SttLanguage, Rule[]> = { vi: vietnamese, en: english }

/** Writes out what a voice can't read: prices, dates, addresses, abbreviations and all numbers. */
export const spokenText = (text: string, language: SttLanguage): string =>
  RULES[language].reduce(
    (read, [pattern, reading]) =>
      typeof reading === 'string' ? read.replace(pattern, reading) : read.replace(pattern, reading),
    text.normalize(),
  )

/** What a voice gets of a text. Fails where that is nothing, as of emoji alone: it would make some noise. */
export function textToRead(text: string, language: SttLanguage): string {
  const words = spokenText(text, language)
  if (/\p{L}/u.test(words)) return words
  throw new Error('There is nothing in the text that can be read aloud')
}

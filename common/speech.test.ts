/*
 * Vietnamese letters decide the language, decomposed or not, while a Spanish ñ leaves it English.
 */
import { expect, test } from 'vitest'
import { guessTextLanguage } from './speech'

test.each([
  ['Giá chỉ 99k', 'vi'],
  ['ĐẸP'.normalize('NFD'), 'vi'],
  ['Only 99k, señor', 'en'],
])('%s is in the language %s', (text, language) => {
  expect(guessTextLanguage(text)).toBe(language)
})

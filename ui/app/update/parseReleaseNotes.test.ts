/*
 * Covers missing notes, Windows line ends, both languages of version lines and numbers that are no
 * markers; a second marker in a line stays.
 */
import { expect, test } from 'vitest'
import { parseReleaseNotes } from './parseReleaseNotes'

test.each([
  [null, []],
  [' \n\n-\n', []],
  ['## 1.2.0\r\n- Cuts scenes\r\nVersion 1.2.0', ['1.2.0', 'Cuts scenes']],
  ['PHIÊN BẢN 1.2\n  • Một\n2) Hai\n10. - Ba', ['Một', 'Hai', '- Ba']],
  ['0.5 seconds faster\nVersions are kept', ['0.5 seconds faster', 'Versions are kept']],
])('of the notes %j the user reads %j', (notes, lines) => {
  expect(parseReleaseNotes(notes)).toEqual(lines)
})

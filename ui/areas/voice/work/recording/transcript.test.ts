/*
 * Checks how heard tokens become words, and how the words of a clip pick their stretch of the
 * whole recording. The shared sentence has "một" in it four times, so that the times have to
 * decide.
 */
import { expect, test } from 'vitest'
import { alignTranscript, groupTranscriptWords, normalizeTranscript } from './transcript'

// The "!" at 0.9 leaves lastSec at 0.7, and the lone "▁" becomes a blank word that is dropped.
test('tokens are joined into words, whose last time is that of a letter', () => {
  const tokens = ['▁Xin', '▁ch', 'ào', '!', '▁', ' bạn']
  expect(groupTranscriptWords(tokens, [0.2, 0.6, 0.7, 0.9, 1, 1.1])).toEqual([
    { text: 'Xin', startSec: 0.2, lastSec: 0.2 },
    { text: 'chào!', startSec: 0.6, lastSec: 0.7 },
    { text: 'bạn', startSec: 1.1, lastSec: 1.1 },
  ])
})

const said = 'Mua một tặng một, mua một nhé một'.split(' ').map((word) => `▁${word}`)
/** Each word a second after the one before. */
const source = { tokens: said, timestamps: said.map((_, second) => second) }

test.each([
  ['the words nearest to its edges', 'MUA một nhé.', [3.6, 6.2], 'mua một nhé'],
  ['the earlier one of two that are as near', 'một nhé', [2, 6], 'một tặng một, mua một nhé'],
  ['no words that are too far from the edges', 'tặng một', [3.1, 6.4], 'mua một nhé'],
  ['words by their times where the clip says nothing', ' - ', [2, 5], 'tặng một, mua'],
])('a transcript has %s', (_, clipText, [startSec = 0, endSec = 0], text) => {
  expect(alignTranscript(source, { startSec, endSec }, clipText)).toBe(text)
})

test('only English keeps its capitals', () => {
  expect(normalizeTranscript(' Chào ANH ', 'vi')).toBe('chào anh')
  expect(normalizeTranscript(' Hi Ann ', 'en')).toBe('Hi Ann')
})

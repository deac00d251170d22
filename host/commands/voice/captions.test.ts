/*
 * Checks how buildSegments turns the tokens and start times of a speech recogniser into lines of
 * captions. The first test covers the joining of tokens into words, the table the rules for
 * breaking lines, and the last cases input without words or without times.
 */
import { expect, test } from 'vitest'
import { buildSegments } from './captions'

/** Recognises words of one token each that start at these seconds. */
const hear = (words: [text: string, startSec: number][]) =>
  buildSegments({
    text: words.map(([text]) => text).join(' '),
    tokens: words.map(([text]) => `▁${text}`),
    timestamps: words.map(([, startSec]) => startSec),
  })

test('tokens are joined into words with their times', () => {
  // A leading space or ▁ starts a word, and a trailing @@ is dropped. The lone ▁ adds no word, but
  // its time ends "chào" at 0.9. The last word has nothing after it and ends 0.4 s after its last
  // token, at 1.1 + 0.4 = 1.5.
  const tokens = [' Xin', '▁ch', 'ào', '▁', '▁b@@', 'ạn']
  const timestamps = [0.2, 0.6, 0.7, 0.9, 1, 1.1]
  expect(buildSegments({ text: 'Xin chào bạn', tokens, timestamps })).toEqual([
    {
      text: 'xin chào bạn',
      startSec: 0.2,
      endSec: 1.5,
      words: [
        { text: 'xin', startSec: 0.2, endSec: 0.6 },
        { text: 'chào', startSec: 0.6, endSec: 0.9 },
        { text: 'bạn', startSec: 1, endSec: 1.5 },
      ],
    },
  ])
})

// In the first case "hai" ends at 0.95 + 0.4 = 1.35, so "ba" follows after 0.56 s and breaks the
// line, while 0.55 s does not. In the second, 14 letters, a space and 15 letters make exactly 30.
// In the third, "từ3" would end at 3.4, past the limit.
test.each<[rule: string, words: [string, number][], lines: string[]]>([
  [
    'a pause starts a new line',
    [
      ['một', 0],
      ['hai', 0.95], // 0.55 s after the end of the first word
      ['ba', 1.91],
    ],
    ['một hai', 'ba'],
  ],
  [
    'a line of 30 characters ends',
    [
      ['aaaaaaaaaaaaaa', 0],
      ['bbbbbbbbbbbbbbb', 0.25],
      ['c', 0.5],
    ],
    ['aaaaaaaaaaaaaa bbbbbbbbbbbbbbb', 'c'],
  ],
  [
    'a line ends before it lasts 3.2 s',
    [0, 0.5, 1, 1.5, 2, 2.5, 3].map((startSec) => [`từ${startSec}`, startSec]),
    ['từ0 từ0.5 từ1 từ1.5 từ2 từ2.5', 'từ3'],
  ],
  [
    'a long line is broken at the longest of the last steps',
    [
      ['aaaaaaaa', 0],
      ['bbbbbbbb', 0.9], // longer ago than it may be broken
      ['cccccccc', 1.2],
      ['d', 1.8],
      ['e', 2],
      ['f', 2.2],
      ['g', 2.5],
      ['h', 2.9],
    ],
    ['aaaaaaaa bbbbbbbb cccccccc', 'd e f g h'],
  ],
])('%s', (_, words, lines) => {
  expect(hear(words).map(({ text }) => text)).toEqual(lines)
})

// Without times the whole text becomes one segment, in lower case and trimmed, from 0 to 9999.
test.each([
  ['nothing is heard', { text: ' ', tokens: ['▁'], timestamps: [1] }, []],
  [
    'the times are missing',
    { text: 'Xin chào ', tokens: ['▁Xin', '▁chào'], timestamps: [] },
    [{ text: 'xin chào', startSec: 0, endSec: 9999 }],
  ],
])('when %s', (_, heard, segments) => {
  expect(buildSegments(heard)).toEqual(segments)
})

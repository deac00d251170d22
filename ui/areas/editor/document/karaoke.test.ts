/*
 * Checks that words light up in turn between a text's entrance and exit, and that none do when the
 * text no longer has as many words as were timed.
 */
import { expect, test } from 'vitest'
import { frameAt } from '../../../../common/editor/frames'
import { sampleClip } from '../gallery/sampleDocument'
import { litWordIndex } from './karaoke'
import { DEFAULT_TEXT_SPEC } from './overlays'

const words = ['a', 'b', 'c'].map((text, index) => ({
  text,
  startSec: index,
  endSec: index + 1,
}))
const half = { kind: 'pop', durationSec: 0.5 } as const

test.each([
  ['một hai  ba', [-1, 0, 1, 2, -1]],
  ['một hai', [-1, -1, -1, -1, -1]],
])('the words of "%s" are lit while their text stands still', (content, lit) => {
  const clip = sampleClip('text', 7, 3, {
    text: { ...DEFAULT_TEXT_SPEC, content },
    karaoke: { words, color: '#ffe14d' },
    transition: half,
    exit: half,
  })
  // With 0.5 s of pop at both ends of 3 s, words can be lit from 0.5 s up to, but not at, 2.5 s.
  expect([0.4, 0.5, 1, 2.4, 2.5].map((sec) => litWordIndex(clip, frameAt(7 + sec)))).toEqual(lit)
})

import { expect, test } from 'vitest'
import { LONGEST_CLIP_TEXT, type TextSpec } from '../../../common/editor'
import { measureLetters } from '../../testing/drawnLetters'
import { measureTextSpec } from './drawText'

test('of an endless text only so much is laid out as can be seen', () => {
  measureLetters()
  const spec: TextSpec = {
    content: 'Sale '.repeat(20_000),
    fontFamily: 'sans-serif',
    fontSize: 24,
    fontWeight: 700,
    color: '#ffffff',
    align: 'center',
    background: null,
    stroke: null,
  }
  // Without a layout the lines are empty, and the length below fails the test instead of an
  // exception.
  const { lines = [] } = measureTextSpec(spec)?.layout ?? {}
  expect(lines.map(({ text }) => text).join(' ')).toHaveLength(LONGEST_CLIP_TEXT - 1)
})

/*
 * Checks how dragging a title or one of its ends changes its start and how long it stays, within
 * the length of the video.
 */
import { expect, test } from 'vitest'
import type { BarPart } from '../../../timeline/useBarDrag'
import { dragRange } from './rangeDrag'

// Moving by 1.26 s gives 3.3, not 3.26, so starts are rounded to tenths.
test.each<[string, part: BarPart, by: number, start: number, hold: number]>([
  ['moves', 'move', 1.26, 3.3, 5],
  ['begins in the video', 'move', 20, 9.5, 5],
  ['begins no earlier than the video', 'move', -20, 0, 5],
  ['ends as it did when it begins later', 'start', 1, 3, 4],
  ['stays for a while when it begins later', 'start', 20, 6.5, 0.5],
  ['begins earlier and stays longer', 'start', -20, 0, 7],
  ['ends earlier, after a while', 'end', -20, 2, 0.5],
])('a title from 2 to 7 s in a video of 10 s %s', (_, part, by, start, hold) => {
  const dragged = dragRange({ start: 2, hold: 5 }, part, by, { duration: 10, holdMin: 0.5 })
  expect(dragged).toEqual({ start, hold })
})

test('a title that outlasts its video ends earlier as soon as its end is dragged', () => {
  const limits = { duration: 3, holdMin: 0.5 }
  // The title would end at 6 s, but the drag counts from the video's end: 3 - 0.5 = 2.5 s, which
  // leaves 1.5 s after its start.
  expect(dragRange({ start: 1, hold: 5 }, 'end', -0.5, limits)).toEqual({ start: 1, hold: 1.5 })
})

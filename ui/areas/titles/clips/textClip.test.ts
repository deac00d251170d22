/*
 * Checks the arithmetic that keeps clips of one lane apart when they are dragged, split or added.
 * Times are seconds, and the clips of the other lane are there to show that they set no bounds.
 */
import { expect, test } from 'vitest'
import type { BarPart } from '../../../timeline/useBarDrag'
import { captionClipsFromSegments } from './captions'
import { dragClip, roomForClip, splitTextClip, type TextClip } from './textClip'
import { DEFAULT_CAPTION_LOOK } from './textLook'

const clip = (startSec: number, endSec: number, text = '', lane: TextClip['lane'] = 'caption') => ({
  id: `${lane}${startSec}`,
  lane,
  text,
  startSec,
  endSec,
  look: DEFAULT_CAPTION_LOOK,
})

// The neighbours leave 1.5 to 3.2. A clip one second long can therefore start at 2.2 at the
// latest, and dragging one edge stops 0.3 seconds from the other.
test.each<[string, part: BarPart, by: number, startSec: number, endSec: number]>([
  ['moves', 'move', 0.126, 2.13, 3.13],
  ['moves up to the one before', 'move', -9, 1.5, 2.5],
  ['moves up to the next one', 'move', 9, 2.2, 3.2],
  ['begins no earlier than the one before ends', 'start', -9, 1.5, 3],
  ['begins in time to be read', 'start', 9, 2.7, 3],
  ['ends before the next one', 'end', 9, 2, 3.2],
  ['ends late enough to be read', 'end', -9, 2, 2.3],
])('a caption between two others %s', (_, part, by, startSec, endSec) => {
  const dragged = clip(2, 3)
  const others = [clip(0, 1.5), clip(3.2, 4), clip(1, 9, '', 'text')]
  const times = dragClip([dragged, ...others], dragged, { part, by, duration: 10 })
  expect(times).toEqual({ startSec, endSec })
})

test('captions that were heard stay apart, however often they are dragged', () => {
  const heard = [
    { text: 'xin chào', startSec: 0.1234, endSec: 1.2345 },
    { text: 'cả nhà', startSec: 1.2345, endSec: 2.3456 },
  ]
  // With an end left at 1.2345, the first drag would round the second caption's start to 1.23. The
  // first caption would then no longer count as coming before it, and the next drag would reach
  // 0.23.
  const [first, second] = captionClipsFromSegments(heard, 10, DEFAULT_CAPTION_LOOK)
  if (!first || !second) throw new Error('Nothing was heard')
  const earlier = { part: 'move', by: -1, duration: 10 } as const
  const once = { ...second, ...dragClip([first, second], second, earlier) }
  expect(dragClip([first, once], once, earlier).startSec).toBe(first.endSec)
})

// Half of five words is 2.5, rounded to 3 for the first part. At 8.5 of 9 seconds both words would
// go to the first, so the count is capped at one less than there are.
test.each<[string, startSec: number, endSec: number, text: string, at: number, texts: unknown]>([
  ['shares the words', 0, 1, 'chào cả nhà em là', 0.5, ['chào cả nhà', 'Em là']],
  ['leaves each part a word', 0, 9, 'chào bạn', 8.5, ['chào', 'Bạn']],
  ['repeats a single word', 0, 1, 'Chào', 0.5, ['Chào', 'Chào']],
  ['is refused close to the start', 1, 2, 'chào bạn', 1.2, undefined],
  ['is refused close to the end', 1, 2, 'chào bạn', 1.8, undefined],
])('splitting a text %s', (_, startSec, endSec, text, at, texts) => {
  const halves = splitTextClip(clip(startSec, endSec, text), at)
  expect(halves?.map((half) => half.text)).toEqual(texts)
  if (halves) expect([halves[0].endSec, halves[1].startSec]).toEqual([at, at])
})

// A clip's end is not part of it, so second 5 is free. From 4.7 only 0.1 seconds remain before the
// next caption, less than the 0.3 a clip needs.
test.each([
  ['where the video stands', 5, { startSec: 5, endSec: 7 }],
  ['after the one that is seen', 3, { startSec: 4, endSec: 4.8 }],
  ['up to the end of the video', 9.5, { startSec: 9.5, endSec: 10 }],
  ['nowhere', 4.7, null],
])('a new text begins %s', (_, sec, room) => {
  const clips = [clip(2, 4), clip(4.8, 5), clip(0, 9, '', 'text')]
  expect(roomForClip(clips, { lane: 'caption', sec, duration: 10 })).toEqual(room)
})

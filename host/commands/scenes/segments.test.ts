/*
 * Pins down how cuts and edits turn into the parts of a film, which edits a part gets, when it may
 * be copied and what extension its file has.
 */
import { expect, test } from 'vitest'
import type { SplitEdits, SplitOverride } from '../../../common/scenes'
import { buildSplitSegments, isCopySafe, resolveExt, segmentEdits, UNCHANGED } from './segments'

// All in seconds, of a video 20 long; parts are written as start-end. The cut at 10.03 is left out
// because it would make a part of 0.03 seconds.
test.each<[string, cuts: number[], Partial<SplitEdits>, parts: string]>([
  ['an uncut video', [], {}, '0-20'],
  ['cuts in any order', [15, 5], {}, '0-5 5-15 15-20'],
  ['cuts close together', [10, 10.03], {}, '0-10 10-20'],
  ['cuts outside the trim', [2, 10, 18], { trim_start: 2, trim_end: 17 }, '2-10 10-17'],
  ['a trim outside the video', [], { trim_start: -1, trim_end: 99 }, '0-20'],
  ['a trim that ends before it starts', [], { trim_start: 9, trim_end: 5 }, ''],
  ['a dropped part, marked where it starts', [5, 10], { dropped: [5] }, '0-5 10-20'],
  ['cuts that would leave no picture at the ends', [0.03, 19.96], {}, '0-20'],
])('parts of %s', (_, cuts, edits, parts) => {
  const times = cuts.map((pts_time) => ({ pts_time }))
  const segments = buildSplitSegments(20, times, { ...UNCHANGED, ...edits })
  expect(segments.map(({ start, end }) => `${start}-${end}`).join(' ')).toBe(parts)
})

test('a part has its own edits where it has some, and else those of the video', () => {
  const crop = { x: 0, y: 0, width: 0.5, height: 1 }
  // The mark at 7 need not be the start of a part: it belongs to the one from 5 to 10 that
  // contains it. A crop of null is an edit too and takes the video's crop away, while the missing
  // volume falls back to 0.5.
  const overrides = [{ mark: 7, crop: null, speed: 2 }]
  const edits: SplitEdits = { ...UNCHANGED, crop, volume: 0.5, overrides }
  expect(segmentEdits(edits, { start: 5, end: 10 })).toMatchObject({
    crop: null,
    speed: 2,
    volume: 0.5,
  })
  expect(segmentEdits(edits, { start: 10, end: 15 })).toMatchObject({ crop, speed: 1, volume: 0.5 })
})

// Trimming and dropping only choose parts, and a volume of 1 changes nothing, so these still allow
// a copy.
test.each<[Partial<SplitEdits>, SplitOverride | null, safe: boolean]>([
  [{ trim_start: 3, dropped: [5] }, null, true],
  [{ volume: 0.5 }, null, false],
  [{}, { mark: 1, volume: 1 }, true],
  [{}, { mark: 1, speed: 2 }, false],
  [{ loop: 2 }, null, false],
])('parts are copied only as they are: %o, %o', (edits, override, safe) => {
  const overrides = override ? [override] : undefined
  expect(isCopySafe({ ...UNCHANGED, ...edits, overrides })).toBe(safe)
})

// A named format wins over everything. With `auto`, a clip that is not copied stays `.mov` but
// does not stay `.webm`; with no format given, it becomes `.mp4`.
test.each([
  ['a.MOV', false, undefined, '.mp4'],
  ['a.MOV', true, undefined, '.mov'],
  ['a.MOV', false, 'auto', '.mov'],
  ['a.webm', false, 'auto', '.mp4'],
  ['a.webm', true, 'auto', '.webm'],
  ['a', true, 'auto', '.mp4'],
  ['a.webm', true, 'mkv', '.mkv'],
])(
  'clips of %s (copied: %s) in the format %s are %s files',
  (source, copies, format, extension) => {
    expect(resolveExt(source, copies, format)).toBe(extension)
  },
)

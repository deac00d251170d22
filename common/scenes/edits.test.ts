/*
 * Checks how cuts, trimmed ends and marks divide a video into parts, and how edits of single parts
 * are kept, moved and sent to the host. Parts aren't stored: they are computed anew from the cuts,
 * and dropped parts and overrides hang on them by a time inside. Most cases therefore build a
 * 10-second video, derive its parts and compare these or the marks.
 */
import { expect, test } from 'vitest'
import {
  type CutVideo,
  clearOverrideTool,
  clipSecs,
  cutsWithRoom,
  DEFAULT_SCENE_EDITS,
  editedTools,
  effectivePartEdits,
  hasKeptPart,
  partOverrideTools,
  promoteOverride,
  remapPartsAfterCutChange,
  type SceneEdits,
  sceneVideoSegments,
  setPartOverride,
  toggleDroppedMark,
  toSplitEdits,
} from './edits'

const edited = (edits: Partial<SceneEdits>): SceneEdits => ({ ...DEFAULT_SCENE_EDITS, ...edits })

/** A video of 10 seconds, in as far as its parts depend on it. */
const video = (cuts: number[], edits: Partial<SceneEdits> = {}): CutVideo => ({
  cuts: cuts.map((pts_time) => ({ pts_time })),
  edits: edited(edits),
  durationSecs: 10,
})

const describeParts = (of: CutVideo) =>
  sceneVideoSegments(of, 10)
    .map(({ start, end, dropped }) => `${start}-${end}${dropped ? ' dropped' : ''}`)
    .join(', ')

// A cut needs 0.05 seconds to the previous one and to both ends: 0.03 lies too near the start,
// 2.03 too near 2, and 9.97 too near the end. A part includes its start but not its end, so the
// mark at 5 drops 5-10 and not 2-5.
test.each<[string, CutVideo, parts: string]>([
  ['no cuts', { cuts: null, edits: DEFAULT_SCENE_EDITS }, '0-10'],
  ['cuts in any order, and at the ends', video([5, 0, 2, 10, 11]), '0-2, 2-5, 5-10'],
  ['cuts without a picture between them', video([0.03, 2, 2.03, 9.97]), '0-2, 2-10'],
  ['trimmed ends', video([2, 5], { trimStart: 3, trimEnd: 8 }), '3-5, 5-8'],
  ['an end that the video no longer has', video([5], { trimStart: 3, trimEnd: 12 }), '3-5, 5-10'],
  ['a mark where a part begins', video([2, 5], { dropped: [5] }), '0-2, 2-5, 5-10 dropped'],
])('the parts of a video with %s', (_, of, parts) => {
  expect(describeParts(of)).toBe(parts)
})

test('found cuts leave room for parts in what is kept, and the likeliest of a cluster counts', () => {
  const found = [0.1, 2, 2.1, 2.35, 5, 5.2, 6.5, 7.1, 8, 9.8].map((pts_time, frame) => ({
    frame,
    pts_time,
    score: pts_time === 2.1 ? 0.9 : 0.8,
  }))
  // Dropping 6-7 leaves the spans 0-6 and 7-10, and a cut needs 0.3 seconds to their ends, which
  // rules out 0.1, 6.5, 7.1 and 9.8. The score of 0.9 lets 2.1 win over 2 and 2.35. Between 5 and
  // 5.2 the scores are equal, and the stable sort keeps the earlier one first.
  const cuts = cutsWithRoom(found, video([6, 7], { dropped: [6.5] }))
  expect(cuts.map(({ pts_time }) => pts_time)).toEqual([2.1, 5, 8])
})

test('a part is dropped and taken back', () => {
  const [, part] = sceneVideoSegments(video([2, 5]), 10)
  if (!part) throw new Error('There is no such part.')
  expect(toggleDroppedMark([1], part)).toEqual([1, 3.5])
  // Taking a part back removes all marks inside it, not just its middle; 5 stays because it
  // belongs to the next part.
  expect(toggleDroppedMark([2, 4.9, 5], { ...part, dropped: true })).toEqual([5])
})

test('nothing is left of a video whose parts are all dropped, as far as they are known', () => {
  const all = video([5], { dropped: [1, 6] })
  // Without a duration the parts can't be worked out, and the answer is then true.
  expect([hasKeptPart(all), hasKeptPart({ ...all, durationSecs: undefined })]).toEqual([
    false,
    true,
  ])
  expect(hasKeptPart(video([5], { dropped: [1] }))).toBe(true)
})

const loud = { volume: 2 }
const fast = { speed: 2 }

// With an equal number of parts, each takes over from the old one at its index. Otherwise a part
// is dropped if more than half of it was: 3 of 8 seconds are too few, 3 of 5 are enough. Its
// override comes from the first old part that it overlaps, so 0-5 gets the one of 0-2.
test.each<[string, CutVideo, CutVideo, parts: string, patches: object[]]>([
  ['a cut moves', video([2, 5]), video([2, 9]), '0-2, 2-9 dropped, 9-10', [loud, fast]],
  ['a short dropped part grows', video([2, 5]), video([2]), '0-2, 2-10', [loud, fast]],
  ['a long dropped part grows', video([2, 5]), video([5]), '0-5 dropped, 5-10', [loud]],
  [
    'a part is cut in two',
    video([2, 5]),
    video([2, 3, 5]),
    '0-2, 2-3 dropped, 3-5 dropped, 5-10',
    [...[loud, fast, fast]],
  ],
  [
    'the ends are trimmed',
    video([2, 5]),
    video([2, 5], { trimStart: 3 }),
    '3-5 dropped, 5-10',
    [fast],
  ],
])('parts keep what they had when %s', (_, before, after, parts, patches) => {
  const marks = {
    dropped: [3.5],
    overrides: [
      { mark: 1, patch: loud },
      { mark: 3, patch: fast },
      { mark: 4, patch: { loop: 5 } }, // in the same part, where the first counts
    ],
  }
  const withMarks = (of: CutVideo) => ({ ...of, edits: { ...of.edits, ...marks } })
  const remapped = remapPartsAfterCutChange(withMarks(before), withMarks(after), 10)
  expect(describeParts({ ...after, edits: { ...after.edits, ...remapped } })).toBe(parts)
  expect(remapped.overrides.map(({ patch }) => patch)).toEqual(patches)
  // Without a duration nothing can be remapped, and the marks come back as they were.
  expect(remapPartsAfterCutChange(withMarks(before), withMarks(after), 0)).toEqual(marks)
})

test('a part has edits of its own until they are taken back, or given to all', () => {
  const [first, second] = sceneVideoSegments(video([2, 5]), 10)
  if (!first || !second) throw new Error('There are too few parts.')
  const crop = { x: 0, y: 0, width: 0.5, height: 1 }
  let edits = edited({ crop, height: 720 })
  const change = (overrides: SceneEdits['overrides']) => {
    edits = { ...edits, overrides }
  }
  change(setPartOverride(edits, first, { volume: 0.5, loop: 2 }))
  change(setPartOverride(edits, second, { volume: 1.5 }))
  // This merges with the volume set before instead of replacing it. The null crop is a value of
  // its own and hides that of the whole video, whereas the height, which the patch lacks, still
  // comes from there.
  change(setPartOverride(edits, second, { crop: null, cropPreset: 'original' }))
  expect(edits.overrides).toHaveLength(2)
  expect(effectivePartEdits(edits, second)).toMatchObject({ crop: null, height: 720, volume: 1.5 })
  expect(partOverrideTools(edits, second)).toEqual(['volume', 'crop'])

  change(clearOverrideTool(edits, second, 'crop'))
  // The promoted volume is also taken out of the first part's patch, or that part would keep 0.5.
  // The result isn't applied here, so the next step still finds the second part's override.
  expect(promoteOverride(edits, second)).toEqual({
    volume: 1.5,
    overrides: [{ mark: 1, patch: { loop: 2 } }],
  })
  // Once its last field is cleared, the override goes altogether.
  change(clearOverrideTool(edits, second, 'volume'))
  expect(edits.overrides).toEqual([{ mark: 1, patch: { volume: 0.5, loop: 2 } }])
})

// A preset without a crop doesn't count, but a trim at 0 does, since the default is null. In the
// last case the part is back at normal speed, yet the whole video is still changed.
test.each<[Partial<SceneEdits>, cuts: number, tools: string[]]>([
  [{}, 0, []],
  [{ cropPreset: '16:9' }, 1, ['trim']],
  [{ trimStart: 0 }, 0, ['trim']],
  [{ flipV: true, height: 720, rotate: 90 }, 0, ['rotate', 'flip', 'resolution']],
  [{ speed: 2, overrides: [{ mark: 1, patch: { volume: 0 } }] }, 0, ['volume', 'speed']],
  [{ speed: 2, overrides: [{ mark: 1, patch: { speed: 1 } }] }, 0, ['speed']],
])('%j with %d cuts is edited with %j', (edits, cuts, tools) => {
  expect(editedTools(edited(edits), cuts)).toEqual(tools)
})

test('the host is told what parts have of their own, also where that is nothing', () => {
  // Null and false must reach the host, as a field left out means the video's own value. The
  // preset's name is not sent.
  const patch = { crop: null, cropPreset: 'original', flipH: false, height: null } as const
  const overrides = [
    { mark: 1, patch },
    { mark: 2, patch: { speed: 2 } },
  ]
  const sent = toSplitEdits(edited({ trimEnd: 5, flipV: true, cropPreset: 'custom', overrides }))
  expect(sent).toEqual({
    trim_start: null,
    trim_end: 5,
    dropped: [],
    crop: null,
    rotate: 0,
    flip_h: false,
    flip_v: true,
    height: null,
    volume: 1,
    speed: 1,
    loop: 1,
    overrides: [
      { mark: 1, crop: null, flip_h: false, height: null },
      { mark: 2, speed: 2 },
    ],
  })
})

test('a clip is as long as its part plays', () => {
  const edits = edited({ speed: 2, overrides: [{ mark: 3, patch: { loop: 3 } }] })
  const parts = sceneVideoSegments(video([2], { trimEnd: 6 }), 10)
  // The parts are 0-2 and 2-6: 2 / 2 = 1 second, and 4 / 2 * 3 = 6 seconds.
  expect(parts.map((part) => clipSecs(edits, part))).toEqual([1, 6])
})

/*
 * Checks the planning of videos from made-up clips, of which only the length, the path and the
 * pool matter. The tables hold cases worked out by hand: where clips are cut, how long sections
 * last with a voice-over, and why planning stops. Further tests cover the order and identity of
 * clips, repeats and names. One test runs random pools through several batches in a row, feeding
 * the record of made videos from each into the next.
 */
import { expect, test } from 'vitest'
import {
  type ClipItem,
  type ClipSet,
  type MadeVideos,
  POOL_KEYS,
  type PoolKey,
} from '../../../common/videos'
import { generateComboSpecs } from './combo'
import { fnv, fnvContinue } from './seededOrder'

type Request = Parameters<typeof generateComboSpecs>

/** The plan without the ids, which are new every time. */
function plan(...request: Request) {
  const result = generateComboSpecs(...request)
  return { ...result, specs: result.specs.map(({ id: _, ...spec }) => spec) }
}

/**
 * The pools may share one array or have their own, depending on what `clips` answers.
 */
const eachPool = (clips: (pool: PoolKey) => ClipItem[]) =>
  Object.fromEntries(POOL_KEYS.map((pool) => [pool, clips(pool)])) as ClipSet

/** Clips of these lengths, all with names of their own. */
const clipSet = (durations: Partial<Record<PoolKey, number[]>>) =>
  eachPool((pool) =>
    (durations[pool] ?? []).map((duration, index) => {
      // The name carries pool and place, such as `vBody0.mp4`, and so gives each clip a path, and
      // with it an identity, of its own.
      const fileName = `${pool}${index}.mp4`
      return { id: '', originalPath: fileName, fileName, duration, normalizedPath: `/${fileName}` }
    }),
  )

// The body is to last 15 s. Three clips of 6 s are 3 s too long, so the last is left at 3. Three
// of 7.2 s are 6.6 s too long, which would leave 0.6 s of the last: it keeps 1 s, and the one
// before gives up the remaining 0.4 s. An excess of 0.005 s is below the shortest cut of 0.01 s,
// one of 0.02 s is not.
test.each([
  ['cuts the last clip where its section ends', [6, 6, 6], [null, null, 3]],
  ['cuts the clip before where little would be left of the last', [7.2, 7.2, 7.2], [null, 6.8, 1]],
  ['plays a clip whole that is hardly too long', [15.005], [null]],
  ['cuts a clip that is too long by more', [15.02], [15]],
])('%s', (_, vBody, outpoints) => {
  const [spec] = plan(clipSet({ vOpen: [3], vBody, vEnd: [3] }), 1, 2).specs
  // `&&` lets null through as it is, so that a clip played whole is told apart from one cut at its
  // end.
  const expected = outpoints.map((end) => end && expect.closeTo(end, 9))
  expect(spec?.video_outpoints).toEqual([null, ...expected, null])
  expect(spec?.video_segments).toHaveLength(outpoints.length + 2)
})

// The voice-over lasts 3 + 9 + 5 = 17 s. In the second case only 2.7 s can follow the body, so it
// ends at 14.3 s instead of 12 and lasts 11.3 s. In the third the opening needs 3 s of two clips
// of 2.5 s: the last keeps 1 s, and the first plays for 2.
test.each([
  ['where its voice-over does', [15], [15], [15], [3, 9, 5]],
  ['later when what follows is too short', [15], [12.6], [2.7], [3, 11.3, 2.7]],
  ['there too when little of the last clip is needed', [2.5, 2.5], [15], [15], [2, 1, 9, 5]],
])('with voice-over a section ends %s', (_, vOpen, vBody, vEnd, secs) => {
  const clips = clipSet({ vOpen, vBody, vEnd, aOpen: [3], aBody: [9], aEnd: [5] })
  const [spec] = plan(clips, 1, 1).specs
  const lengths = Object.values(clips).flat()
  // A null outpoint plays the clip whole, so its own length is looked up by path.
  expect(
    spec?.video_segments.map(
      (path, index) =>
        spec.video_outpoints?.[index] ??
        lengths.find(({ normalizedPath }) => normalizedPath === path)?.duration,
    ),
  ).toEqual(secs.map((length) => expect.closeTo(length, 9)))
})

const one = { vOpen: [1], vBody: [1], vEnd: [1] }
const long = { vOpen: [3], vBody: [15], vEnd: [3] }
/**
 * With sections of 7 s each video needs all seven clips of every pool, so all of them reach the
 * cap of 200 videos together.
 */
const seven = {
  vOpen: [1, 1, 1, 1, 1, 1, 1],
  vBody: [1, 1, 1, 1, 1, 1, 1],
  vEnd: [1, 1, 1, 1, 1, 1, 1],
}
/**
 * `have` and `clip_count` are 1 because these cases have a single clip of 1 s in each section.
 */
const short = (open: number, body: number, end: number) => ({
  kind: 'short',
  sections: Object.entries({ open, body, end }).map(([section, need]) => ({
    section,
    have: 1,
    need: expect.closeTo(need, 9),
    clip_count: 1,
  })),
})

// With a voice-over of 2 + 10 + 3 s and a tolerance of 2, clips for 17 s are wanted: 15% or 2.55 s
// for the opening and for the ending, 70% or 11.9 s for the body. An empty pool gives the same
// reason as one whose clips are all worn out.
test.each([
  ['all were planned', long, 1, 1, null],
  ['none was asked for', long, 0, 0, null],
  ['a pool is empty', { ...long, vEnd: [] }, 5, 0, { kind: 'usage_cap' }],
  [
    'no other arrangement is left',
    long,
    5,
    1,
    { kind: 'exhausted', clip_counts: { open: 1, body: 1, end: 1 } },
  ],
  ['sections are too short', one, 5, 0, short(3, 15, 3)],
  [
    'sections are too short for the voice',
    { ...one, aOpen: [2], aBody: [10], aEnd: [3] },
    5,
    0,
    short(2.55, 11.9, 2.55),
  ],
  ['every clip is in 200 videos', seven, 1000, 200, { kind: 'usage_cap' }],
])('stops when %s', (_, durations, count, planned, reason) => {
  // Compares the object itself, not its contents; the other cases take the default sections.
  const sections = durations === seven ? { open: 7, body: 7, end: 7 } : undefined
  const { pair_count, stop_reason } = plan(clipSet(durations), count, 2, 1, sections)
  expect({ pair_count, stop_reason }).toEqual({ pair_count: planned, stop_reason: reason })
})

test('the order of the clips changes nothing', () => {
  const durations = [2, 3, 4, 5, 6, 7]
  const clips = clipSet(Object.fromEntries(POOL_KEYS.map((pool) => [pool, durations])))
  const reversed = eachPool((pool) => clips[pool].toReversed())
  // Starting at 7 shows that names are numbered after the shuffle, in the order of the output.
  const expected = plan(clips, 3, 2, 7)
  expect(expected.specs.map((spec) => spec.output_name)).toEqual([
    'video_7.mp4',
    'video_8.mp4',
    'video_9.mp4',
  ])
  expect(plan(reversed, 3, 2, 7)).toEqual(expected)
})

test('a clip is its file, wherever it lies', () => {
  // No pair of sections may come twice. Two openings and three bodies allow 6 videos, one opening
  // only 3, both below the 9 asked for.
  const clips = clipSet({ vOpen: [3, 3], vBody: [15, 15, 15], vEnd: [3, 3, 3] })
  const [first, second] = clips.vOpen as [ClipItem, ClipItem]
  // The same name and length in another folder, and a second row of the same file.
  const other = { ...second, fileName: first.fileName }
  expect(plan({ ...clips, vOpen: [first, other] }, 9, 2).pair_count).toBe(6)
  expect(plan({ ...clips, vOpen: [first, { ...first, id: 'b' }] }, 9, 2).pair_count).toBe(3)
})

test('a clip plays once in a video, as long as the folder has enough of them', () => {
  const clips = clipSet({ vBody: [5, 5, 5, 5, 5, 5, 5, 5] })
  // All three sections draw on the same eight clips. A video takes one for the opening, three for
  // the body and one for the ending, so five different ones can be had.
  const folder = { ...clips, vOpen: clips.vBody, vEnd: clips.vBody }
  const { specs } = plan(folder, 1000, 2)
  const isOnce = specs.map(({ video_segments: clips }) => new Set(clips).size === clips.length)
  expect(isOnce.filter(Boolean).length).toBeGreaterThan(40)
  // The plan for fewer videos has the same ones first.
  const few = plan(folder, 30, 2).specs
  expect(few.every(({ video_segments: clips }) => new Set(clips).size === clips.length)).toBe(true)
})

test('no video gets the name of one that was deleted', () => {
  const clips = clipSet({ vOpen: [5, 5], vBody: [15, 15], vEnd: [5, 5] })
  // Three videos were made before, two of one and one of another, so the numbers go on at 4 unless
  // the wished first number is higher.
  const names = (first: number) =>
    plan(clips, 2, 2, first, undefined, { a: 2, b: 1 }).specs.map((spec) => spec.output_name)
  expect(names(1)).toEqual(['video_4.mp4', 'video_5.mp4'])
  expect(names(13)).toEqual(['video_13.mp4', 'video_14.mp4'])
})

test('batches in a row hold no video twice until all were made, and each is as long as promised', () => {
  // A fixed seed, so that a failing round fails again in the next run.
  const random = randomNumbers(1)
  const below = (limit: number) => Math.floor(random() * limit)
  for (let round = 0; round < 20; round++) {
    const withVoice = round % 2 === 0
    const clips = clipSet(
      Object.fromEntries(
        POOL_KEYS.map((pool) => {
          const count = withVoice || pool.startsWith('v') ? 2 + below(11) : 0
          // From 0.5 s to just under 15.5 s, in steps of 1/80 s.
          return [pool, Array.from({ length: count }, () => 0.5 + below(1200) / 80)]
        }),
      ),
    )
    // Every third round has one folder for all sections, where a clip can come up in more than one
    // of them.
    if (round % 3 === 0) clips.vOpen = clips.vEnd = clips.vBody
    const lengths = new Map(
      Object.values(clips).flatMap((pool) =>
        pool.map((clip) => [clip.normalizedPath, clip.duration]),
      ),
    )
    const secsOf = (paths: string[], outpoints: (number | null)[] = []) =>
      paths.reduce((sum, path, index) => sum + (outpoints[index] ?? lengths.get(path) ?? 0), 0)

    const made: MadeVideos = {}
    // Asked for far more than the batches below, with nothing made yet: this many different videos
    // are there to be had.
    const all = plan(clips, 1000, 2).pair_count
    let fresh = all
    for (const count of [1, 10, 30]) {
      const { specs, repeated_count } = plan(clips, count, 2, 1, undefined, made)
      expect(specs).toHaveLength(Math.min(count, all))
      // With 20 videos in all, the first two batches leave 20 - 1 - 10 = 9 new ones. The third
      // asks for 30 and gets 20, of which 11 are repeats.
      expect(repeated_count).toBe(Math.max(0, specs.length - fresh))
      const played = specs.map((spec) => [spec.video_segments, spec.audio_segments].join('|'))
      expect(new Set(played).size).toBe(specs.length)
      // Has to be taken before the loop below adds this batch to `made`.
      const isNew = specs.filter(({ signature }) => !made[signature])
      expect(isNew).toHaveLength(specs.length - repeated_count)
      fresh -= isNew.length
      for (const { signature, audio_segments, video_segments, video_outpoints } of specs) {
        made[signature] = (made[signature] ?? 0) + 1
        // Without a voice-over the default sections promise 3 + 15 + 3 s.
        const promised = withVoice ? secsOf(audio_segments) : 21
        const secs = secsOf(video_segments, video_outpoints)
        expect(Math.abs(secs - promised)).toBeLessThan(0.05)
      }
    }
  }
})

test('hashes whole characters', () => {
  expect(fnv('foobar')).toBe(0xbf9cf968)
  // The character is two units of a JavaScript string but one code point, 0x1f602. Starting from 0
  // its hash is that number times the FNV prime; the product stays below 2 ** 53, so plain
  // arithmetic is exact.
  expect(fnvContinue(0, '😂')).toBe((0x1f602 * 16_777_619) % 2 ** 32)
})

/**
 * A linear congruential generator. `Math.imul` and `>>> 0` keep the state within 32 bits without a
 * sign, so each answer is at least 0 and below 1, and `below(limit)` can't reach its limit.
 */
function randomNumbers(seed: number) {
  let state = seed
  return () => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return state / 2 ** 32
  }
}

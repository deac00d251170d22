import { expect, test } from 'vitest'
import {
  type ClipItem,
  type ClipSet,
  type ComboSpec,
  DEFAULT_SECTION_DURATIONS,
  POOL_KEYS,
  type PoolKey,
  type StopReason,
} from '../../../common/videos'
import { generateComboSpecs } from './combo'
import { fnv, fnvContinue } from './seededOrder'

type Request = Parameters<typeof generateComboSpecs>

/** The plan without the ids, which are new every time. */
function plan(...request: Request) {
  const result = generateComboSpecs(...request)
  return { ...result, specs: result.specs.map(({ id: _, ...spec }) => spec) }
}

const eachPool = (clips: (pool: PoolKey) => ClipItem[]) =>
  Object.fromEntries(POOL_KEYS.map((pool) => [pool, clips(pool)])) as ClipSet

/** Clips of these lengths, all with names of their own. */
const clipSet = (durations: Partial<Record<PoolKey, number[]>>) =>
  eachPool((pool) =>
    (durations[pool] ?? []).map((duration, index) => {
      const fileName = `${pool}${index}`
      return { id: '', fileName, duration, normalizedPath: `/${fileName}` }
    }),
  )

test.each([
  ['cuts the last clip where its section ends', [6, 6, 6], [null, null, 3]],
  ['leaves out a last piece of under a second', [7.2, 7.2, 7.2], [null, null]],
  ['plays a clip whole that is hardly too long', [15.005], [null]],
  ['cuts a clip that is too long by more', [15.02], [15]],
])('%s', (_, vBody, outpoints) => {
  const [spec] = plan(clipSet({ vOpen: [3], vBody, vEnd: [3] }), 1, 2).specs
  expect(spec?.video_outpoints).toEqual([null, ...outpoints, null])
  expect(spec?.video_segments).toHaveLength(outpoints.length + 2)
})

test.each([
  ['where its voice-over does', [15], [15], [15], [3, 9, 5]],
  ['later when what follows is too short', [15], [12.6], [2.7], [3, 11.3, 2.7]],
  ['a little early rather than with a short piece', [2.5, 2.5], [15], [15], [2.5, 9.5, 5]],
  [
    'later still when a short piece would be missed',
    [15],
    [5.2, 5.2, 5.2],
    [2.7],
    [3, 5.2, 5.2, 1.9, 1.7],
  ],
])('with voice-over a section ends %s', (_, vOpen, vBody, vEnd, secs) => {
  const clips = clipSet({ vOpen, vBody, vEnd, aOpen: [3], aBody: [9], aEnd: [5] })
  const [spec] = plan(clips, 1, 1).specs
  const lengths = Object.values(clips).flat()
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
const seven = {
  vOpen: [1, 1, 1, 1, 1, 1, 1],
  vBody: [1, 1, 1, 1, 1, 1, 1],
  vEnd: [1, 1, 1, 1, 1, 1, 1],
}
const short = (open: number, body: number, end: number) => ({
  kind: 'short',
  sections: Object.entries({ open, body, end }).map(([section, need]) => ({
    section,
    have: 1,
    need: expect.closeTo(need, 9),
    clip_count: 1,
  })),
})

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
  const sections = durations === seven ? { open: 7, body: 7, end: 7 } : undefined
  const { pair_count, stop_reason } = plan(clipSet(durations), count, 2, 1, sections)
  expect({ pair_count, stop_reason }).toEqual({ pair_count: planned, stop_reason: reason })
})

test('the order of the clips changes nothing', () => {
  const durations = [2, 3, 4, 5, 6, 7]
  const clips = clipSet(Object.fromEntries(POOL_KEYS.map((pool) => [pool, durations])))
  const reversed = eachPool((pool) => clips[pool].toReversed())
  const expected = plan(clips, 3, 2, 7)
  expect(expected.specs.map((spec) => spec.output_name)).toEqual([
    'video_7.mp4',
    'video_8.mp4',
    'video_9.mp4',
  ])
  expect(plan(reversed, 3, 2, 7)).toEqual(expected)
})

test('plans as the rules say, taken word by word', () => {
  const random = randomNumbers(1)
  const below = (limit: number) => Math.floor(random() * limit)
  const pick = <T>(list: T[]) => list[below(list.length)] as T
  const names = ['clip', 'Cảnh đẹp', 'mèo 😂', 'ﬁn', '']

  for (let round = 0; round < 40; round++) {
    const [mostClips, longest] = pick([
      [3, 20],
      [9, 9],
      [20, 6],
    ]) as [number, number]
    const withVoice = random() < 0.5
    const clips = eachPool((pool) => {
      const length = withVoice || pool.startsWith('v') ? 1 + below(mostClips) : below(2)
      return Array.from({ length }, (_, index) => ({
        id: '',
        fileName: `${pick(names)}${below(5)}`, // some clips are the same by name and length
        duration: below(longest * 4) / pick([4, 3.9997]),
        normalizedPath: `/${pool}/${index}`,
      }))
    })
    const sections = { open: random() * 5, body: random() * 20, end: random() * 5 }
    const request: Request = [clips, pick([1, 8, 30]), random() * 3, below(9), sections]
    expect(plan(...request)).toMatchObject(planLiterally(...request))
  }

  // Clips that wear out one after another.
  const eight = [1, 1, 1, 1, 1, 1, 1, 1]
  const clips = clipSet({ vOpen: eight, vBody: eight, vEnd: eight })
  const request: Request = [clips, 300, 2, 1, { open: 6, body: 6, end: 6 }]
  expect(plan(...request)).toMatchObject(planLiterally(...request))
})

test('hashes whole characters', () => {
  expect(fnv('foobar')).toBe(0xbf9cf968)
  expect(fnvContinue(0, '😂')).toBe((0x1f602 * 16_777_619) % 2 ** 32)
})

function randomNumbers(seed: number) {
  let state = seed
  return () => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return state / 2 ** 32
  }
}

/** The rules of the planner without any shortcut: far too slow for large pools. */
function planLiterally(
  clips: ClipSet,
  count: number,
  tolerance: number,
  outputStartIndex = 1,
  durations = DEFAULT_SECTION_DURATIONS,
) {
  const durationKey = (seconds: number) => `${Math.round(seconds * 1000)}`
  const fileKey = (clip: ClipItem) => `${clip.fileName}:${durationKey(clip.duration)}`
  const length = (list: ClipItem[]) => list.reduce((sum, clip) => sum + clip.duration, 0)
  const seedText = (label: string, keys: string[]) =>
    `${label}|v1|${keys.length > 0 ? keys.toSorted().join('|') : 'empty'}`
  const inOrder = <T>(items: T[], base: number, keyOf: (item: T) => string) =>
    items
      .map((item) => ({ item, key: keyOf(item), hash: fnvContinue(base, keyOf(item)) }))
      .sort((a, b) => a.hash - b.hash || (a.key < b.key ? -1 : a.key > b.key ? 1 : 0))
      .map(({ item }) => item)

  const videoPools = [clips.vOpen, clips.vBody, clips.vEnd]
  const usage = new Map<string, number>()
  const seen = new Set<string>()
  const usable = () =>
    videoPools.map((pool) => pool.filter((clip) => (usage.get(fileKey(clip)) ?? 0) < 200))

  function select(list: ClipItem[], seed: number, target: number, attempt: number) {
    const ordered = inOrder(list, fnvContinue(seed, `${attempt}|`), fileKey)
    const start = attempt % Math.max(1, Math.floor(list.length / 2))
    const walk = [...ordered.slice(start), ...ordered.slice(0, start)]
    const enough = walk.findIndex((_, index) => length(walk.slice(0, index + 1)) >= target)
    return enough < 0 ? null : walk.slice(0, enough + 1)
  }

  function build(targets: number[]) {
    const pools = usable()
    if (pools.some((pool) => pool.length === 0)) return null
    const sections = pools.map((pool, index) => {
      const target = targets[index] ?? 0
      const seed = seedText('select-clips-duration', (videoPools[index] ?? []).map(fileKey))
      return { pool, target, seed: fnv(`${seed}|target:${durationKey(target)}|attempt:`) }
    })
    for (let attempt = 0; attempt < 450; attempt++) {
      const combo = sections.map(({ pool, target, seed }, index) =>
        select(pool, seed, target, index === 2 ? attempt + 1 : attempt),
      )
      const [open, body, end] = combo.map((selection) => selection?.map(fileKey).join('\u001f'))
      if (open === undefined || body === undefined || end === undefined) continue
      const alone = [`open ${open}`, `body ${body}`, `end ${end}`]
      const pairs = [alone.slice(0, 2), alone.slice(1), [alone[0], alone[2]]].map((pair) =>
        pair.join(),
      )
      if ((attempt < 300 ? alone : pairs).some((key) => seen.has(key))) continue
      for (const key of [...alone, ...pairs]) seen.add(key)
      return combo.map((selection) => selection ?? [])
    }
    return null
  }

  function diagnose(targets: number[]): StopReason {
    const pools = usable()
    const [open = 0, body = 0, end = 0] = pools.map((pool) => pool.length)
    if (open * body * end === 0) return { kind: 'usage_cap' }
    const sections = (['open', 'body', 'end'] as const).flatMap((section, index) => {
      const [pool = [], need = 0] = [pools[index], targets[index]]
      return length(pool) < need
        ? { section, have: length(pool), need, clip_count: pool.length }
        : []
    })
    if (sections.length > 0) return { kind: 'short', sections }
    return { kind: 'exhausted', clip_counts: { open, body, end } }
  }

  const { aOpen, aBody, aEnd } = clips
  const allVoices = aOpen.flatMap((o) => aBody.flatMap((b) => aEnd.map((e) => [o, b, e])))
  const voiceSeed = seedText('normalized-voice-combos', [
    ...aOpen.map((clip) => `o:${fileKey(clip)}`),
    ...aBody.map((clip) => `b:${fileKey(clip)}`),
    ...aEnd.map((clip) => `e:${fileKey(clip)}`),
  ])
  const voices = inOrder(allVoices, fnv(`${voiceSeed}|`), (voice) => voice.map(fileKey).join('|'))

  const planned: Omit<ComboSpec, 'id' | 'output_name'>[] = []
  let stop_reason: StopReason | null = null
  while (planned.length < count && !stop_reason) {
    const voice: ClipItem[] | undefined = voices[planned.length % voices.length]
    const total = length(voice ?? []) + tolerance
    const wanted = voice
      ? [total * 0.15, total * 0.7, total * 0.15]
      : [durations.open, durations.body, durations.end]
    const targets = wanted.map((seconds) => Math.max(1, seconds))
    const combo = build(targets)
    if (!combo) {
      stop_reason = diagnose(targets)
      break
    }
    for (const key of new Set(combo.flat().map(fileKey))) usage.set(key, (usage.get(key) ?? 0) + 1)
    const played: number[] = []
    const sum = (secs: number[]) => secs.reduce((total, each) => total + each, 0)
    const pieces = combo.flatMap((selection, section) => {
      const cutAt = (target: number) =>
        selection.flatMap((clip, index) => {
          const remaining = target - length(selection.slice(0, index))
          if (remaining >= clip.duration - 0.01) return { clip, outpoint: null }
          return remaining < 1 && remaining < target ? [] : { clip, outpoint: remaining }
        })
      if (!voice) return cutAt(targets[section] ?? 0)
      const secsOf = (cut: ReturnType<typeof cutAt>) =>
        cut.map(({ clip, outpoint }) => outpoint ?? clip.duration)
      const needed = length(voice) - length(combo.slice(section + 1).flat())
      const voiceEnd = length(voice.slice(0, section + 1))
      let cut = cutAt(Math.max(voiceEnd, needed) - sum(played))
      if (sum([...played, ...secsOf(cut)]) <= needed - 0.01) cut = cutAt(needed + 1 - sum(played))
      played.push(...secsOf(cut))
      return cut
    })
    planned.push({
      audio_segments: (voice ?? []).map((clip) => clip.normalizedPath),
      video_segments: pieces.map(({ clip }) => clip.normalizedPath),
      video_outpoints: pieces.map(({ outpoint }) => outpoint),
    })
  }

  const labels = { vOpen: 'vo', vBody: 'vb', vEnd: 've', aOpen: 'ao', aBody: 'ab', aEnd: 'ae' }
  const keys = POOL_KEYS.flatMap((pool) =>
    clips[pool].map((clip) => `${labels[pool]}:${fileKey(clip)}`),
  )
  const base = fnv(`${seedText('combo-output-shuffle', keys)}|count:${count}|`)
  const specs = inOrder(planned, base, (spec) =>
    [spec.audio_segments.join('|'), spec.video_segments.join('|')].join('|'),
  ).map((spec, index) => ({ ...spec, output_name: `video_${outputStartIndex + index}.mp4` }))
  return {
    pair_count: specs.length,
    voice_combo_count: voices.length > 0 ? count : 0,
    video_combo_count: specs.length,
    stop_reason,
    specs,
  }
}

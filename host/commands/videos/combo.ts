import { createHash, randomUUID } from 'node:crypto'
import {
  type ClipItem,
  type ClipSet,
  type ComboResult,
  type ComboSpec,
  DEFAULT_SECTION_DURATIONS,
  type MadeVideos,
  POOL_KEYS,
  type SectionDurations,
  type StopReason,
} from '../../../common/videos'
import { byHash, fnv, fnvContinue, hashEach, seededPlaces, stableOrderByKey } from './seededOrder'

/**
 * What is looked for, one after the other, and after how many vain attempts the search goes on to the
 * next: videos in which no clip plays twice come first, and of these the ones whose sections are all
 * new. Of the others, every pair of sections is new.
 */
const SEARCHES = [
  { eachOnce: true, allNew: true, patience: 100 },
  { eachOnce: true, allNew: false, patience: 450 },
  { eachOnce: false, allNew: true, patience: 100 },
  { eachOnce: false, allNew: false, patience: 450 },
]
/** A clip that is in so many videos is worn out. */
const USAGE_CAP = 200

const SHORTEST_SECTION_SEC = 1
/** A clip that is too long by less is not cut. */
const SHORTEST_CUT_SEC = 0.01
/** What is seen for less looks like a fault. */
const SHORTEST_PIECE_SEC = 1

const SECTIONS = ['open', 'body', 'end'] as const

/** What a video is to be like. The lists have an entry for each section. */
interface Wish {
  /** Empty without voice-over. */
  voice: ClipItem[]
  /** How long the section lasts. */
  lengths: number[]
  /** How long the clips that are chosen for it last at least. */
  targets: number[]
}

interface PlayedClip {
  clip: ClipItem
  /** The second at which to leave the clip; null plays it whole. */
  outpoint: number | null
}

type PlannedVideo = Omit<ComboSpec, 'id' | 'output_name'>

/**
 * Plans up to `count` videos that differ from each other and wear out no clip. The same clips give
 * the same plan, in whatever order they stand in their pools; only the ids are new. Videos that were
 * made before come again only when no others are left.
 */
export function generateComboSpecs(
  pools: ClipSet,
  count: number,
  tolerance: number,
  outputStartIndex = 1,
  sectionDurations = DEFAULT_SECTION_DURATIONS,
  made: MadeVideos = {},
): ComboResult {
  const clips = withoutRepeats(pools)
  const withVoice = hasVoicePools(clips)
  // Titles and posts that wait know a video by its name: none gets that of one that was deleted.
  const firstNumber = Math.max(outputStartIndex, 1 + sum(Object.values(made)))
  const wishes = withVoice
    ? buildVoiceWishes(clips, tolerance, count + Object.keys(made).length)
    : [buildNoVoiceWish(sectionDurations)]
  const { specs, repeatedCount, stopReason } = generateVideoCombos(clips, count, wishes, made)
  return {
    pair_count: specs.length,
    voice_combo_count: withVoice ? count : 0,
    video_combo_count: specs.length,
    repeated_count: repeatedCount,
    stop_reason: stopReason,
    specs: shuffleSpecs(clips, count, specs).map((segments, index) => ({
      id: randomUUID(),
      ...segments,
      output_name: `video_${firstNumber + index}.mp4`,
    })),
    played_secs: playedSecs(specs),
  }
}

/** A clip that was added twice to a pool counts once there. */
const withoutRepeats = (pools: ClipSet) =>
  Object.fromEntries(
    POOL_KEYS.map((pool) => [
      pool,
      [...new Map(pools[pool].map((clip) => [fileKey(clip), clip])).values()],
    ]),
  ) as ClipSet

function playedSecs(specs: PlannedVideo[]) {
  const most: ComboResult['played_secs'] = {}
  for (const { video_segments, video_outpoints = [] } of specs) {
    video_segments.forEach((path, index) => {
      const [outpoint = null, known = 0] = [video_outpoints[index], most[path]]
      most[path] = outpoint === null || known === null ? null : Math.max(outpoint, known)
    })
  }
  return most
}

export const hasVoicePools = ({ aOpen, aBody, aEnd }: ClipSet) =>
  aOpen.length > 0 && aBody.length > 0 && aEnd.length > 0

const buildVoiceWishes = (clips: ClipSet, tolerance: number, count: number) =>
  generateVoiceCombos(clips, count).map((voice): Wish => {
    const length = totalDuration(voice) + tolerance
    const targets = sectionTargets({ open: length * 0.15, body: length * 0.7, end: length * 0.15 })
    return { voice, lengths: voice.map(({ duration }) => duration), targets }
  })

function buildNoVoiceWish(durations: SectionDurations): Wish {
  const targets = sectionTargets(durations)
  return { voice: [], lengths: targets, targets }
}

const sectionTargets = (durations: SectionDurations) =>
  SECTIONS.map((section) => Math.max(SHORTEST_SECTION_SEC, durations[section]))

/**
 * What is played of the clips that were chosen for each section. It lasts longer than wished where
 * the clips of the sections that follow are too short.
 */
function trimToLengths(chosen: ClipItem[][], lengths: number[]) {
  let played = 0
  return chosen.map((clips, index) => {
    const following = totalDuration(chosen.slice(index + 1).flat())
    const end = Math.max(sum(lengths.slice(0, index + 1)), sum(lengths) - following)
    const pieces = trimToTarget(clips, end - played)
    played += sum(pieces.map(({ clip, outpoint }) => outpoint ?? clip.duration))
    return pieces
  })
}

/** The last clip is cut. When little is left of it, it plays for longer and those before it for less. */
function trimToTarget(clips: ClipItem[], target: number) {
  let filled = 0
  const needed = clips.filter(({ duration }) => {
    const isNeeded = filled < target - SHORTEST_CUT_SEC
    if (isNeeded) filled += duration
    return isNeeded
  })
  let excess = filled - target < SHORTEST_CUT_SEC ? 0 : filled - target
  const shortest = ({ duration }: ClipItem) => Math.min(duration, SHORTEST_PIECE_SEC)
  const share = Math.min(1, target / sum(needed.map(shortest)))
  return needed
    .toReversed()
    .map((clip): PlayedClip => {
      const secs = Math.max(clip.duration - excess, shortest(clip) * share)
      excess -= clip.duration - secs
      return { clip, outpoint: secs < clip.duration ? secs : null }
    })
    .toReversed()
}

/** The first `count` of all voice-overs that the pools allow, in a seeded order. */
function generateVoiceCombos({ aOpen, aBody, aEnd }: ClipSet, count: number) {
  if (count < 1) return []
  const endKeys = aEnd.map(fileKey)
  const seed = buildSeedFromKeys('normalized-voice-combos', [
    ...aOpen.map((clip) => `o:${fileKey(clip)}`),
    ...aBody.map((clip) => `b:${fileKey(clip)}`),
    ...endKeys.map((key) => `e:${key}`),
  ])
  const base = fnv(`${seed}|`)
  const hashEnds = hashEach(endKeys)

  // Large pools allow millions, so only those are kept that may still be among the first.
  let first: { hash: number; key: string; voice: ClipItem[] }[] = []
  let highest = Number.POSITIVE_INFINITY
  const dropLast = () => {
    first = first.sort(byHash).slice(0, count)
    highest = first[count - 1]?.hash ?? highest
  }
  for (const open of aOpen) {
    for (const body of aBody) {
      const start = `${fileKey(open)}|${fileKey(body)}|`
      const hashes = hashEnds(fnvContinue(base, start))
      aEnd.forEach((end, index) => {
        const hash = hashes[index] as number
        if (hash > highest) return
        first.push({ hash, key: start + endKeys[index], voice: [open, body, end] })
        if (first.length > 2 * count) dropLast()
      })
    }
  }
  dropLast()
  return first.map(({ voice }) => voice)
}

/**
 * Finds one new video after another until there are enough that were not made before. When no more
 * are found, those that were made least often come again.
 */
function generateVideoCombos(clips: ClipSet, count: number, wishes: Wish[], made: MadeVideos) {
  const usage = new Map<string, number>()
  const usablePools = () => [
    usablePool(clips.vOpen, usage),
    usablePool(clips.vBody, usage),
    usablePool(clips.vEnd, usage),
  ]
  let pools = usablePools()
  /** Where to go on for the same wish: what was refused once would be refused again. */
  let places = new Map<Wish, Place>()
  const seen: Seen = new Set()
  const fresh: PlannedVideo[] = []
  const known: PlannedVideo[] = []
  let stopReason: StopReason | null = null

  for (let video = 0; fresh.length < count; video++) {
    const wish = wishes[video % wishes.length] as Wish
    const place = places.get(wish) ?? { search: 0, attempt: 0 }
    places.set(wish, place)
    const combo = tryBuildCombo(pools, wish, seen, place)
    if (!combo) {
      stopReason = diagnoseStop(pools, wish.targets)
      break
    }
    const spec = buildSpec(wish.voice, combo)
    ;(made[spec.signature] ? known : fresh).push(spec)
    seenInsert(seen, combo)

    const keys = new Set(combo.flatMap(({ clips }) => clips.map(({ clip }) => fileKey(clip))))
    for (const key of keys) usage.set(key, (usage.get(key) ?? 0) + 1)
    if ([...keys].some((key) => usage.get(key) === USAGE_CAP)) {
      pools = usablePools()
      places = new Map()
    }
  }
  const timesMade = ({ signature }: PlannedVideo) => made[signature] ?? 0
  const repeated = known
    .toSorted((one, other) => timesMade(one) - timesMade(other))
    .slice(0, count - fresh.length)
  const specs = [...fresh, ...repeated]
  return {
    specs,
    repeatedCount: repeated.length,
    stopReason: specs.length < count ? stopReason : null,
  }
}

function buildSpec(voice: ClipItem[], combo: PlayedSection[]): PlannedVideo {
  const played = combo.flatMap(({ clips }) => clips)
  const signature = [...voice.map(fileKey), ...combo.map(({ key }) => key)].join('\n')
  return {
    audio_segments: voice.map((clip) => clip.normalizedPath),
    video_segments: played.map(({ clip }) => clip.normalizedPath),
    video_outpoints: played.map(({ outpoint }) => outpoint),
    signature: createHash('sha256').update(signature).digest('base64url').slice(0, 16),
  }
}

type Pool = ReturnType<typeof usablePool>

/** The clips of a section that are not worn out yet. */
function usablePool(all: ClipItem[], usage: Map<string, number>) {
  const clips = all.filter((clip) => (usage.get(fileKey(clip)) ?? 0) < USAGE_CAP)
  return {
    clips,
    seed: fnv(buildSeedFromKeys('select-clips-duration', all.map(fileKey))),
    indexAt: seededPlaces(clips.map(fileKey)),
  }
}

/** What plays in one section of a video. */
interface PlayedSection {
  clips: PlayedClip[]
  /** The same for the same clips in the same order. */
  key: string
}

const playedSection = (clips: PlayedClip[], section: number): PlayedSection => ({
  clips,
  key: `${section}:${clips.map(({ clip }) => fileKey(clip)).join('\u001f')}`,
})

/** How far the search for a wish has come. */
interface Place {
  search: number
  attempt: number
}

function tryBuildCombo(pools: Pool[], { targets, lengths }: Wish, seen: Seen, place: Place) {
  const seeds = pools.map(({ seed }, index) =>
    fnvContinue(seed, `|target:${durationKey(targets[index] as number)}|attempt:`),
  )
  const noneNew = pools.some((pool, index) => allSelectionsSeen(pool, index, targets, seen))
  for (; place.search < SEARCHES.length; place.search++) {
    const { eachOnce, allNew, patience } = SEARCHES[place.search] as (typeof SEARCHES)[number]
    if (allNew && noneNew) continue
    for (let vain = 0; vain < patience; vain++) {
      const attempt = place.attempt++
      const taken = new Set<string>()
      const chosen = pools.map((pool, index) => {
        // An ending from the same clips as the opening shall not begin like it.
        const turn = index === SECTIONS.indexOf('end') ? attempt + 1 : attempt
        const seed = seeds[index] as number
        const selection = selectClipsForDuration(pool, seed, targets[index] as number, turn, taken)
        if (eachOnce) for (const clip of selection ?? []) taken.add(fileKey(clip))
        return selection
      })
      if (!chosen.every((selection) => selection !== null)) continue
      const combo = trimToLengths(chosen, lengths).map(playedSection)
      if (!isRefused(seen, combo, allNew)) return combo
    }
  }
  return null
}

/** Saves hundreds of vain attempts: each clip fills the section alone, and each has done so. */
const allSelectionsSeen = ({ clips }: Pool, section: number, targets: number[], seen: Seen) =>
  clips.every(
    (clip) =>
      clip.duration >= (targets[section] as number) &&
      seen.has(playedSection([{ clip, outpoint: null }], section).key),
  )

/** Every attempt takes the clips in an order of its own, from a place of its own. */
function selectClipsForDuration(
  { clips, indexAt }: Pool,
  seed: number,
  target: number,
  attempt: number,
  taken: Set<string>,
) {
  const order = fnvContinue(seed, `${attempt}|`)
  const start = attempt % Math.max(1, Math.floor(clips.length / 2))
  const selection: ClipItem[] = []
  let length = 0
  for (let place = 0; place < clips.length && !(length >= target); place++) {
    const clip = clips[indexAt(order, (start + place) % clips.length)] as ClipItem
    if (taken.has(fileKey(clip))) continue
    selection.push(clip)
    length += clip.duration
  }
  return length < target ? null : selection
}

/** The keys of all sections in use, and of all pairs of them in one video. */
type Seen = Set<string>

const pairKeys = (combo: PlayedSection[]) =>
  combo.flatMap(({ key }, index) =>
    combo.slice(0, index).map((earlier) => `${earlier.key}\u001e${key}`),
  )

const isRefused = (seen: Seen, combo: PlayedSection[], strict: boolean) =>
  strict ? combo.some(({ key }) => seen.has(key)) : pairKeys(combo).some((key) => seen.has(key))

function seenInsert(seen: Seen, combo: PlayedSection[]) {
  for (const { key } of combo) seen.add(key)
  for (const key of pairKeys(combo)) seen.add(key)
}

function diagnoseStop(pools: Pool[], targets: number[]): StopReason {
  const [open = 0, body = 0, end = 0] = pools.map(({ clips }) => clips.length)
  if (open === 0 || body === 0 || end === 0) return { kind: 'usage_cap' }
  const sections = pools
    .map(({ clips }, index) => ({
      section: SECTIONS[index] as keyof SectionDurations,
      have: totalDuration(clips),
      need: targets[index] as number,
      clip_count: clips.length,
    }))
    .filter(({ have, need }) => have < need)
  if (sections.length > 0) return { kind: 'short', sections }
  return { kind: 'exhausted', clip_counts: { open, body, end } }
}

/** Hides in which order the videos were planned. */
function shuffleSpecs(clips: ClipSet, count: number, specs: PlannedVideo[]) {
  const keys = POOL_KEYS.flatMap((pool) => {
    const label = pool.slice(0, 2).toLowerCase() // such as "vo"
    return clips[pool].map((clip) => `${label}:${fileKey(clip)}`)
  })
  const seed = `${buildSeedFromKeys('combo-output-shuffle', keys)}|count:${count}`
  return stableOrderByKey(
    specs,
    seed,
    (spec) => `${spec.audio_segments.join('|')}|${spec.video_segments.join('|')}`,
  )
}

const sum = (lengths: number[]) => lengths.reduce((total, length) => total + length, 0)

const totalDuration = (clips: ClipItem[]) => sum(clips.map(({ duration }) => duration))

const durationKey = (seconds: number) => String(Math.round(seconds * 1000))

/** A clip is its file, in whatever pools and under whatever names it lies. */
const fileKey = ({ firstPath, originalPath }: ClipItem) => firstPath ?? originalPath

const buildSeedFromKeys = (label: string, keys: string[]) =>
  `${label}|v1|${keys.length > 0 ? keys.toSorted().join('|') : 'empty'}`

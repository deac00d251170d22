import { randomUUID } from 'node:crypto'
import {
  type ClipItem,
  type ClipSet,
  type ComboResult,
  type ComboSpec,
  DEFAULT_SECTION_DURATIONS,
  POOL_KEYS,
  type SectionDurations,
  type StopReason,
} from '../../../common/videos'
import { type PlayedClip, totalSecs } from './renderArgs'
import { byHash, fnv, fnvContinue, hashEach, seededPlaces, stableOrderByKey } from './seededOrder'

const ATTEMPTS = 450
/** These look for sections that are all new; the others for new pairs of sections. */
const STRICT_ATTEMPTS = 300
/** A clip that is in so many videos is worn out. */
const USAGE_CAP = 200

const SHORTEST_SECTION_SEC = 1
/** A clip that is too long by less is not cut. */
const SHORTEST_CUT_SEC = 0.01
/** A section ends early rather than with a shorter piece of a clip. */
const SHORTEST_TAIL_SEC = 1

type Section = keyof SectionDurations

/** The clips of one section of a video, in playing order. */
interface Selection {
  section: Section
  clips: ClipItem[]
  /** The same for the same clips in the same order. */
  key: string
}

type PlannedVideo = Omit<ComboSpec, 'id' | 'output_name'>

/**
 * Plans up to `count` videos that differ from each other and wear out no clip. The same clips give
 * the same plan, in whatever order they stand in their pools; only the ids are new.
 */
export function generateComboSpecs(
  clips: ClipSet,
  count: number,
  tolerance: number,
  outputStartIndex = 1,
  sectionDurations = DEFAULT_SECTION_DURATIONS,
): ComboResult {
  const withVoice = hasVoicePools(clips)
  const { specs, stopReason } = withVoice
    ? buildVoiceSpecs(clips, count, tolerance)
    : buildNoVoiceSpecs(clips, count, sectionDurations)
  return {
    pair_count: specs.length,
    voice_combo_count: withVoice ? count : 0,
    video_combo_count: specs.length,
    stop_reason: stopReason,
    specs: shuffleSpecs(clips, count, specs).map((segments, index) => ({
      id: randomUUID(),
      ...segments,
      output_name: `video_${outputStartIndex + index}.mp4`,
    })),
    played_secs: playedSecs(specs),
  }
}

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

/** Every video is sized for its voice-over; the renderer cuts it where the voice-over ends. */
function buildVoiceSpecs(clips: ClipSet, count: number, tolerance: number) {
  const voices = generateVoiceCombos(clips, count)
  const voiceOf = (video: number) => voices[video % voices.length] ?? []
  const { combos, stopReason } = generateVideoCombos(clips, count, (video) =>
    voiceTargets(voiceOf(video), tolerance),
  )
  const specs = combos.map((combo, video): PlannedVideo => {
    const voice = voiceOf(video)
    return {
      audio_segments: voice.map((clip) => clip.normalizedPath),
      ...videoSegments(trimToVoice(combo, voice)),
    }
  })
  return { specs, stopReason }
}

function voiceTargets(voice: ClipItem[], tolerance: number) {
  const length = totalDuration(voice) + tolerance
  return sectionTargets({ open: length * 0.15, body: length * 0.7, end: length * 0.15 })
}

function buildNoVoiceSpecs(clips: ClipSet, count: number, durations: SectionDurations) {
  const targets = sectionTargets(durations)
  const { combos, stopReason } = generateVideoCombos(clips, count, () => targets)
  const specs = combos.map((combo): PlannedVideo => {
    const played = combo.flatMap(({ section, clips }) => trimToTarget(clips, targets[section]))
    return { audio_segments: [], ...videoSegments(played) }
  })
  return { specs, stopReason }
}

const videoSegments = (clips: PlayedClip[]) => ({
  video_segments: clips.map(({ path }) => path),
  video_outpoints: clips.map(({ outpoint }) => outpoint),
})

const sectionTargets = ({ open, body, end }: SectionDurations): SectionDurations => ({
  open: Math.max(SHORTEST_SECTION_SEC, open),
  body: Math.max(SHORTEST_SECTION_SEC, body),
  end: Math.max(SHORTEST_SECTION_SEC, end),
})

/** Only the last clip that is needed can reach beyond the target; it is cut, or left out. */
function trimToTarget(clips: ClipItem[], target: number) {
  let filled = 0
  return clips.flatMap(({ normalizedPath: path, duration }): PlayedClip[] => {
    const remaining = target - filled
    filled += duration
    if (remaining >= duration - SHORTEST_CUT_SEC) return [{ path, outpoint: null, secs: duration }]
    if (remaining < SHORTEST_TAIL_SEC && remaining < target) return []
    return [{ path, outpoint: remaining, secs: remaining }]
  })
}

/**
 * Each section gives way to the next where its voice-over does, or else long clips would leave no
 * time for the ending. It lasts longer where the clips that follow are too short for the rest.
 */
function trimToVoice(combo: Selection[], voice: ClipItem[]) {
  let played: PlayedClip[] = []
  combo.forEach(({ clips }, index) => {
    const playUntil = (end: number) => [...played, ...trimToTarget(clips, end - lengthOf(played))]
    const following = combo.slice(index + 1).flatMap((selection) => selection.clips)
    const needed = totalDuration(voice) - totalDuration(following)
    const voiceEnd = totalDuration(voice.slice(0, index + 1))
    const next = playUntil(Math.max(voiceEnd, needed))
    // A short last piece is left out, which may be missed later: then it plays longer instead.
    const isEnough = lengthOf(next) > needed - SHORTEST_CUT_SEC
    played = isEnough ? next : playUntil(needed + SHORTEST_TAIL_SEC)
  })
  return played
}

const lengthOf = (clips: PlayedClip[]) => totalSecs(clips.map(({ secs }) => secs))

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

/** Chooses the clips of one video after another, until no new combination is to be found. */
function generateVideoCombos(
  { vOpen, vBody, vEnd }: ClipSet,
  count: number,
  targetsOf: (video: number) => SectionDurations,
) {
  const usage = new Map<string, number>()
  const usablePools = () => [
    usablePool('open', vOpen, usage),
    usablePool('body', vBody, usage),
    usablePool('end', vEnd, usage),
  ]
  let pools = usablePools()
  /** Where to go on for the same targets: what was refused once would be refused again. */
  let nextAttempts = new Map<string, number>()
  const seen: Seen = new Set()
  const combos: Selection[][] = []

  for (let video = 0; video < count; video++) {
    const targets = targetsOf(video)
    const targetsKey = Object.values(targets).join()
    const found = tryBuildCombo(pools, targets, seen, nextAttempts.get(targetsKey) ?? 0)
    if (!found) return { combos, stopReason: diagnoseStop(pools, targets) }
    const { combo, attempt } = found
    combos.push(combo)
    seenInsert(seen, combo)
    nextAttempts.set(targetsKey, attempt + 1)

    const keys = new Set(combo.flatMap(({ clips }) => clips.map(fileKey)))
    for (const key of keys) usage.set(key, (usage.get(key) ?? 0) + 1)
    if ([...keys].some((key) => usage.get(key) === USAGE_CAP)) {
      pools = usablePools()
      nextAttempts = new Map()
    }
  }
  return { combos, stopReason: null }
}

type Pool = ReturnType<typeof usablePool>

/** The clips of a section that are not worn out yet. */
function usablePool(section: Section, all: ClipItem[], usage: Map<string, number>) {
  const clips = all.filter((clip) => (usage.get(fileKey(clip)) ?? 0) < USAGE_CAP)
  const keys = clips.map(fileKey)
  return {
    section,
    clips,
    /** The key of a selection is made of these. */
    keyParts: keys.map((key) => `${section}:${key}\u001f`),
    seed: fnv(buildSeedFromKeys('select-clips-duration', all.map(fileKey))),
    indexAt: seededPlaces(keys),
  }
}

function tryBuildCombo(pools: Pool[], targets: SectionDurations, seen: Seen, firstAttempt: number) {
  if (pools.some(({ clips }) => clips.length === 0)) return null
  const sections = pools.map((pool) => {
    const target = targets[pool.section]
    return { pool, target, seed: fnvContinue(pool.seed, `|target:${durationKey(target)}|attempt:`) }
  })
  const noneNew = sections.some(({ pool, target }) => allSelectionsSeen(pool, target, seen))

  let attempt = noneNew ? Math.max(firstAttempt, STRICT_ATTEMPTS) : firstAttempt
  for (; attempt < ATTEMPTS; attempt++) {
    const combo: Selection[] = []
    for (const { pool, target, seed } of sections) {
      // An ending from the same clips as the opening shall not begin like it.
      const turn = pool.section === 'end' ? attempt + 1 : attempt
      const selection = selectClipsForDuration(pool, seed, target, turn)
      if (!selection || isRefused(seen, combo, selection, attempt < STRICT_ATTEMPTS)) break
      combo.push(selection)
    }
    if (combo.length === pools.length) return { combo, attempt }
  }
  return null
}

/** Saves hundreds of vain attempts: each clip fills the section alone, and each has done so. */
const allSelectionsSeen = ({ clips, keyParts }: Pool, target: number, seen: Seen) =>
  clips.every(({ duration }) => duration >= target) && keyParts.every((key) => seen.has(key))

/** Every attempt takes the clips in an order of its own, from a place of its own. */
function selectClipsForDuration(
  { section, clips, keyParts, indexAt }: Pool,
  seed: number,
  target: number,
  attempt: number,
): Selection | null {
  const order = fnvContinue(seed, `${attempt}|`)
  const start = attempt % Math.max(1, Math.floor(clips.length / 2))
  const selection: Selection = { section, clips: [], key: '' }
  let length = 0
  for (let taken = 0; taken < clips.length && !(length >= target); taken++) {
    const index = indexAt(order, (start + taken) % clips.length)
    const clip = clips[index] as ClipItem
    selection.clips.push(clip)
    selection.key += keyParts[index]
    length += clip.duration
  }
  return length < target ? null : selection
}

/** The keys of all selections in use, and of all pairs of them in one video. */
type Seen = Set<string>

const pairKey = (a: Selection, b: Selection) => `${a.key}\u001e${b.key}`

const isRefused = (seen: Seen, combo: Selection[], next: Selection, strict: boolean) =>
  strict ? seen.has(next.key) : combo.some((earlier) => seen.has(pairKey(earlier, next)))

function seenInsert(seen: Seen, combo: Selection[]) {
  combo.forEach((selection, index) => {
    seen.add(selection.key)
    for (const earlier of combo.slice(0, index)) seen.add(pairKey(earlier, selection))
  })
}

function diagnoseStop(pools: Pool[], targets: SectionDurations): StopReason {
  const [open = 0, body = 0, end = 0] = pools.map(({ clips }) => clips.length)
  if (open === 0 || body === 0 || end === 0) return { kind: 'usage_cap' }
  const sections = pools
    .map(({ section, clips }) => ({
      section,
      have: totalDuration(clips),
      need: targets[section],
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

const totalDuration = (clips: ClipItem[]) =>
  clips.reduce((total, { duration }) => total + duration, 0)

const durationKey = (seconds: number) => String(Math.round(seconds * 1000))

/** Clips of the same name and length are the same clip. */
const fileKey = ({ fileName, duration }: ClipItem) => `${fileName}:${durationKey(duration)}`

const buildSeedFromKeys = (label: string, keys: string[]) =>
  `${label}|v1|${keys.length > 0 ? keys.toSorted().join('|') : 'empty'}`

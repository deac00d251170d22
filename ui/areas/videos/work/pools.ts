import { z } from 'zod'
import { flag, listOf, maybe, number, text } from '../../../../common/checks'
import type { FileProblem, MediaInfo } from '../../../../common/media'
import {
  type ClipItem,
  type ClipSet,
  type ComboResult,
  isVideoPoolKey,
  type MediaPools,
  type NormalizeResult,
  POOL_KEYS,
  type PoolItem,
  type PoolKey,
} from '../../../../common/videos'
import { baseName } from '../../../kit/format'
import { playedFile } from '../../../media/mediaFiles'
import { storedName } from '../../../project/storedFiles'
import type { EarlierFiles } from '../../../project/tools'

export const EMPTY_POOLS: MediaPools = {
  vOpen: [],
  vBody: [],
  vEnd: [],
  aOpen: [],
  aBody: [],
  aEnd: [],
}

/** A shorter clip can't be used. */
const MIN_CLIP_SECONDS = 0.5

/** A clip's length may change by so much when it is normalised. */
const LENGTH_TOLERANCE_SECONDS = 0.5

const NORMALIZE_FAILED_TEXT = 'Normalization failed'

/** An item with the pool that holds it. */
export interface PoolQueueEntry {
  key: PoolKey
  item: PoolItem
}

/** An item that is to be normalised. */
export interface NeededEntry extends PoolQueueEntry {
  /** How much of its beginning, in seconds; `Infinity` for all of it. */
  neededSecs: number
}

const entriesOf = (pools: MediaPools): PoolQueueEntry[] =>
  POOL_KEYS.flatMap((key) => pools[key].map((item) => ({ key, item })))

const mapPools = <Result>(work: (key: PoolKey) => Result) =>
  Object.fromEntries(POOL_KEYS.map((key) => [key, work(key)])) as Record<PoolKey, Result>

/** Pools in which nothing changes stay the same lists, so that nobody draws them again. */
const changeItems = (pools: MediaPools, change: (item: PoolItem) => PoolItem): MediaPools =>
  mapPools((key) => {
    const items = pools[key].map(change)
    return items.some((item, index) => item !== pools[key][index]) ? items : pools[key]
  })

const previewUrl = (path: string) => `media:///${encodeURIComponent(path)}`

export const newPoolItems = (paths: string[]): PoolItem[] =>
  paths.map((path) => ({
    id: crypto.randomUUID(),
    originalPath: path,
    fileName: baseName(path),
    previewUrl: previewUrl(path),
    isSelected: true,
    normalizeStatus: 'pending',
  }))

/** For files that are added once more after they could not be used. */
export const withoutFailed = (items: PoolItem[], paths: string[]): PoolItem[] =>
  items.filter(
    ({ normalizeStatus, originalPath }) =>
      normalizeStatus !== 'error' || !paths.includes(originalPath),
  )

export const withoutItems = (pools: MediaPools, isOut: (item: PoolItem) => boolean): MediaPools =>
  mapPools((key) =>
    pools[key].some(isOut) ? pools[key].filter((item) => !isOut(item)) : pools[key],
  )

/** Adds each file that isn't there yet, where its earlier versions were; these go. */
export function withVersions(
  items: PoolItem[],
  paths: string[],
  earlierFiles: EarlierFiles,
): PoolItem[] {
  return paths.reduce((all, path) => {
    const isEarlier = ({ fileName }: PoolItem) => earlierFiles[path]?.includes(fileName)
    const place = all.findIndex(isEarlier)
    const others = all.filter((item) => !isEarlier(item))
    if (others.some(({ originalPath }) => originalPath === path)) return others
    return others.toSpliced(place < 0 ? others.length : place, 0, ...newPoolItems([path]))
  }, items)
}

/** As it is stored, also by other versions: their fields stay. */
const poolItem: z.ZodType<PoolItem> = z.looseObject({
  id: storedName.catch(() => crypto.randomUUID()), // it names the copy
  originalPath: text,
  fileName: text,
  previewUrl: text.catch(''),
  isSelected: flag.catch(true),
  normalizeStatus: z.enum(['pending', 'normalizing', 'done', 'error']).catch('pending'),
  duration: maybe(number),
  fileState: maybe(text),
  normalizedPath: maybe(text),
  normalizedSecs: maybe(number),
  normalizeError: maybe(text),
})
const poolItems = listOf(poolItem).catch([])

/**
 * These may have passed when the project is opened again, as with a drive that was unplugged. The
 * last is that of clips whose normalisation ended with the application.
 */
const PASSING_FAULTS = [
  'COPYING',
  'PROBE_FAILED',
  'FILE_GONE',
  'NOT_READABLE',
  'FFMPEG_ENDED',
  'CancelledError',
]

const withoutPassingFault = (item: PoolItem): PoolItem =>
  PASSING_FAULTS.includes(item.normalizeError ?? '') ? unprobed(item) : item

function unprobed(item: PoolItem): PoolItem {
  const { normalizeError: _, duration: __, fileState: ___, ...kept } = item
  return { ...kept, normalizeStatus: 'pending' }
}

/** Whatever else a stored file holds is dropped. */
export const restoredPools = (stored: Partial<Record<PoolKey, unknown>> | null): MediaPools =>
  mapPools((key) =>
    poolItems
      .parse(stored?.[key])
      .map(withoutPassingFault)
      .map((item) => ({
        ...item,
        previewUrl: previewUrl(playedFile(item).path),
        isSelected: true,
        // The run that was under way ended with the application.
        normalizeStatus: item.normalizeStatus === 'normalizing' ? 'pending' : item.normalizeStatus,
      })),
  )

// Probing

export const unprobedItems = (pools: MediaPools): PoolQueueEntry[] =>
  entriesOf(pools).filter(
    ({ item }) => item.fileState === undefined && item.normalizeStatus !== 'error',
  )

/** The items that nothing is made of at this moment. */
export const itemsAtRest = (pools: MediaPools): PoolItem[] =>
  Object.values(pools)
    .flat()
    .filter(({ normalizeStatus }) => normalizeStatus === 'pending' || normalizeStatus === 'error')

/** These files still change, so nobody knows what will be in them. */
export const markCopying = (pools: MediaPools, ids: string[]): MediaPools =>
  changeItems(pools, (item) =>
    ids.includes(item.id) ? { ...unprobed(item), ...fault('COPYING') } : item,
  )

/** Lets these items be probed once more. What could be used counts until then, or the estimate would drop. */
export const forgetProbes = (pools: MediaPools, ids: string[]): MediaPools =>
  changeItems(pools, (item) => {
    if (!ids.includes(item.id)) return item
    return item.normalizeStatus === 'error' ? unprobed(item) : { ...item, fileState: undefined }
  })

/** What is new of an item. */
export interface ProbeResult {
  id: string
  fileState: string
  found: Pick<PoolItem, 'duration'> | ItemFault
}

interface ItemFault {
  normalizeStatus: 'error'
  normalizeError: 'COPYING' | 'PROBE_FAILED' | 'TOO_SHORT' | FileProblem
  duration?: number
}

export const fault = (
  normalizeError: ItemFault['normalizeError'],
  duration?: number,
): ItemFault => ({
  normalizeStatus: 'error',
  normalizeError,
  ...(duration !== undefined && { duration }),
})

/** What a file tells of the item that it is to be; null is one that can't be read. */
export function judge(key: PoolKey, info: MediaInfo | null): ProbeResult['found'] {
  if (!info || info.duration_secs <= 0) return fault('PROBE_FAILED')
  if (isVideoPoolKey(key) && info.video_codec === null) return fault('NO_PICTURE')
  if (!isVideoPoolKey(key) && info.audio_codec === null) return fault('NO_SOUND')
  const duration = (isVideoPoolKey(key) && info.picture_secs) || info.duration_secs
  return duration < MIN_CLIP_SECONDS ? fault('TOO_SHORT', duration) : { duration }
}

export function applyProbeResults(pools: MediaPools, results: ProbeResult[]): MediaPools {
  const news = new Map(results.map(({ id, fileState, found }) => [id, { fileState, ...found }]))
  return changeItems(pools, (item) =>
    news.has(item.id) ? { ...item, ...news.get(item.id) } : item,
  )
}

// Normalising

/** Where the normalised copy of an item belongs. */
export const copyPath = (projectDir: string, { key, item }: PoolQueueEntry): string =>
  `${projectDir}/normalized/${isVideoPoolKey(key) ? `video/${item.id}.mp4` : `audio/${item.id}.wav`}`

export const hasNormalizedItems = (pools: MediaPools): boolean =>
  entriesOf(pools).some(({ item }) => item.normalizeStatus === 'done')

export function markNormalizing(pools: MediaPools, entries: PoolQueueEntry[]): MediaPools {
  const ids = new Set(entries.map(({ item }) => item.id))
  return changeItems(pools, (item) =>
    ids.has(item.id) ? { ...withoutCopy(item), normalizeStatus: 'normalizing' } : item,
  )
}

function withoutCopy(item: PoolItem): PoolItem {
  const { normalizedPath: _, normalizedSecs: __, ...kept } = item
  return { ...kept, previewUrl: previewUrl(item.originalPath), normalizeStatus: 'pending' }
}

/** Of these no clip is to blame: all of them can be normalised as soon as the disk works again. */
export const isDiskProblem = ({ problem }: NormalizeResult): boolean =>
  problem !== undefined && DISK_PROBLEMS.includes(problem)

const DISK_PROBLEMS: FileProblem[] = ['DISK_FULL', 'NOT_WRITABLE', 'NO_ANSWER', 'PROJECT_GONE']

/** Takes in what became of some entries. It may be told of one twice. */
export function applyNormalizeResults(
  pools: MediaPools,
  entries: NeededEntry[],
  results: NormalizeResult[],
): MediaPools {
  const neededSecsById = new Map(entries.map(({ item, neededSecs }) => [item.id, neededSecs]))
  const resultsById = new Map(results.map((result) => [result.task_id, result]))
  const hasDiskProblem = results.some(isDiskProblem)
  return changeItems(pools, (item) => {
    const result = resultsById.get(item.id)
    const neededSecs = neededSecsById.get(item.id)
    if (!result || neededSecs === undefined) return item
    const { success, output_path: path, error, problem, duration_secs } = result
    // On a full disk FFmpeg sometimes only says that it could not begin.
    if (isDiskProblem(result) || (hasDiskProblem && !success && !problem)) {
      const { normalizeError: _, ...kept } = item
      return { ...kept, normalizeStatus: 'pending' }
    }
    if (!success) {
      const normalizeError = problem ?? (error || NORMALIZE_FAILED_TEXT)
      return { ...item, normalizeStatus: 'error', normalizeError }
    }
    if (item.normalizeStatus === 'done') return item
    const copied: PoolItem = {
      ...item,
      duration: trueDuration(item, neededSecs, duration_secs),
      normalizeStatus: 'done',
      normalizedPath: path,
      ...(neededSecs < Infinity && { normalizedSecs: neededSecs }),
    }
    return { ...copied, previewUrl: previewUrl(playedFile(copied).path) }
  })
}

/**
 * Another file may have taken the place of the one that was measured, or it ends earlier than it says;
 * else its length stays. A copy of only the beginning tells when even that isn't there.
 */
function trueDuration({ duration }: PoolItem, neededSecs: number, found: number | null) {
  const isOther =
    found !== null &&
    found < neededSecs - LENGTH_TOLERANCE_SECONDS &&
    Math.abs(found - (duration ?? 0)) > LENGTH_TOLERANCE_SECONDS
  return isOther ? found : duration
}

/** The items that a run has left unfinished wait for the next one. */
export const releaseItems = (pools: MediaPools): MediaPools =>
  changeItems(pools, (item) =>
    item.normalizeStatus === 'normalizing' ? { ...item, normalizeStatus: 'pending' } : item,
  )

/** Forgets the normalised copies. */
export const resetNormalizedItems = (pools: MediaPools): MediaPools =>
  changeItems(pools, (item) => (item.normalizeStatus === 'done' ? withoutCopy(item) : item))

/** How many items can't be used, and won't be by themselves. */
export const countFaulty = (pools: MediaPools): number =>
  entriesOf(pools).filter(
    ({ item }) => item.normalizeStatus === 'error' && item.normalizeError !== 'COPYING',
  ).length

// What videos are made of

const selectUsable = (pools: MediaPools, pathOf: (entry: PoolQueueEntry) => string): ClipSet =>
  mapPools((key) =>
    pools[key].flatMap((item): ClipItem[] => {
      const { isSelected, normalizeStatus, duration } = item
      if (!isSelected || duration === undefined || normalizeStatus === 'error') return []
      const { id, originalPath, firstPath, fileName } = item
      const normalizedPath = pathOf({ key, item })
      return [{ id, originalPath, firstPath, fileName, duration, normalizedPath }]
    }),
  )

/** The clips of each pool that can be counted on, normalised or not. */
export const selectEstimatable = (pools: MediaPools): ClipSet =>
  selectUsable(pools, ({ item }) => item.normalizedPath ?? item.originalPath)

/** The same for a plan, which names the copies that will be made of the clips it chooses. */
export const selectPlannable = (pools: MediaPools, projectDir: string): ClipSet =>
  selectUsable(pools, (entry) => copyPath(projectDir, entry))

/** The items of a plan; null when one was removed since, can't be used or has another length. */
export function plannedItems(pools: MediaPools, clips: ClipItem[]): PoolQueueEntry[] | null {
  const lengths = new Map(clips.map(({ id, duration }) => [id, duration]))
  const items = entriesOf(pools).filter(
    ({ item: { id, duration, normalizeStatus } }) =>
      lengths.has(id) && lengths.get(id) === duration && normalizeStatus !== 'error',
  )
  return items.length === clips.length ? items : null
}

/**
 * Adds how much of each item the planned videos play. Rows with the same file get the most that one of
 * them needs, since the host encodes a clip once for all that ask for the same of it.
 */
export function withNeededSecs(
  entries: PoolQueueEntry[],
  projectDir: string,
  playedSecs: ComboResult['played_secs'],
): NeededEntry[] {
  const most = new Map<string, number>()
  for (const entry of entries) {
    const { originalPath } = entry.item
    const secs = playedSecs[copyPath(projectDir, entry)] ?? Infinity // also for a voice-over
    most.set(originalPath, Math.max(secs, most.get(originalPath) ?? 0))
  }
  return entries.map((entry) => ({
    ...entry,
    neededSecs: most.get(entry.item.originalPath) ?? Infinity,
  }))
}

/** Whether an item has a copy, and that lasts as long as needed. */
export const isNormalized = ({ item, neededSecs }: NeededEntry): boolean =>
  item.normalizeStatus === 'done' && (item.normalizedSecs ?? Infinity) >= neededSecs

/** How many clips of a plan are normalised. */
export function countNormalized(pools: MediaPools, clips: ClipItem[]): number {
  const ids = new Set(clips.map(({ id }) => id))
  return entriesOf(pools).filter(({ item }) => item.normalizeStatus === 'done' && ids.has(item.id))
    .length
}

/** Whether an item is being normalised. */
export const isUnderWay = (pools: MediaPools, id: string): boolean =>
  entriesOf(pools).some(({ item }) => item.id === id && item.normalizeStatus === 'normalizing')

/** Every video needs a clip for each of its sections. */
export const hasEnoughFiles = ({ vOpen, vBody, vEnd }: ClipSet | MediaPools): boolean =>
  vOpen.length > 0 && vBody.length > 0 && vEnd.length > 0

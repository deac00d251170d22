import { clamp } from '../arithmetic'
import type { CropRect } from '../media'
import type { PartEdits, SceneCut, SplitEdits, SplitOverride } from '../scenes'
import type { CropPreset } from './crop'

/** How a whole video, or one part of it, is to look and sound. */
export interface LookEdits {
  /** In fractions of the source's frame as it is shown, before `rotate`. */
  crop: CropRect | null
  cropPreset: CropPreset
  /** In degrees clockwise, after the crop; the mirroring comes last. */
  rotate: PartEdits['rotate']
  flipH: boolean
  flipV: boolean
  /** In pixels; null keeps the size. */
  height: number | null
  volume: number
  speed: number
  loop: number
}

/** What the part around `mark`, in seconds, has of its own. */
export interface SegmentOverride {
  mark: number
  patch: Partial<LookEdits>
}

export interface SceneEdits extends LookEdits {
  /** In seconds; null for the start of the video, as `trimEnd` for its end. */
  trimStart: number | null
  trimEnd: number | null
  /** Seconds; a part that contains one of them is left out. */
  dropped: number[]
  overrides: SegmentOverride[]
}

export const DEFAULT_SCENE_EDITS: SceneEdits = {
  trimStart: null,
  trimEnd: null,
  dropped: [],
  crop: null,
  cropPreset: 'original',
  rotate: 0,
  flipH: false,
  flipV: false,
  height: null,
  volume: 1,
  speed: 1,
  loop: 1,
  overrides: [],
}

/** A part of a video, in seconds of the source. */
export interface SceneSegment {
  start: number
  end: number
  dropped: boolean
}

type Span = Pick<SceneSegment, 'start' | 'end'>

/** A video as far as its parts depend on it. */
export interface CutVideo {
  cuts: Pick<SceneCut, 'pts_time'>[] | null
  edits: SceneEdits
  /** Absent until it is known. */
  durationSecs?: number
}

export const EDIT_TOOL_IDS = [
  'trim',
  'volume',
  'crop',
  'rotate',
  'flip',
  'resolution',
  'speed',
  'loop',
] as const
export type EditToolId = (typeof EDIT_TOOL_IDS)[number]

/** What a tool changes. Trimming has fields and cuts of its own, which no part can override. */
export const TOOL_FIELDS: Record<EditToolId, readonly (keyof LookEdits)[]> = {
  trim: [],
  volume: ['volume'],
  crop: ['crop', 'cropPreset'],
  rotate: ['rotate'],
  flip: ['flipH', 'flipV'],
  resolution: ['height'],
  speed: ['speed'],
  loop: ['loop'],
}

export const RESOLUTION_HEIGHTS = [2160, 1440, 1080, 720, 480, 360, 240]
export const VOLUME_RANGE = { min: 0, max: 2, step: 0.05 }
export const SPEED_RANGE = { min: 0.25, max: 4, step: 0.25 }
export const LOOP_PRESETS = [1, 2, 3, 4, 5]
/** In seconds; the editors keep all cuts and ends this far apart. */
export const MIN_PART_GAP = 0.3

export const EXPORT_FORMATS = ['mp4', 'mkv', 'mov', 'auto'] as const
export interface SceneSettings {
  /** `auto` keeps that of the source where it can be written. */
  format: (typeof EXPORT_FORMATS)[number]
}
export const DEFAULT_SCENE_SETTINGS: SceneSettings = { format: 'mp4' }

/** Cuts that are closer together than this, in seconds, would leave no picture between them. */
export const SHORTEST_PART = 0.05

/** Ascending; of cuts that are too close together the first counts. */
export function cutTimes(cuts: CutVideo['cuts'], duration: number): number[] {
  const kept: number[] = []
  for (const time of (cuts ?? []).map(({ pts_time }) => pts_time).sort((a, b) => a - b)) {
    const isInside = 0 < time && time < duration
    if (isInside && time - (kept.at(-1) ?? 0) >= SHORTEST_PART) kept.push(time)
  }
  return kept
}

/** Where the parts between `start` and `end` begin and end. */
const partBounds = (cuts: number[], start: number, end: number): number[] => [
  start,
  ...cuts.filter((time) => time - start >= SHORTEST_PART && end - time >= SHORTEST_PART),
  end,
]

/** Whether a mark belongs to this part. */
export const contains = ({ start, end }: Span, mark: number) => start <= mark && mark < end

/** A time that stays in the part while its ends move a little. */
export const middle = ({ start, end }: Span) => (start + end) / 2

export function buildSceneSegments(
  cuts: number[],
  start: number,
  end: number,
  dropped: number[],
): SceneSegment[] {
  const bounds = partBounds(cuts, start, end)
  return bounds.slice(1).map((end, index) => {
    const part = { start: bounds[index] ?? start, end }
    return { ...part, dropped: dropped.some((mark) => contains(part, mark)) }
  })
}

/** A video as far as it tells where its parts begin and which are dropped. */
interface PartedVideo {
  cuts: CutVideo['cuts']
  edits: Pick<SceneEdits, 'trimStart' | 'trimEnd' | 'dropped'>
}

export function sceneVideoSegments({ cuts, edits }: PartedVideo, duration: number): SceneSegment[] {
  const start = clamp(edits.trimStart ?? 0, 0, duration)
  const end = clamp(edits.trimEnd ?? duration, start, duration)
  return buildSceneSegments(cutTimes(cuts, duration), start, end, edits.dropped)
}

/** The parts that become clips. */
export const keptParts = (video: PartedVideo, duration: number): SceneSegment[] =>
  sceneVideoSegments(video, duration).filter(
    ({ start, end, dropped }) => !dropped && end - start >= SHORTEST_PART,
  )

/** What is kept, each piece whole, whether or not it is cut. */
export function keptSpans(video: CutVideo): Span[] {
  const spans: Span[] = []
  for (const part of sceneVideoSegments(video, video.durationSecs ?? Number.POSITIVE_INFINITY)) {
    const last = spans.at(-1)
    if (part.dropped) continue
    if (last?.end === part.start) last.end = part.end
    else spans.push({ start: part.start, end: part.end })
  }
  return spans
}

/**
 * The found cuts that leave room for a part on either side, as those of the user do, in what is kept of the
 * video. Of several that are too close to each other, the likeliest counts.
 */
export function cutsWithRoom(found: SceneCut[], video: CutVideo): SceneCut[] {
  const spans = keptSpans(video)
  const kept: SceneCut[] = []
  for (const cut of found.toSorted((a, b) => b.score - a.score)) {
    const time = cut.pts_time
    const isInside = spans.some(
      ({ start, end }) => time - start >= MIN_PART_GAP && end - time >= MIN_PART_GAP,
    )
    const isFree = kept.every(({ pts_time }) => Math.abs(pts_time - time) >= MIN_PART_GAP)
    if (isInside && isFree) kept.push(cut)
  }
  return kept
}

/** Whether anything of the video is left to save. */
export const hasKeptPart = (video: CutVideo): boolean =>
  !video.durationSecs || keptParts(video, video.durationSecs).length > 0

export const toggleDroppedMark = (dropped: number[], part: SceneSegment): number[] =>
  part.dropped ? dropped.filter((mark) => !contains(part, mark)) : [...dropped, middle(part)]

/** The tools that change the whole video. */
export const baseEditedTools = (edits: SceneEdits, cutCount: number): EditToolId[] =>
  EDIT_TOOL_IDS.filter((tool) =>
    tool === 'trim'
      ? cutCount > 0 ||
        edits.trimStart !== null ||
        edits.trimEnd !== null ||
        edits.dropped.length > 0
      : TOOL_FIELDS[tool].some(
          // A preset without a crop is what the video has anyway.
          (field) => field !== 'cropPreset' && edits[field] !== DEFAULT_SCENE_EDITS[field],
        ),
  )

/** The tools that change the video or some part of it. */
export function editedTools(edits: SceneEdits, cutCount: number): EditToolId[] {
  const looks = [edits, ...edits.overrides.map(({ patch }) => ({ ...edits, ...patch }))]
  const edited = new Set(looks.flatMap((look) => baseEditedTools(look, cutCount)))
  return EDIT_TOOL_IDS.filter((tool) => edited.has(tool))
}

export const videoEditedTools = ({ cuts, edits }: CutVideo): EditToolId[] =>
  editedTools(edits, cuts?.length ?? 0)

/** What the part has of its own; of several overrides inside it the first counts. */
const partPatch = ({ overrides }: SceneEdits, part: Span): Partial<LookEdits> =>
  overrides.find(({ mark }) => contains(part, mark))?.patch ?? {}

export const effectivePartEdits = (edits: SceneEdits, part: Span | null): SceneEdits =>
  part ? { ...edits, ...partPatch(edits, part) } : edits

/** How long the clip of a part is, as fast and as often as it plays. */
export function clipSecs(edits: SceneEdits, part: Span): number {
  const { speed, loop } = effectivePartEdits(edits, part)
  return ((part.end - part.start) / speed) * loop
}

export const partOverrideTools = (edits: SceneEdits, part: Span): EditToolId[] => {
  const patch = partPatch(edits, part)
  return EDIT_TOOL_IDS.filter((tool) => TOOL_FIELDS[tool].some((field) => field in patch))
}

const overrideAt = (part: Span, patch: Partial<LookEdits>): SegmentOverride[] =>
  Object.keys(patch).length === 0 ? [] : [{ mark: middle(part), patch }]

const replaceOverride = ({ overrides }: SceneEdits, part: Span, patch: Partial<LookEdits>) => [
  ...overrides.filter(({ mark }) => !contains(part, mark)),
  ...overrideAt(part, patch),
]

const without = (patch: Partial<LookEdits>, fields: readonly string[]): Partial<LookEdits> =>
  Object.fromEntries(Object.entries(patch).filter(([field]) => !fields.includes(field)))

export const setPartOverride = (edits: SceneEdits, part: Span, patch: Partial<LookEdits>) =>
  replaceOverride(edits, part, { ...partPatch(edits, part), ...patch })

export const clearOverrideTool = (edits: SceneEdits, part: Span, tool: EditToolId) =>
  replaceOverride(edits, part, without(partPatch(edits, part), TOOL_FIELDS[tool]))

/** Gives the whole video what the part has of its own. */
export function promoteOverride(edits: SceneEdits, part: Span): Partial<SceneEdits> {
  const own = partPatch(edits, part)
  const overrides = edits.overrides
    .map(({ mark, patch }) => ({ mark, patch: without(patch, Object.keys(own)) }))
    .filter(({ patch }) => Object.keys(patch).length > 0)
  return { ...own, overrides }
}

const LOOK_FIELDS = Object.values(TOOL_FIELDS).flat()

const pickFields = (edits: Partial<LookEdits>, fields: readonly (keyof LookEdits)[]) =>
  Object.fromEntries(
    fields.filter((field) => edits[field] !== undefined).map((field) => [field, edits[field]]),
  ) as Partial<LookEdits>

export const toolResetPatch = (tool: EditToolId): Partial<LookEdits> =>
  pickFields(DEFAULT_SCENE_EDITS, TOOL_FIELDS[tool])

export const pickOverrideFields = (patch: Partial<SceneEdits>): Partial<LookEdits> =>
  pickFields(patch, LOOK_FIELDS)

/** Marks are times, so they are set anew when parts change: each part keeps what it had. */
export function remapPartsAfterCutChange(
  before: CutVideo,
  after: CutVideo,
  duration: number,
): Pick<SceneEdits, 'dropped' | 'overrides'> {
  const { dropped, overrides } = after.edits
  if (!(duration > 0)) return { dropped, overrides }
  const oldParts = sceneVideoSegments(before, duration)
  const newParts = sceneVideoSegments(after, duration)
  const isSameCount = oldParts.length === newParts.length
  const overlap = (a: Span, b: Span) => Math.min(a.end, b.end) - Math.max(a.start, b.start)

  const isDropped = (part: Span, index: number) => {
    if (isSameCount) return oldParts[index]?.dropped
    const gone = oldParts
      .filter((old) => old.dropped)
      .reduce((secs, old) => secs + Math.max(0, overlap(old, part)), 0)
    return gone * 2 > part.end - part.start
  }
  const overrideOf = (part: Span, index: number) => {
    const old = isSameCount ? oldParts[index] : oldParts.find((old) => overlap(old, part) > 0)
    return old ? overrideAt(part, partPatch(before.edits, old)) : []
  }
  return {
    dropped: before.edits.dropped.length > 0 ? newParts.filter(isDropped).map(middle) : dropped,
    overrides: before.edits.overrides.length > 0 ? newParts.flatMap(overrideOf) : overrides,
  }
}

const toPartEdits = ({ cropPreset, flipH, flipV, ...same }: Partial<LookEdits>) => ({
  ...same,
  ...('crop' in same && { crop: same.crop ?? null }),
  ...(flipH !== undefined && { flip_h: flipH }),
  ...(flipV !== undefined && { flip_v: flipV }),
})

/** What the host is told of a video's edits. */
export const toSplitEdits = ({
  trimStart,
  trimEnd,
  dropped,
  overrides,
  ...look
}: SceneEdits): SplitEdits => ({
  trim_start: trimStart,
  trim_end: trimEnd,
  dropped,
  crop: look.crop,
  rotate: look.rotate,
  flip_h: look.flipH,
  flip_v: look.flipV,
  height: look.height,
  volume: look.volume,
  speed: look.speed,
  loop: look.loop,
  overrides: overrides.map(({ mark, patch }): SplitOverride => ({ mark, ...toPartEdits(patch) })),
})

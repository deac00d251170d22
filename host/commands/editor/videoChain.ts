import type { ExportClip, ExportVisual } from '../../../common/editor'
import { COMMON_MARKS } from '../../lib/media/colours'
import { clamp01, rounded } from '../../lib/media/filters'
import {
  enterOf,
  exitOf,
  offsets,
  resizeFilter,
  scaleAnimExpr,
  shakeRoom,
  zoomFilters,
} from './animations'
import { CANVAS_COLOURS, cropFilter, grainFilter, lookFilters } from './looks'

export interface Canvas {
  width: number
  height: number
  fps: number
}

/** Where the pictures of a clip come from. */
export interface Pictures {
  /** FFmpeg's arguments to read them from a second of the clip on. */
  input: (second: number) => string[]
  /** The number of the track; null for the only one. */
  track: number | null
  /** FFmpeg's name for how the colours are stored. */
  matrix: string
  speed: number
  /** One picture stands for the whole clip. */
  isStill: boolean
}

export interface Layer {
  clip: ExportClip & { visual: ExportVisual }
  pictures: Pictures
}

/** Adds an input and answers its number. */
export type AddInput = (args: string[]) => number

/**
 * Frames are counted: with rounded seconds, one would sometimes be missing between two clips. The
 * last picture stays until the clip ends, since the sound of many files is longer.
 */
export const readFrames = ({ speed }: Pictures, fps: number, frames: number) => [
  ...(speed === 1 ? [] : [`setpts=PTS/${rounded(speed, 6)}`]),
  // The input begins before the clip; the last picture from there is the first that is shown.
  `fps=${fps},tpad=stop=-1:stop_mode=clone,fps=${fps}:start_time=0`,
  `trim=end_frame=${frames}`,
]

/** Even, as most formats need it. */
const drawnSize = (size: number, room = 1) => Math.max(2, 2 * Math.round((size * room) / 2))

/** Brings the part that is shown to its size and to the colours of the canvas. */
export function sizeFilters({ clip, pictures }: Layer) {
  const { crop, draw_w, draw_h } = clip.visual
  const room = shakeRoom(clip)
  const size = `${drawnSize(draw_w, room)}:${drawnSize(draw_h, room)}`
  return [
    ...(crop ? [cropFilter(crop)] : []),
    `scale=${size}:in_color_matrix=${pictures.matrix}:${CANVAS_COLOURS}`,
  ]
}

const TRANSPARENT = 'format=yuva420p'

/** A background fades to black instead, which looks the same and takes less time. */
function fadeFilters(clip: Layer['clip'], isBackground: boolean) {
  const { start_sec, duration_sec, fade_in_sec, fade_out_sec } = clip
  const enter = enterOf(clip)
  const exit = exitOf(clip)
  const fadeIn = Math.max(fade_in_sec, enter?.kind === 'fade' ? enter.length : 0)
  const fadeOut = Math.max(fade_out_sec, exit?.kind === 'fade' ? exit.length : 0)
  const fade = (type: 'in' | 'out', from: number, length: number) => {
    const time = `st=${rounded(from, 6)}:d=${rounded(length, 6)}`
    return length > 0 ? [`fade=${type}:${time}:alpha=${isBackground ? 0 : 1}`] : []
  }
  return [
    ...fade('in', start_sec, fadeIn),
    ...fade('out', start_sec + duration_sec - fadeOut, fadeOut),
  ]
}

/** Some frames of the video: the first, and the one after the last. */
export interface Frames {
  first: number
  end: number
}

/** A clip, and when it is seen. */
export interface Placed extends Layer, Frames {
  /** The seconds of the clip before that. */
  skipped: number
}

/** The clips that are seen at all, from the lowest to the highest. */
export const placeLayers = (layers: Layer[], fps: number): Placed[] =>
  layers
    .map((layer) => {
      const { start_sec, duration_sec } = layer.clip
      const frameAt = (second: number) => Math.round(second * fps)
      const end = frameAt(start_sec + duration_sec)
      return { ...layer, first: frameAt(start_sec), end, skipped: 0 }
    })
    .filter(({ first, end }) => first < end)
    .sort((a, b) => a.clip.visual.z_order - b.clip.visual.z_order)

const meets = (one: Frames, other: Frames) => one.first < other.end && other.first < one.end

function layerFilters(placed: Placed, name: string, fps: number, isBackground: boolean) {
  const { clip, pictures, first, end } = placed
  const { visual } = clip
  const angle = rounded((visual.rotation_deg * Math.PI) / 180)
  const scale = scaleAnimExpr(clip)
  return [
    ...readFrames(pictures, fps, pictures.isStill ? 1 : end - first),
    ...sizeFilters(placed),
    ...lookFilters(visual, name),
    ...(pictures.isStill && isBackground ? ['premultiply=inplace=1'] : []), // onto the black canvas
    ...(pictures.isStill ? ['loop=-1:1', `trim=end_frame=${end - first}`] : []),
    `settb=1/${fps},setpts=N+${first}`, // from here on, `t` is the time on the timeline
    ...zoomFilters(clip, drawnSize(visual.draw_w), drawnSize(visual.draw_h)),
    ...grainFilter(visual),
    ...(angle === '0'
      ? []
      : [TRANSPARENT, `rotate=${angle}:rotw(${angle}):roth(${angle}):black@0`]),
    ...(visual.opacity >= 1
      ? []
      : [TRANSPARENT, `lutyuv=a=val*${rounded(clamp01(visual.opacity))}`]),
    ...fadeFilters(clip, isBackground),
    ...(scale ? [resizeFilter(`max(iw*${scale},2)`, `max(ih*${scale},2)`)] : []),
  ].join()
}

/** Films that are read side by side: of each, FFmpeg keeps up to 300 MB until it ends. */
const FILMS_AT_ONCE = 6

/** Cuts a video into parts that can be made one after the other. */
export function partsOf(layers: Placed[], end: number): Frames[] {
  const films = layers.filter(({ pictures }) => !pictures.isStill)
  const parts: Frames[] = []
  let first = 0
  for (const { first: start } of films.toSorted((a, b) => a.first - b.first)) {
    const open = films.filter((film) => film.first <= start && film.end > first)
    if (open.length <= FILMS_AT_ONCE || start === first) continue
    parts.push({ first, end: start })
    first = start
  }
  return [...parts, { first, end }]
}

/** Lays the clips over each other on a black canvas, for some frames of the video. */
export function buildVideoChain(
  layers: Placed[],
  canvas: Canvas,
  frames: Frames,
  addInput: AddInput,
) {
  const { width, height, fps } = canvas
  const placed = layers
    .filter((layer) => meets(layer, frames))
    .map((layer) => within(layer, frames, fps))
  const isBackground = (clip: Placed, index: number) =>
    coversCanvas(clip, canvas) && !placed.slice(0, index).some((lower) => meets(lower, clip))
  const background = placed.filter(isBackground)

  const filters: string[] = []
  const read = ({ pictures, skipped }: Placed) =>
    `[${addInput(pictures.input(skipped))}:${pictures.track ?? 'v'}]`

  /** One after the other, with black between them: to lay them on the canvas takes much longer. */
  const parts: string[] = []
  const addPart = (filter: string) => {
    const part = `[bg${parts.length}]`
    filters.push(`${filter},setsar=1,format=yuv420p${part}`)
    parts.push(part)
  }
  const addBlack = (length: number) => {
    if (length > 0) addPart(`color=black:${width}x${height}:${fps},trim=end_frame=${length}`)
  }
  let filled = frames.first
  for (const clip of background.toSorted((a, b) => a.first - b.first)) {
    addBlack(clip.first - filled)
    const seen = cutToCanvas(clip, canvas)
    const { draw_w, draw_h, center_x, center_y } = seen.clip.visual
    const corner = `${rounded(draw_w / 2 - center_x)}:${rounded(draw_h / 2 - center_y)}`
    const chain = layerFilters(seen, `bg${parts.length}`, fps, true)
    addPart(`${read(clip)}${chain},crop=${width}:${height}:${corner}:exact=1`)
    filled = clip.end
  }
  addBlack(frames.end - filled)
  const joined = parts.length > 1 ? `concat=n=${parts.length}` : 'null'
  filters.push(`${parts.join('')}${joined},settb=1/${fps},setpts=N+${frames.first}[base]`)

  let below = 'base'
  for (const [index, clip] of placed.entries()) {
    if (background.includes(clip)) continue
    const { center_x, center_y } = clip.clip.visual
    const { x, y } = offsets(clip.clip, canvas)
    const left = ['-w/2', rounded(center_x), ...x].join('+')
    const top = ['-h/2', rounded(center_y), ...y].join('+')
    filters.push(
      `${read(clip)}${layerFilters(clip, `ov${index}`, fps, false)}[ov${index}]`,
      `[${below}][ov${index}]overlay='${left}':'${top}':eof_action=pass[vc${index}]`,
    )
    below = `vc${index}`
  }
  filters.push(`[${below}]${COMMON_MARKS},setpts=PTS-STARTPTS[video]`)
  return { filters, outLabel: 'video' }
}

/** What is seen of a clip within some frames. */
function within(placed: Placed, frames: Frames, fps: number): Placed {
  const first = Math.max(placed.first, frames.first)
  const skipped = (first - placed.first) / fps
  return { ...placed, first, end: Math.min(placed.end, frames.end), skipped }
}

/** Whether a clip leaves nothing else to see on the canvas. */
function coversCanvas({ clip }: Layer, canvas: Canvas) {
  const { rotation_deg, opacity, chroma, fx, ...visual } = clip.visual
  const { x, y } = offsets(clip, canvas)
  const isInPlace = x.length + y.length === 0 && scaleAnimExpr(clip) === null && rotation_deg === 0
  return (
    isInPlace &&
    opacity >= 1 &&
    !chroma &&
    fx?.kind !== 'vignette' && // its edges would move
    seenWidth(visual.center_x, canvas.width) <= visual.draw_w + 1 &&
    seenWidth(visual.center_y, canvas.height) <= visual.draw_h + 1
  )
}

/** The width, or height, of what can be seen of a clip, and as much on the other side of its middle. */
const seenWidth = (center: number, size: number) => 2 * Math.max(center, size - center)

/** Leaves out what lies outside the canvas, so that it need not be enlarged; the middle stays. */
function cutToCanvas(placed: Placed, { width, height }: Canvas): Placed {
  const { visual } = placed.clip
  const { draw_w, draw_h, crop = { x: 0, y: 0, width: 1, height: 1 } } = visual
  const seen_w = Math.min(draw_w, seenWidth(visual.center_x, width))
  const seen_h = Math.min(draw_h, seenWidth(visual.center_y, height))
  const seen = {
    x: crop.x + (crop.width * (1 - seen_w / draw_w)) / 2,
    y: crop.y + (crop.height * (1 - seen_h / draw_h)) / 2,
    width: (crop.width * seen_w) / draw_w,
    height: (crop.height * seen_h) / draw_h,
  }
  const clip = { ...placed.clip, visual: { ...visual, draw_w: seen_w, draw_h: seen_h, crop: seen } }
  return { ...placed, clip }
}

import type { ExportClip, ExportVisual } from '../../../common/editor'
import { COMMON_MARKS } from '../../lib/media/colours'
import { clamp01, rounded } from '../../lib/media/filters'
import { enterOf, exitOf, offsets, scaleAnimExpr, shakeRoom, zoomFilters } from './animations'
import { CANVAS_COLOURS, cropFilter, grainFilter, lookFilters } from './looks'

export interface Canvas {
  width: number
  height: number
  fps: number
}

/** Where the pictures of a clip come from. */
export interface Pictures {
  /** FFmpeg's arguments for the input. */
  input: string[]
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

function fadeFilters(clip: Layer['clip']) {
  const { start_sec, duration_sec, fade_in_sec, fade_out_sec } = clip
  const enter = enterOf(clip)
  const exit = exitOf(clip)
  const fadeIn = Math.max(fade_in_sec, enter?.kind === 'fade' ? enter.length : 0)
  const fadeOut = Math.max(fade_out_sec, exit?.kind === 'fade' ? exit.length : 0)
  const fade = (type: 'in' | 'out', from: number, length: number) =>
    length > 0 ? [`fade=${type}:st=${rounded(from, 6)}:d=${rounded(length, 6)}:alpha=1`] : []
  return [
    ...fade('in', start_sec, fadeIn),
    ...fade('out', start_sec + duration_sec - fadeOut, fadeOut),
  ]
}

function layerFilters(layer: Layer, name: string, { fps }: Canvas, first: number, frames: number) {
  const { clip, pictures } = layer
  const { visual } = clip
  const { draw_w, draw_h, rotation_deg } = visual
  const angle = rounded((rotation_deg * Math.PI) / 180)
  const opacity = clamp01(visual.opacity)
  const scale = scaleAnimExpr(clip)
  return [
    ...readFrames(pictures, fps, pictures.isStill ? 1 : frames),
    ...sizeFilters(layer),
    ...lookFilters(visual, name),
    ...(pictures.isStill ? ['loop=-1:1', `trim=end_frame=${frames}`] : []),
    `settb=1/${fps},setpts=N+${first}`, // from here on, `t` is the time on the timeline
    ...zoomFilters(clip, drawnSize(draw_w), drawnSize(draw_h)),
    ...grainFilter(visual),
    ...(angle === '0'
      ? []
      : [TRANSPARENT, `rotate=${angle}:rotw(${angle}):roth(${angle}):black@0`]),
    ...(opacity === 1 ? [] : [TRANSPARENT, `lutyuv=a=val*${rounded(opacity)}`]),
    ...fadeFilters(clip),
    ...(scale ? [`scale='max(iw*${scale},2)':'max(ih*${scale},2)':eval=frame`] : []),
  ]
}

/** Lays all clips over each other on a black canvas. */
export function buildVideoChain(
  layers: Layer[],
  canvas: Canvas,
  frames: number,
  addInput: AddInput,
) {
  const { width, height, fps } = canvas
  const filters = [`color=black:${width}x${height}:${fps},trim=end_frame=${frames}[base]`]
  let below = 'base'
  const sorted = layers.toSorted((a, b) => a.clip.visual.z_order - b.clip.visual.z_order)
  for (const [index, layer] of sorted.entries()) {
    const { start_sec, duration_sec, visual } = layer.clip
    const first = Math.round(start_sec * fps)
    const shown = Math.round((start_sec + duration_sec) * fps) - first
    if (shown <= 0) continue
    const track = layer.pictures.track ?? 'v'
    const picture = `ov${index}`
    const input = `${addInput(layer.pictures.input)}:${track}`
    const chain = layerFilters(layer, picture, canvas, first, shown).join()
    const { x, y } = offsets(layer.clip, canvas)
    const left = ['-w/2', rounded(visual.center_x), ...x].join('+')
    const top = ['-h/2', rounded(visual.center_y), ...y].join('+')
    filters.push(
      `[${input}]${chain}[${picture}]`,
      `[${below}][${picture}]overlay='${left}':'${top}':eof_action=pass[vc${index}]`,
    )
    below = `vc${index}`
  }
  filters.push(`[${below}]${COMMON_MARKS}[video]`)
  return { filters, outLabel: 'video' }
}

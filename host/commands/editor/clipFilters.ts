import { clamp01 } from '../../../common/arithmetic'
import type { ExportVisual } from '../../../common/editor'
import { fadesOf } from '../../../common/editor/animations'
import { isFullCrop, withinPicture } from '../../../common/editor/crop'
import type { CropRect } from '../../../common/media'
import { TONE_MAP } from '../../lib/media/colours'
import { mixSeen, rounded, secondsArg } from '../../lib/media/filters'
import { editorClip, movementOf, resizeFilter, shakeRoom, zoomFilters } from './animations'
import type { Canvas, Layer, Pictures, Placed } from './layers'
import {
  CANVAS_COLOURS,
  CANVAS_COLOURS_OF_RGB,
  CANVAS_FORMAT,
  lookFilters,
  paintFilters,
} from './looks'

/*
 * What is done to the pictures of one clip, before they are laid on the canvas.
 */

/** In seconds: what begins in the middle of a frame would else go to either side, as it is rounded. */
const TO_ONE_SIDE = 1e-5

/**
 * Reads exactly so many frames from a second of the clip on. The last picture stays until the clip ends,
 * since the sound of many files is longer.
 */
export const timingFilters = (
  { speed, ahead = () => 0 }: Pictures,
  second: number,
  fps: number,
  frameCount: number,
) => [
  'scale=iw:ih', // to the size of the first picture
  // In microseconds, since the clock of some films ticks only once a picture.
  `settb=AVTB,setpts=(PTS-${secondsArg(ahead(second) + TO_ONE_SIDE)}/TB)/${rounded(speed, 6)}`,
  // The input begins before the clip; the last picture from there is the first that is shown.
  `fps=${fps},tpad=stop=-1:stop_mode=clone,fps=${fps}:start_time=0`,
  `trim=end_frame=${frameCount}`,
]

/** How large a clip is drawn; even, as most formats need it. */
function drawnSize({ draw_w, draw_h }: ExportVisual, room = 1) {
  const [width = 0, height = 0] = [draw_w, draw_h].map((size) =>
    Math.max(2, 2 * Math.round((size * room) / 2)),
  )
  return { width, height }
}

function cropFilter(crop: CropRect) {
  const { width, height, x, y } = withinPicture(crop)
  const [w, h, left, top] = [width, height, x, y].map((part) => rounded(part, 6))
  return `crop=iw*${w}:ih*${h}:iw*${left}:ih*${top}:exact=1`
}

/** Brings the part that is shown to its size and to the colours of the canvas. */
export function sizeFilters({ clip, pictures }: Layer) {
  const { crop } = clip.visual
  const { matrix = 'auto', isHdr = false } = pictures.colours ?? {}
  const { width, height } = drawnSize(clip.visual, shakeRoom(clip))
  const { plainSize } = pictures
  const isAsLarge = plainSize?.width === width && plainSize.height === height
  if (isAsLarge && (!crop || isFullCrop(crop))) return []

  const scale = `scale=${width}:${height}`
  const canvasColours = pictures.colours ? CANVAS_COLOURS : CANVAS_COLOURS_OF_RGB
  const converted = `${scale}:in_color_matrix=${matrix}:${canvasColours}`
  return [
    ...(crop ? [cropFilter(crop)] : []),
    ...(isHdr
      ? [scale, TONE_MAP]
      : [pictures.mayBeClear ? mixSeen(converted) : `${converted},${CANVAS_FORMAT}`]),
  ]
}

const TRANSPARENT = 'format=yuva420p'

function turnFilters(degrees: number, mix?: typeof mixSeen) {
  const angle = rounded((degrees * Math.PI) / 180)
  if (angle === '0') return []
  const turn = `rotate=${angle}:rotw(${angle}):roth(${angle}):black@0`
  return mix ? [mix(turn)] : [TRANSPARENT, turn]
}

const opacityFilters = (opacity: number) =>
  opacity >= 1 ? [] : [TRANSPARENT, `lutyuv=a=val*${rounded(clamp01(opacity))}`]

/** A background fades to black instead, which looks the same and takes less time. */
function fadeFilters(clip: Layer['clip'], isBackground: boolean, fps: number) {
  const { start_sec, duration_sec } = clip
  const { inSec, outSec } = fadesOf(editorClip(clip))
  const fade = (type: 'in' | 'out', from: number, length: number) => {
    const time = `st=${secondsArg(from)}:d=${secondsArg(length)}`
    return length > 0 ? [`fade=${type}:${time}:alpha=${isBackground ? 0 : 1}`] : []
  }
  const fades = [
    ...fade('in', start_sec, inSec),
    ...fade('out', start_sec + duration_sec - outSec, outSec),
  ]
  // The filter rounds its times to those of the frames.
  return fades.length > 0 ? ['settb=AVTB', ...fades, `settb=1/${fps}`] : []
}

/** All filters of a clip; the name keeps its streams apart from those of others. */
export function clipFilters(placed: Placed, name: string, canvas: Canvas, isBackground: boolean) {
  const { clip, pictures, first, end, skipped } = placed
  const { visual } = clip
  const { fps } = canvas
  const size = drawnSize(visual, shakeRoom(clip))
  const { scale } = movementOf(clip, canvas)
  const zoom = zoomFilters(clip, size.width, size.height)
  const { isStill, mayBeClear } = pictures
  const isZoomed = zoom.length > 0
  // In each frame anew, this takes too long for photos, which hardly ever are transparent.
  const mix = mayBeClear && !isBackground && !(isStill && isZoomed) ? mixSeen : undefined
  const turn = turnFilters(visual.rotation_deg, mix)
  const isTurnedOnce = isStill && !isZoomed
  return [
    ...timingFilters(pictures, skipped, fps, isStill ? 1 : end - first),
    ...sizeFilters(placed),
    ...lookFilters(visual, mayBeClear, size, name),
    ...(mayBeClear && isBackground ? ['premultiply=inplace=1,format=yuv420p'] : []), // onto black
    ...(isTurnedOnce ? turn : []),
    ...(isStill ? ['loop=-1:1', `trim=end_frame=${end - first}`] : []),
    `settb=1/${fps},setpts=N+${first}`, // from here on, `t` is the time on the timeline
    ...(isZoomed && mix ? [mix(zoom.join())] : zoom),
    ...paintFilters(visual, 'frames', size, name),
    ...(isTurnedOnce ? [] : turn),
    ...opacityFilters(visual.opacity),
    ...fadeFilters(clip, isBackground, fps),
    ...(scale !== 1 ? [resizeFilter(`max(iw*${scale},2)`, `max(ih*${scale},2)`)] : []),
  ].join()
}

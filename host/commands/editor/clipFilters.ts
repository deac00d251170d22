import { clamp01 } from '../../../common/arithmetic'
import { TONE_MAP } from '../../lib/media/colours'
import { rounded, secondsArg } from '../../lib/media/filters'
import { enterOf, exitOf, resizeFilter, scaleAnimExpr, shakeRoom, zoomFilters } from './animations'
import { cropFilter, leavesAll } from './crop'
import type { Layer, Pictures, Placed } from './layers'
import { CANVAS_COLOURS, fixedEffectFilters, lookFilters } from './looks'

/*
 * What is done to the pictures of one clip, before they are laid on the canvas.
 */

/**
 * Reads exactly so many frames. The last picture stays until the clip ends, since the sound of many
 * files is longer.
 */
export const timingFilters = ({ speed }: Pictures, fps: number, frameCount: number) => [
  ...(speed === 1 ? [] : [`setpts=PTS/${rounded(speed, 6)}`]),
  // The input begins before the clip; the last picture from there is the first that is shown.
  `fps=${fps},tpad=stop=-1:stop_mode=clone,fps=${fps}:start_time=0`,
  `trim=end_frame=${frameCount}`,
]

/** Even, as most formats need it. */
const drawnSize = (size: number, room = 1) => Math.max(2, 2 * Math.round((size * room) / 2))

/** Brings the part that is shown to its size and to the colours of the canvas. */
export function sizeFilters({ clip, pictures }: Layer) {
  const { crop, draw_w, draw_h } = clip.visual
  const { matrix = 'auto', isHdr = false } = pictures.colours ?? {}
  const room = shakeRoom(clip)
  const [width, height] = [drawnSize(draw_w, room), drawnSize(draw_h, room)]
  const { plainSize } = pictures
  const isAsLarge = plainSize?.width === width && plainSize.height === height
  if (isAsLarge && (!crop || leavesAll(crop))) return []

  const scale = `scale=${width}:${height}`
  return [
    ...(crop ? [cropFilter(crop)] : []),
    ...(isHdr ? [scale, TONE_MAP] : [`${scale}:in_color_matrix=${matrix}:${CANVAS_COLOURS}`]),
  ]
}

const TRANSPARENT = 'format=yuva420p'

function turnFilters(degrees: number) {
  const angle = rounded((degrees * Math.PI) / 180)
  return angle === '0' ? [] : [TRANSPARENT, `rotate=${angle}:rotw(${angle}):roth(${angle}):black@0`]
}

const opacityFilters = (opacity: number) =>
  opacity >= 1 ? [] : [TRANSPARENT, `lutyuv=a=val*${rounded(clamp01(opacity))}`]

/** A background fades to black instead, which looks the same and takes less time. */
function fadeFilters(clip: Layer['clip'], isBackground: boolean) {
  const { start_sec, duration_sec, fade_in_sec, fade_out_sec } = clip
  const enter = enterOf(clip)
  const exit = exitOf(clip)
  const fadeIn = Math.max(fade_in_sec, enter?.kind === 'fade' ? enter.length : 0)
  const fadeOut = Math.max(fade_out_sec, exit?.kind === 'fade' ? exit.length : 0)
  const fade = (type: 'in' | 'out', from: number, length: number) => {
    const time = `st=${secondsArg(from)}:d=${secondsArg(length)}`
    return length > 0 ? [`fade=${type}:${time}:alpha=${isBackground ? 0 : 1}`] : []
  }
  return [
    ...fade('in', start_sec, fadeIn),
    ...fade('out', start_sec + duration_sec - fadeOut, fadeOut),
  ]
}

/** All filters of a clip; the name keeps its streams apart from those of others. */
export function clipFilters(placed: Placed, name: string, fps: number, isBackground: boolean) {
  const { clip, pictures, first, end } = placed
  const { visual } = clip
  const scale = scaleAnimExpr(clip)
  return [
    ...timingFilters(pictures, fps, pictures.isStill ? 1 : end - first),
    ...sizeFilters(placed),
    ...lookFilters(visual, name),
    ...(pictures.mayBeClear && isBackground ? ['premultiply=inplace=1,format=yuv420p'] : []), // onto black
    ...(pictures.isStill ? ['loop=-1:1', `trim=end_frame=${end - first}`] : []),
    `settb=1/${fps},setpts=N+${first}`, // from here on, `t` is the time on the timeline
    ...zoomFilters(clip, drawnSize(visual.draw_w), drawnSize(visual.draw_h)),
    ...fixedEffectFilters(visual, name),
    ...turnFilters(visual.rotation_deg),
    ...opacityFilters(visual.opacity),
    ...fadeFilters(clip, isBackground),
    ...(scale ? [resizeFilter(`max(iw*${scale},2)`, `max(ih*${scale},2)`)] : []),
  ].join()
}

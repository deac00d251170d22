import { FULL_CROP, middleOf } from '../../../common/editor/crop'
import type { FrameSpan } from '../../../common/editor/frames'
import { COMMON_MARKS } from '../../lib/media/colours'
import { rounded } from '../../lib/media/filters'
import { movementOf } from './animations'
import { clipFilters } from './clipFilters'
import { type Canvas, type Layer, meets, type Placed, seenWithin } from './layers'
import { paintedOver } from './looks'

/**
 * Lays the clips over each other on a black canvas, for some frames of the video. Those that fill
 * the canvas, with nothing below, follow each other as its background: to lay them on the canvas too
 * takes much longer.
 */
export function buildVideoChain(placed: Placed[], canvas: Canvas, span: FrameSpan) {
  const clips = seenWithin(placed, span, canvas.fps)
  const isBackground = (clip: Placed, index: number) =>
    coversCanvas(clip, canvas) && !clips.slice(0, index).some((lower) => meets(lower, clip))
  const background = clips.filter(isBackground)
  const others = clips.filter((clip) => !background.includes(clip))

  const inputs: string[][] = []
  const read = ({ pictures, skipped }: Placed) =>
    `[${inputs.push(pictures.input(skipped)) - 1}:${pictures.track ?? 'v'}]`
  const filters = [
    ...joinBackground(background, canvas, span, read),
    ...others.flatMap((clip, index) => layOver(clip, index, canvas, read)),
    `[canvas${others.length}]${COMMON_MARKS},setpts=PTS-STARTPTS[out]`,
  ]
  return { inputs, filters }
}

/** Adds a clip's input and answers its label. */
type Read = (clip: Placed) => string

/** Shows the clips one after the other, with black between them. */
function joinBackground(clips: Placed[], canvas: Canvas, { first, end }: FrameSpan, read: Read) {
  const { width, height, fps } = canvas
  const pieces: string[] = []
  const addBlack = (length: number) => {
    if (length > 0) pieces.push(`color=black:${width}x${height}:${fps},trim=end_frame=${length}`)
  }
  let filled = first
  for (const clip of clips.toSorted((a, b) => a.first - b.first)) {
    addBlack(clip.first - filled)
    const seen = cutToCanvas(clip, canvas)
    const { draw_w, draw_h, center_x, center_y } = seen.clip.visual
    const corner = `${rounded(draw_w / 2 - center_x)}:${rounded(draw_h / 2 - center_y)}`
    const chain = clipFilters(seen, `bg${pieces.length}`, canvas, true)
    pieces.push(`${read(clip)}${chain},crop=${width}:${height}:${corner}:exact=1`)
    filled = clip.end
  }
  addBlack(end - filled)
  const joined = pieces.length > 1 ? `concat=n=${pieces.length}` : 'null'
  const labels = pieces.map((_, index) => `[piece${index}]`)
  return [
    ...pieces.map((piece, index) => `${piece},setsar=1,format=yuv420p${labels[index]}`),
    `${labels.join('')}${joined},settb=1/${fps},setpts=N+${first}[canvas0]`,
  ]
}

/** Lays a clip on the canvas with those below it. */
function layOver(placed: Placed, index: number, canvas: Canvas, read: Read) {
  const { clip } = placed
  const { center_x, center_y } = clip.visual
  const { x, y } = movementOf(clip, canvas)
  const [left, top] = [`-w/2+${rounded(center_x)}+${x}`, `-h/2+${rounded(center_y)}+${y}`]
  const name = `clip${index}`
  return [
    `${read(placed)}${clipFilters(placed, name, canvas, false)}[${name}]`,
    `[canvas${index}][${name}]overlay='${left}':'${top}':eof_action=pass[canvas${index + 1}]`,
  ]
}

/** Whether a clip leaves nothing else to see on the canvas. */
function coversCanvas({ clip }: Layer, canvas: Canvas) {
  const { rotation_deg, opacity, chroma, ...visual } = clip.visual
  const { scale, x, y } = movementOf(clip, canvas)
  const isInPlace = scale === 1 && x === 0 && y === 0 && rotation_deg === 0
  return (
    isInPlace &&
    opacity >= 1 &&
    !chroma &&
    paintedOver(visual) !== 'picture' && // its edges would move
    seenWidth(visual.center_x, canvas.width) <= visual.draw_w + 1 &&
    seenWidth(visual.center_y, canvas.height) <= visual.draw_h + 1
  )
}

/** The width, or height, of what can be seen of a clip, and as much on the other side of its middle. */
const seenWidth = (center: number, size: number) => 2 * Math.max(center, size - center)

/** Leaves out what lies outside the canvas, so that it need not be enlarged; the middle stays. */
function cutToCanvas(placed: Placed, { width, height }: Canvas): Placed {
  const { visual } = placed.clip
  const { draw_w, draw_h } = visual
  const seen_w = Math.min(draw_w, seenWidth(visual.center_x, width))
  const seen_h = Math.min(draw_h, seenWidth(visual.center_y, height))
  const crop = middleOf(visual.crop ?? FULL_CROP, seen_w / draw_w, seen_h / draw_h)
  const clip = { ...placed.clip, visual: { ...visual, draw_w: seen_w, draw_h: seen_h, crop } }
  return { ...placed, clip }
}

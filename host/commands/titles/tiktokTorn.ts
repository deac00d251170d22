import { TEAR, tearEdge, tornLayout, tornTiming } from '../../../common/titles/tornTitle'
import { EXPRESSIONS } from '../../lib/media/expressions'
import { rounded } from '../../lib/media/filters'
import {
  type Change,
  fadeFilter,
  fadeIn,
  fadeOut,
  fadingPicture,
  framesFor,
  type TemplateEffect,
  VIDEO_COLOURS,
} from './templateEffect'

/**
 * A band with a box on it. The box is torn away from right to left, and a slogan takes its place.
 */
export const tiktokTornEffect: TemplateEffect = {
  resolveLayers: (config) => ['band', 'boxFull', 'slogan'].map((state) => ({ state, config })),
  buildFilter({ width, height, fps }, config, areaOf) {
    const { startSec, boxDurationSec, holdSec } = tornTiming(config)
    const tearSec = startSec + boxDurationSec
    const tornSec = tearSec + TEAR.secs
    const out = holdSec === null ? [] : [fadeOut(startSec + holdSec)] // else it stays to the end
    const atEnd = `eof_action=${holdSec === null ? 'repeat' : 'pass'}`
    const slogan = { type: 'in', startSec: tornSec, secs: TEAR.sloganSecs } as const

    const { bx, by, bw, bh } = resolveBoxRect(width, height)
    const tear = { startSec: tearSec, secs: TEAR.secs }
    const boxFrames = framesFor([...fadeIn(startSec), tear], fps)
    // Videos store the colours of two pixels as one, so pictures are laid at even places only.
    const [left, top] = [bx % 2, by % 2]
    const inPlace = `pad=${bw + 3}:${bh + 3}:${left}:${top}:color=black@0`
    const laid = [inPlace, VIDEO_COLOURS, ...fadeIn(startSec).map(fadeFilter)].join()
    const [bandPlace, boxPlace, sloganPlace] = [1, 2, 3].map((input) => {
      const { x, y } = areaOf(input)
      return `${x}:${y}`
    })
    const wholeFrame = `pad=${width}:${height}:${boxPlace}:color=black@0`
    return [
      `[1:v]${fadingPicture([...fadeIn(startSec), ...out], fps)}[band]`,
      `[bg][band]overlay=${bandPlace}:${atEnd}[banded]`,
      `[2:v]format=gbrap,${wholeFrame},crop=${bw + 1}:${bh + 1}:${bx}:${by},${boxFrames}[whole]`,
      `${tearFilter(bw, bh, tear, boxFrames)},${laid}[box]`,
      `[banded][box]overlay=${bx - left}:${by - top}:enable='lt(t,${rounded(tornSec)})'[boxed]`,
      `[3:v]${fadingPicture([slogan, ...out], fps)}[slogan]`,
      `[boxed][slogan]overlay=${sloganPlace}:${atEnd}:enable='gte(t,${rounded(tornSec)})'[v]`,
    ].join(';')
  },
}

/** Where the page draws the box. */
export function resolveBoxRect(width: number, height: number) {
  const { sideMargin, boxHeight, boxBottom } = tornLayout(width, height)
  const by = height - boxBottom - boxHeight
  return { bx: sideMargin, by, bw: width - 2 * sideMargin, bh: boxHeight }
}

/**
 * Takes away from `[whole]` what lies right of a wavy edge, and shows a strip of paper along it. The
 * edge is drawn once, and moves left in a window.
 */
function tearFilter(bw: number, bh: number, { startSec, secs }: Change, frames: string) {
  const edge = tearEdge(EXPRESSIONS, `Y/${bh}`)
  // The same for a whole row, and slow to compute: it is stored at the first pixel.
  const paperStart = `if(X,ld(0),st(0,${bw}*(${edge}-${TEAR.fringe})))`
  const isTorn = `255*gte(X,${paperStart})`
  const isPaper = `255*lt(X,${paperStart}+${rounded(bw * TEAR.fringe)})`

  const way = Math.ceil(bw * (1 + TEAR.slant))
  const drawn = `color=${TEAR.paper}:s=${way + bw + 1}x${bh + 1},format=gbrap,trim=end_frame=1`
  const progress = `clip((t-${rounded(startSec)})/${secs},0,1)`
  const moving = `${frames},crop=${bw + 1}:${bh + 1}:'${way}*${progress}':0`
  return [
    `${drawn},geq=r='${isTorn}':g='${isTorn}':b='${isTorn}':a='${isTorn}',${moving}[torn]`,
    `${drawn},geq=r='r(X,Y)':a='${isPaper}',${moving}[paper]`,
    `[whole][paper][torn]maskedmerge=enable='gte(t,${rounded(startSec)})'`,
  ].join(';')
}

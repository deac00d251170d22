import { coverConformVf, rounded } from '../../lib/media/filters'
import {
  type Config,
  extractStartSec,
  FPS,
  fadeFilter,
  fadeIn,
  fadeOut,
  fadingPicture,
  IN_STEP,
  numberIn,
  repeat,
  type TemplateEffect,
  VIDEO_COLOURS,
} from './templateEffect'

const LONGEST_SEC = 60
const BOX_WIPE_SEC = 0.7
const SLOGAN_FADE_SEC = 0.4

/** The edge of the tear, in widths of the box. */
const BOX_WIPE_SLANT = 0.22
const BOX_TEAR_AMP = 0.01
const BOX_TEAR_FRINGE = 0.022
/** In radians per height of the box. */
const BOX_TEAR_FREQ = 70

/** The paper that shows along the tear. */
const BOX_TEAR_RGB = { r: 250, g: 247, b: 240 }

/**
 * A band with a box on it. The box is torn away from right to left, and a slogan takes its place.
 */
export const tiktokTornEffect: TemplateEffect = {
  id: 'tiktok-torn',
  resolveLayers: () => ['band', 'boxFull', 'slogan'],
  buildFilter(width, height, config) {
    const startSec = extractStartSec(config)
    const boxSec = clampDuration(config.boxDurationSec)
    const tearSec = startSec + boxSec
    const tornSec = tearSec + BOX_WIPE_SEC
    const holdSec = readHoldSec(config, boxSec)
    const out = holdSec === null ? [] : [fadeOut(startSec + holdSec)]
    const atEnd = `eof_action=${holdSec === null ? 'repeat' : 'pass'}`
    const slogan = { type: 'in', startSec: tornSec, secs: SLOGAN_FADE_SEC } as const

    const { bx, by, bw, bh } = resolveBoxRect(width, height)
    const tear = tearFilter(bw, bh, tearSec)
    // Videos store the colours of two pixels as one, so pictures are laid at even places only.
    const [left, top] = [bx % 2, by % 2]
    const inPlace = `pad=${bw + 3}:${bh + 3}:${left}:${top}:color=black@0,${VIDEO_COLOURS}`
    const joined = ['concat=n=2:v=1:a=0', ...fadeIn(startSec).map(fadeFilter)].join()
    const staticFrames = Math.ceil(tearSec * FPS)
    return [
      `[0:v]${coverConformVf(width, height)}[bg]`,
      `[1:v]${fadingPicture([...fadeIn(startSec), ...out])}[band]`,
      `[bg][band]overlay=0:0:${atEnd}[v1]`,
      `[2:v]format=gbrap,crop=${bw + 1}:${bh + 1}:${bx}:${by},split[bxs][bxw]`,
      `[bxs]${tear},${inPlace},loop=loop=${staticFrames - 1}:size=1,${IN_STEP}[boxstatic]`,
      `[bxw]${repeat(tearSec, tornSec)},${tear},${inPlace},setpts=PTS-STARTPTS[boxwipe]`,
      `[boxstatic][boxwipe]${joined}[boxw]`,
      `[v1][boxw]overlay=${bx - left}:${by - top}:enable='lt(t,${rounded(tornSec)})'[v2]`,
      `[3:v]${fadingPicture([slogan, ...out])}[slf]`,
      `[v2][slf]overlay=0:0:${atEnd}:enable='gte(t,${rounded(tornSec)})'[v]`,
    ].join(';')
  },
}

export const clampDuration = (sec: unknown) => numberIn(sec, 0, LONGEST_SEC, 0) || 5

/** Null for a title that stays to the end. The slogan shows for a moment at least. */
function readHoldSec({ holdSec }: Config, boxSec: number) {
  const hold = numberIn(holdSec, 0, LONGEST_SEC, Number.NaN)
  return Number.isNaN(hold) ? null : Math.max(hold, boxSec + 1.5)
}

/** Where the page draws the box: across the frame but for its margins. */
export function resolveBoxRect(width: number, height: number) {
  const bx = Math.round(0.035 * width)
  const bw = width - 2 * bx
  const bh = Math.round(0.509 * bw)
  const centre = Math.round(0.4444 * width) - Math.round(bh / 2)
  return { bx, bw, bh, by: height - centre - bh }
}

/**
 * Takes away what lies right of a wavy edge, which moves left from `tearSec` on, and shows a strip of
 * paper along it.
 */
function tearFilter(bw: number, bh: number, tearSec: number) {
  const wave = (share: number, pitch: number, phase: number) =>
    `${share}*sin(Y/${bh}*${BOX_TEAR_FREQ}*${pitch}+${phase})`
  const wobble = [wave(0.55, 1, 0.7), wave(0.3, 2.13, 1.7), wave(0.15, 4.27, 4.2)].join('+')
  const progress = `clip((T-${rounded(tearSec)})/${BOX_WIPE_SEC},0,1)`
  const edge =
    `1-(1+${BOX_WIPE_SLANT})*${progress}+` +
    `${BOX_WIPE_SLANT}*(1-Y/${bh})+${BOX_TEAR_AMP}*(${wobble})`
  // The same for a whole row, and slow to compute: it is stored at the first pixel.
  const paperStart = `if(X,ld(0),st(0,${bw}*(${edge}-${BOX_TEAR_FRINGE})))`
  const paperEnd = `(ld(0)+${rounded(bw * BOX_TEAR_FRINGE)})`
  const colours = Object.entries(BOX_TEAR_RGB).map(
    ([name, paper]) => `${name}='if(lt(X,${paperStart}),${name}(X,Y),${paper})'`,
  )
  const opacity = `a='if(lt(X,${paperStart}),alpha(X,Y),255*lt(X,${paperEnd}))'`
  return `geq=${[...colours, opacity].join(':')}`
}

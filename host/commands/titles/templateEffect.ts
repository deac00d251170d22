import { clampHoldSec, clampStartSec } from '../../../common/configValues'
import { parseJsonOrNull } from '../../../common/parseJsonOrNull'
import { rounded } from '../../lib/media/filters'
import type { Area } from '../../overlay/cutOut'

/** How the pictures of a template are laid over a video. */
export interface TemplateEffect {
  /** What the page is to draw, each part as one picture. */
  resolveLayers: (config: Config) => Drawing[]
  /**
   * From the video `[bg]` and the pictures `[1:v]`, `[2:v]` and so on to `[v]`. A picture is no larger
   * than what is drawn in it; `areaOf(1)` tells where in the frame the first one lies.
   */
  buildFilter: (video: Video, config: Config, areaOf: (input: number) => Area) => string
}

/** The video that a title is laid over. */
export interface Video {
  width: number
  height: number
  /** That of the title as well, so that it moves as smoothly. */
  fps: number
}

/** A part of a template, with the settings that its look depends on. */
export interface Drawing {
  state: string
  config: Config
}

/** A template's settings as the page sent them: any may be missing, or of another kind. */
export type Config = Record<string, unknown>

/** Reads base64 of JSON. What can't be read leaves the template its defaults. */
export const decodeCfg = (text: string): Config =>
  Object(parseJsonOrNull(Buffer.from(text, 'base64').toString()))

export const encodeCfg = (config: Config) => Buffer.from(JSON.stringify(config)).toString('base64')

export const extractStartSec = ({ startSec }: Config) => clampStartSec(startSec)

export const extractHoldSec = ({ holdSec }: Config, usualSec?: number) =>
  clampHoldSec(holdSec, usualSec)

/** FFmpeg would store the colours of pictures as old television does, and red would turn orange. */
const LIKE_VIDEO = 'scale=out_color_matrix=bt709:out_range=tv'
export const VIDEO_COLOURS = `${LIKE_VIDEO},format=yuva420p`

/** The same for a picture that is to be laid anywhere: videos have a colour for four pixels only. */
export const FREE_COLOURS = `${LIKE_VIDEO},format=yuva444p`

/** When a picture changes. */
export interface Change {
  startSec: number
  secs: number
}

/**
 * Repeats a picture while it changes; between these times its last frame stays. Whatever is done to
 * a frame takes time, so the fewer there are the better.
 */
export function framesFor(changes: Change[], fps: number) {
  const spans = changes.map(({ startSec, secs }) => [startSec - 1 / fps, startSec + secs + 1 / fps])
  const times = spans.map((span) => `between(t,${span.map((sec) => rounded(sec))})`)
  const endSec = Math.max(0, ...spans.flat()) + 1 / fps
  return [
    `loop=loop=-1:size=1,settb=1/90000,setpts=N*${90_000 / fps},trim=end=${rounded(endSec)}`,
    `select='${['eq(n,0)', ...new Set(times)].join('+')}'`,
  ].join()
}

export interface Fade extends Change {
  type: 'in' | 'out'
}

export const fadeFilter = ({ type, startSec, secs }: Fade) =>
  `fade=t=${type}:st=${rounded(startSec)}:d=${rounded(secs)}:alpha=1`

/** A title that is there from the first frame needs no fade. */
export const fadeIn = (startSec: number): Fade[] =>
  startSec > 0 ? [{ type: 'in', startSec, secs: 0.3 }] : []

export const fadeOut = (startSec: number): Fade => ({ type: 'out', startSec, secs: 0.5 })

/** A picture that comes and goes by fading. */
export const fadingPicture = (fades: Fade[], fps: number) =>
  [VIDEO_COLOURS, framesFor(fades, fps), ...fades.map(fadeFilter)].join()

import { clampHoldSec, clampStartSec } from '../../../common/configValues'
import { parseJsonOrNull } from '../../../common/parseJsonOrNull'
import { rounded } from '../../lib/media/filters'

/** How the pictures of a template are laid over a video. */
export interface TemplateEffect {
  /** What the page is to draw, each part as one picture. */
  resolveLayers: (config: Config) => string[]
  /** From the video `[bg]` and the pictures `[1:v]`, `[2:v]` and so on to `[v]`. */
  buildFilter: (width: number, height: number, config: Config) => string
}

/** A template's settings as the page sent them: any may be missing, or of another kind. */
export type Config = Record<string, unknown>

/** Reads base64 of JSON. What can't be read leaves the template its defaults. */
export const decodeCfg = (text: string): Config =>
  Object(parseJsonOrNull(Buffer.from(text, 'base64').toString()))

export const extractStartSec = ({ startSec }: Config) => clampStartSec(startSec)

export const extractHoldSec = ({ holdSec }: Config, usualSec?: number) =>
  clampHoldSec(holdSec, usualSec)

/** The rate of what moves in a title. */
export const FPS = 30

/** FFmpeg would store the colours of pictures as old television does, and red would turn orange. */
export const VIDEO_COLOURS = 'scale=out_color_matrix=bt709:out_range=tv,format=yuva420p'

/** When a picture changes. */
export interface Change {
  startSec: number
  secs: number
}

/**
 * Repeats a picture while it changes; between these times its last frame stays. Whatever is done to
 * a frame takes time, so the fewer there are the better.
 */
export function framesFor(changes: Change[]) {
  const spans = changes.map(({ startSec, secs }) => [startSec - 1 / FPS, startSec + secs + 1 / FPS])
  const times = spans.map((span) => `between(t,${span.map((sec) => rounded(sec))})`)
  const endSec = Math.max(0, ...spans.flat()) + 1 / FPS
  return [
    `loop=loop=-1:size=1,settb=1/${FPS},setpts=N,trim=end=${rounded(endSec)}`,
    `select='${['eq(n,0)', ...times].join('+')}'`,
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
export const fadingPicture = (fades: Fade[]) =>
  [VIDEO_COLOURS, framesFor(fades), ...fades.map(fadeFilter)].join()

import { extname } from 'node:path'
import type { SceneCut, SplitEdits } from '../../../common/scenes'
import { contains, keptParts } from '../../../common/scenes/edits'
import type { Span } from '../../lib/media/readThrough'

export const UNCHANGED: SplitEdits = {
  trim_start: null,
  trim_end: null,
  dropped: [],
  crop: null,
  rotate: 0,
  flip_h: false,
  flip_v: false,
  height: null,
  volume: 1,
  speed: 1,
  loop: 1,
}

/** The parts that become clips, in seconds of the source. */
export const buildSplitSegments = (
  duration: number,
  cuts: Pick<SceneCut, 'pts_time'>[],
  { trim_start, trim_end, dropped }: SplitEdits,
): Span[] =>
  keptParts({ cuts, edits: { trimStart: trim_start, trimEnd: trim_end, dropped } }, duration)

/** The video's edits with those of the part itself laid over them. */
export const segmentEdits = (edits: SplitEdits, segment: Span): SplitEdits => ({
  ...edits,
  ...edits.overrides?.find(({ mark }) => contains(segment, mark)),
})

/** Whether all parts can be copied without encoding them again. */
export const isCopySafe = (edits: SplitEdits) =>
  [edits, ...(edits.overrides ?? [])].every((part) => {
    const { crop, rotate, flip_h, flip_v, height, volume, speed, loop } = { ...edits, ...part }
    const isTurned = rotate !== 0 || flip_h || flip_v
    return !crop && !isTurned && height === null && volume === 1 && speed === 1 && loop <= 1
  })

const ENCODED_FORMATS = ['.mp4', '.mov', '.mkv', '.m4v']

/** The extension of the clips; "auto" keeps that of the source where it can. */
export function resolveExt(source: string, copies: boolean, format?: string) {
  if (format && format !== 'auto') return `.${format}`
  const extension = extname(source).toLowerCase()
  const isKept = copies ? extension !== '' : format && ENCODED_FORMATS.includes(extension)
  return isKept ? extension : '.mp4'
}

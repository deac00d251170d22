import { extname } from 'node:path'
import type { SceneCut, SplitEdits } from '../../../common/scenes'
import { clamp } from '../../lib/media/filters'
import type { Span } from '../../lib/media/readThrough'

const SHORTEST_SECS = 0.05

export const UNCHANGED: SplitEdits = {
  ...{ trim_start: null, trim_end: null, dropped: [] },
  ...{ crop: null, rotate: 0, flip_h: false, flip_v: false, height: null },
  ...{ volume: 1, speed: 1, loop: 1 },
}

/** The parts that become clips, in seconds of the source. */
export function buildSplitSegments(
  duration: number,
  cuts: Pick<SceneCut, 'pts_time'>[],
  { trim_start, trim_end, dropped }: SplitEdits,
): Span[] {
  const start = clamp(trim_start ?? 0, 0, duration)
  const end = clamp(trim_end ?? duration, start, duration)
  const times = collapseClusters(cuts.map(({ pts_time }) => pts_time))
  const bounds = [start, ...times.filter((time) => time > start && time < end), end]
  return bounds
    .slice(1)
    .map((end, index) => ({ start: bounds[index] ?? 0, end }))
    .filter(
      (segment) =>
        segment.end - segment.start >= SHORTEST_SECS &&
        !dropped.some((mark) => contains(segment, mark)),
    )
}

const contains = ({ start, end }: Span, mark: number) => start <= mark && mark < end

/** Times that are closer together than the shortest clip count as one, the first of them. */
function collapseClusters(times: number[]) {
  const kept: number[] = []
  for (const time of times.toSorted((a, b) => a - b)) {
    if (time - (kept.at(-1) ?? Number.NEGATIVE_INFINITY) >= SHORTEST_SECS) kept.push(time)
  }
  return kept
}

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

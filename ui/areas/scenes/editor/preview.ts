import type { SceneSegment } from '../../../../common/scenes/edits'

/** The part that is shown at this time; what was trimmed away counts to the part beside it. */
export function segmentAt(segments: SceneSegment[], time: number): number {
  const index = segments.findIndex(({ end }) => time < end)
  return index < 0 ? Math.max(0, segments.length - 1) : index
}

/**
 * Where the preview goes on instead of playing what was dropped or trimmed away. `margin`, in seconds,
 * is how close to the end it counts as over.
 */
export function leapFrom(
  segments: SceneSegment[],
  time: number,
  margin: number,
): { to: number; isOver: boolean } | null {
  const kept = segments.filter(({ dropped }) => !dropped)
  const next = kept.find(({ end }) => time < end)
  if (!next || time >= (kept.at(-1)?.end ?? 0) - margin) {
    return { to: kept[0]?.start ?? 0, isOver: true }
  }
  return time < next.start ? { to: next.start, isOver: false } : null
}

/*
 * Finds the lane of a clip by its track id and works out from the clip's times where it lies, so
 * the clip needs no element of its own.
 */
import type { EditorClip } from '../../../../common/editor'
import { seenPart } from '../../../timeline/seenPart'
import { endOf } from '../document/clipTimes'
import type { TimelinePlaces } from './timelinePlaces'

/** Scrolls to a clip that is out of sight, whether it is drawn or not. */
export function showClip(clip: EditorClip, { boxRef, pxPerSecond }: TimelinePlaces): void {
  const scroller = boxRef.current?.closest('[data-timeline-scroll]')
  const lane = scroller?.querySelector(`[data-lane="${CSS.escape(clip.trackId)}"]`)
  if (!lane || !scroller) return
  const { left, top, bottom } = lane.getBoundingClientRect()
  const seen = seenPart(scroller)
  // At most one of the two terms is not zero, unless the lane is taller than the view.
  scroller.scrollTop += Math.max(0, bottom - seen.bottom) + Math.min(0, top - seen.top)
  const start = left + clip.startSec * pxPerSecond
  const end = left + endOf(clip) * pxPerSecond
  if (end <= seen.left || start >= seen.right) {
    // Leaves a tenth of the view before the clip: with a view from 200 to 1200 and a start at
    // 2000, it scrolls by 1700 and the clip begins at 300.
    scroller.scrollLeft += start - seen.left - (seen.right - seen.left) / 10
  }
}

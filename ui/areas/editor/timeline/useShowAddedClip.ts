import { type RefObject, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { useWork } from '../../../project/work'
import { seenPart } from '../../../timeline/seenPart'
import { endOf } from '../document/clipTimes'
import { primaryClip } from '../document/editorDocument'
import { editorWork, useEditorDocument } from '../work/editorWork'

/** Scrolls to a clip that is added out of sight, such as one after all others. */
export function useShowAddedClip(
  lanesRef: RefObject<HTMLElement | null>,
  pxPerSecond: number,
): void {
  const { document } = useWork(editorWork)
  const known = useRef(document.get().clips)
  const primaryId = useEditorDocument((all) => primaryClip(all)?.id)

  const show = useEffectEvent(() => {
    const added = primaryClip(document.get())
    const isNew = added && !known.current.some(({ id }) => id === added.id)
    known.current = document.get().clips
    const lanes = lanesRef.current
    const scroller = lanes?.closest('[data-timeline-scroll]')
    if (!isNew || !lanes || !scroller) return
    const seen = seenPart(scroller)
    const index = document.get().tracks.findIndex(({ id }) => id === added.trackId)
    const lane = (lanes.children[index] ?? lanes).getBoundingClientRect()
    scroller.scrollTop += Math.max(0, lane.bottom - seen.bottom) + Math.min(0, lane.top - seen.top)
    const start = lane.left + added.startSec * pxPerSecond
    const end = lane.left + endOf(added) * pxPerSecond
    if (end <= seen.left || start >= seen.right) {
      scroller.scrollLeft += start - seen.left - (seen.right - seen.left) / 10
    }
  })
  useLayoutEffect(() => {
    if (primaryId) show()
  }, [primaryId])
}

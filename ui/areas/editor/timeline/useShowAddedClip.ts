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
    const lane = document.get().tracks.findIndex(({ id }) => id === added.trackId)
    lanes.children[lane]?.scrollIntoView({ block: 'nearest' })
    const seen = seenPart(scroller)
    const placeOf = (sec: number) => lanes.getBoundingClientRect().left + sec * pxPerSecond
    if (placeOf(endOf(added)) > seen.left && placeOf(added.startSec) < seen.right) return
    scroller.scrollLeft += placeOf(added.startSec) - seen.left - (seen.right - seen.left) / 10
  })
  useLayoutEffect(() => {
    if (primaryId) show()
  }, [primaryId])
}

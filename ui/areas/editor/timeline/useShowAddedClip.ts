import { useEffectEvent, useLayoutEffect, useRef } from 'react'
import { useWork } from '../../../project/work'
import { seenPart } from '../../../timeline/seenPart'
import { endOf } from '../document/clipTimes'
import { primaryClip } from '../document/editorDocument'
import { editorWork, useEditorDocument } from '../work/editorWork'
import type { TimelinePlaces } from './timelinePlaces'

/** Scrolls to a clip that is added out of sight, such as one after all others. */
export function useShowAddedClip({ boxRef, pxPerSecond }: TimelinePlaces): void {
  const { document } = useWork(editorWork)
  const known = useRef(document.get().clips)
  const primaryId = useEditorDocument((all) => primaryClip(all)?.id)

  const show = useEffectEvent(() => {
    const added = primaryClip(document.get())
    const isNew = added && !known.current.some(({ id }) => id === added.id)
    known.current = document.get().clips
    const scroller = boxRef.current?.closest('[data-timeline-scroll]')
    const lane = isNew && scroller?.querySelector(`[data-lane="${CSS.escape(added.trackId)}"]`)
    if (!lane || !scroller) return
    const { left, top, bottom } = lane.getBoundingClientRect()
    const seen = seenPart(scroller)
    scroller.scrollTop += Math.max(0, bottom - seen.bottom) + Math.min(0, top - seen.top)
    const start = left + added.startSec * pxPerSecond
    const end = left + endOf(added) * pxPerSecond
    if (end <= seen.left || start >= seen.right) {
      scroller.scrollLeft += start - seen.left - (seen.right - seen.left) / 10
    }
  })
  useLayoutEffect(() => {
    if (primaryId) show()
  }, [primaryId])
}

/*
 * Watches which clip is the primary one and, when that changes, compares it with the clips known
 * before, so that only a clip that wasn't there yet is scrolled to.
 */
import { useEffectEvent, useLayoutEffect, useRef } from 'react'
import { useWork } from '../../../project/work'
import { primaryClip } from '../document/editorDocument'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { showClip } from './showClip'
import type { TimelinePlaces } from './timelinePlaces'

/** Scrolls to a clip that is added out of sight, such as one after all others. */
export function useShowAddedClip(places: TimelinePlaces): void {
  const { document } = useWork(editorWork)
  const known = useRef(document.get().clips)
  const primaryId = useEditorDocument((all) => primaryClip(all)?.id)

  const show = useEffectEvent(() => {
    const added = primaryClip(document.get())
    const isNew = added && !known.current.some(({ id }) => id === added.id)
    // Updated even when nothing is new, so that the next comparison starts from the present clips.
    // Selecting a clip that is already known scrolls nowhere.
    known.current = document.get().clips
    if (isNew) showClip(added, places)
  })
  useLayoutEffect(() => {
    if (primaryId) show()
  }, [primaryId])
}

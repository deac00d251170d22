/*
 * Turns drag events over the timeline into a lane and a time, shows that place while the pointer
 * moves, and adds clips there on the drop. An asset of the library is added at once by its id,
 * while files are first imported and then added by the ids that this gives. Both ways share the
 * place kept by the drag state, which is cleared when the drag leaves or ends.
 */
import type { DragEvent } from 'react'
import { inBackground } from '../../../client/logging'
import { useFileDrop } from '../../../kit/canvas/FileDropZone'
import { useWork } from '../../../project/work'
import { useDragged } from '../../../timeline/useDragged'
import { timeAt } from '../../../timeline/useTimelineDrag'
import { addAssetClips, type ClipPlace } from '../document/assetClips'
import { cutsOn } from '../document/filmRow'
import { carriesAsset, droppedAssetId } from '../media/assetDrag'
import { editorWork } from '../work/editorWork'
import { IMPORTED_EXTENSIONS } from '../work/mediaFiles'
import { snapClips } from './snapClips'
import type { TimelinePlaces } from './timelinePlaces'

/** Takes in what the user drags here from the library or from the system's file manager. */
export function useMediaDrop({ boxRef, duration, pxPerSecond, trackAt }: TimelinePlaces) {
  const { document, clock, actions } = useWork(editorWork)
  const { shown, latest, show } = useDragged<ClipPlace>()

  function placeOf({ clientX, clientY }: DragEvent): ClipPlace {
    const sec = timeAt(clientX, boxRef.current, duration)
    const trackId = trackAt(clientY)
    // Only the start can snap, as one edge is given. No ids are left out, since nothing dragged is
    // on the timeline yet.
    const dropped = { edges: [sec], ids: [], cuts: cutsOn(document.get(), trackId) }
    const { shift } = snapClips(dropped, document.get(), clock.currentTime, pxPerSecond)
    return { trackId, sec: sec + shift }
  }
  function follow(event: DragEvent) {
    if (carriesAsset(event)) event.preventDefault()
    // The file handlers run before this and may have accepted the event, so they must stay first
    // in the handlers below.
    if (!event.isDefaultPrevented()) return // it is nothing that can be dropped here
    const next = placeOf(event)
    if (next.trackId !== shown?.trackId || next.sec !== shown?.sec) show(next)
  }
  function add(assetIds: string[], place: ClipPlace | null) {
    if (place) actions.edit(addAssetClips, assetIds, place)
  }
  const files = useFileDrop({
    takes: 'media',
    extensions: IMPORTED_EXTENSIONS,
    onFiles(paths) {
      // Read before the import starts, because the drop clears the place while the import is still
      // going on.
      const place = latest.current
      inBackground(actions.importFiles(paths).then((ids) => add(ids, place)))
    },
  })

  return {
    /** Where it would be put now. */
    place: shown,
    handlers: {
      onDragEnter(event: DragEvent) {
        files.handleDragEnter(event)
        follow(event)
      },
      onDragOver(event: DragEvent) {
        files.handleDragOver(event)
        follow(event)
      },
      onDragLeave(event: DragEvent) {
        files.handleDragLeave(event)
        // Going on to a child element also fires this event, and the place must stay then.
        if (!event.currentTarget.contains(event.relatedTarget as Node | null)) show(null)
      },
      onDrop(event: DragEvent) {
        // Works out the place afresh, so that the drop doesn't depend on the last move.
        show(placeOf(event))
        const assetId = droppedAssetId(event)
        if (assetId) add([assetId], latest.current)
        else files.handleDrop(event)
        show(null)
      },
    },
  }
}

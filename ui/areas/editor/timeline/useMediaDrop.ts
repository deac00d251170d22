import { type DragEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { inBackground } from '../../../client/logging'
import { useFileDrop } from '../../../kit/canvas/FileDropZone'
import { useWork } from '../../../project/work'
import { timeAt } from '../../../timeline/useTimelineDrag'
import { addAssetClips, type ClipPlace } from '../document/assetClips'
import { carriesAsset, droppedAssetId } from '../media/assetDrag'
import { editorWork } from '../work/editorWork'
import { IMPORTED_EXTENSIONS } from '../work/mediaFiles'
import { snapClips } from './snapClips'
import type { TimelinePlaces } from './timelinePlaces'

/** Takes in what the user drags here from the library or from the system's file manager. */
export function useMediaDrop({ boxRef, duration, pxPerSecond, trackAt }: TimelinePlaces) {
  const { t } = useTranslation()
  const { document, clock, actions } = useWork(editorWork)
  const [place, setPlace] = useState<ClipPlace | null>(null)
  function placeOf({ clientX, clientY }: DragEvent): ClipPlace {
    const sec = timeAt(clientX, boxRef.current, duration)
    const dropped = { edges: [sec], ids: [] }
    const { shift } = snapClips(dropped, document.get(), clock.currentTime, pxPerSecond)
    return { trackId: trackAt(clientY), sec: sec + shift }
  }
  const add = (assetIds: string[]) => place && actions.edit(addAssetClips, assetIds, place)
  const files = useFileDrop({
    extensions: IMPORTED_EXTENSIONS,
    onFiles: (paths) => inBackground(actions.importFiles(paths).then(add)),
    onNothingUsable: () => toast.error(t('videoEditor.media.nothingUsable')),
  })

  return {
    /** Where it would be put now. */
    place,
    handlers: {
      onDragEnter: files.handleDragEnter,
      onDragOver(event: DragEvent) {
        files.handleDragOver(event)
        if (carriesAsset(event)) event.preventDefault()
        if (!event.isDefaultPrevented()) return
        const next = placeOf(event)
        if (next.trackId !== place?.trackId || next.sec !== place?.sec) setPlace(next)
      },
      onDragLeave(event: DragEvent) {
        files.handleDragLeave(event)
        if (!event.currentTarget.contains(event.relatedTarget as Node | null)) setPlace(null)
      },
      onDrop(event: DragEvent) {
        const assetId = droppedAssetId(event)
        if (assetId) add([assetId])
        else files.handleDrop(event)
        setPlace(null)
      },
    },
  }
}

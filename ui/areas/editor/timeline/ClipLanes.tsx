/*
 * Draws a lane for each track inside one listbox and turns a press on a clip into a seek, a change
 * of selection or a drag. The listbox handles the presses for all its clips and finds the clip
 * from the event. What the drag reports goes back down: the dragged clip to the lanes, the guide
 * time to the mark. The parent is told of the hold from the press until the pointer capture is
 * lost.
 */
import type { PointerEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { useWork } from '../../../project/work'
import { timeAt } from '../../../timeline/useTimelineDrag'
import { isLocked, select, toggleSelected } from '../document/editorDocument'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { pressedClip } from './pressedClip'
import { TimelineLane } from './TimelineLane'
import { TimeMark } from './TimeMark'
import type { TimelinePlaces } from './timelinePlaces'
import { useClipDrag } from './useClipDrag'
import { useClipKeys } from './useClipKeys'

interface ClipLanesProps {
  places: TimelinePlaces
  /** In pixels. */
  laneHeight: number
  /** A file that is dragged here would be put on this lane. */
  targetId: string | undefined
  /** Told when the user takes hold of a clip, and when they let go. */
  onHold(isHeld: boolean): void
}

/** The user selects, moves and trims clips here. */
export function ClipLanes({ places, laneHeight, targetId, onHold }: ClipLanesProps) {
  const { t } = useTranslation()
  const { document, actions, clock } = useWork(editorWork)
  const tracks = useEditorDocument((all) => all.tracks)
  const { begin, handlers, draggedId, guideSec } = useClipDrag(places)
  const { current, ...keys } = useClipKeys(places)

  function onPointerDown(event: PointerEvent) {
    const clip = pressedClip(event, document.get())
    if (event.button !== 0 || !clip) return
    const block = (event.target as Element).closest<HTMLElement>('[data-clip]')
    // The mouse handler below prevents the browser's own focusing, so without this call a press
    // would leave the focus where it was.
    block?.focus({ preventScroll: true, focusVisible: false })
    if (isLocked(document.get(), clip)) {
      return clock.seek(timeAt(event.clientX, places.boxRef.current, places.duration))
    }
    if (event.shiftKey || event.ctrlKey || event.metaKey) {
      return actions.edit(toggleSelected, clip.id)
    }
    const isTrimmed = (event.target as Element).closest('[data-part]') !== null
    const isSelected = document.get().selectedClipIds.includes(clip.id)
    // A selected clip that is pressed on its body keeps the whole selection. With A and B
    // selected, a press on A leaves both, but a press on a `data-part` of A leaves A alone.
    if (isTrimmed || !isSelected) actions.edit(select, [clip.id])
    onHold(true)
    // Read anew below the select, for an earlier copy would still hold the old selection.
    begin(event, { clip, document: document.get() })
  }

  return (
    <div
      data-slot="timeline-lanes"
      role="listbox"
      aria-label={t('videoEditor.timeline.layers')}
      aria-multiselectable
      className="pointer-events-none relative"
      onPointerDown={onPointerDown}
      onMouseDown={(event) => event.preventDefault()} // the clip has the focus already
      {...keys}
      {...handlers}
      onLostPointerCapture={() => {
        // This prop stands after the spread handlers and replaces theirs, so the drag hears of the
        // lost capture only through this call.
        handlers.onLostPointerCapture()
        onHold(false)
      }}
    >
      {tracks.map((track) => (
        <TimelineLane
          key={track.id}
          track={track}
          duration={places.duration}
          height={laneHeight}
          draggedId={draggedId}
          isTarget={track.id === targetId}
          tabClipId={current?.trackId === track.id ? current.id : null}
        />
      ))}
      <TimeMark
        sec={guideSec}
        duration={places.duration}
        className="bg-yellow-400 forced-colors:bg-[CanvasText]"
      />
    </div>
  )
}

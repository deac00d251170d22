import { type PointerEvent, type RefObject, useRef } from 'react'
import { useWork } from '../../../project/work'
import { timeAt, useScrubDrag } from '../../../timeline/useTimelineDrag'
import { findClip, isLocked, select, toggleSelected } from '../document/editorDocument'
import { videoEndSec } from '../document/shownClips'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { TimelineLane } from './TimelineLane'
import { useClipDrag } from './useClipDrag'

interface TimelineLanesProps {
  boxRef: RefObject<HTMLElement | null>
  /** Of the timeline, in seconds. */
  duration: number
  pxPerSecond: number
  /** In pixels. */
  laneHeight: number
  /** Told when the user takes hold of a clip, and when they let go. */
  onHold(isHeld: boolean): void
}

/** The user selects, moves and trims clips here. Beside them, a press leads the video to that time. */
export function TimelineLanes(props: TimelineLanesProps) {
  const { boxRef, duration, pxPerSecond, laneHeight, onHold } = props
  const { document, actions, clock } = useWork(editorWork)
  const tracks = useEditorDocument((all) => all.tracks)
  const lanes = useRef<HTMLDivElement>(null)
  const { begin, handlers, draggedId, guideSec } = useClipDrag({
    ...{ boxRef, duration, pxPerSecond },
    trackAt(clientY) {
      const top = lanes.current?.getBoundingClientRect().top ?? 0
      const index = Math.floor((clientY - top) / laneHeight)
      return tracks[Math.min(Math.max(index, 0), tracks.length - 1)]?.id
    },
  })

  function onPointerDown(event: PointerEvent) {
    const target = event.target as Element
    const pressed = target.closest<HTMLElement>('[data-clip]')
    const clip = findClip(document.get(), pressed?.dataset.clip ?? null)
    if (event.button !== 0 || !clip) return
    if (isLocked(document.get(), clip)) {
      return clock.seek(timeAt(event.clientX, boxRef.current, duration))
    }
    if (event.shiftKey || event.ctrlKey || event.metaKey) {
      return actions.edit(toggleSelected, clip.id)
    }
    const isMoved = !target.closest('[data-part]')
    const isSelected = document.get().selectedClipIds.includes(clip.id)
    if (!isMoved || !isSelected) actions.edit(select, [clip.id])
    onHold(true)
    begin(event, { clip, document: document.get() })
  }

  return (
    <>
      <EmptySpace boxRef={boxRef} duration={duration} />
      <div
        ref={lanes}
        data-slot="timeline-lanes"
        className="pointer-events-none relative"
        onPointerDown={onPointerDown}
        {...handlers}
        onLostPointerCapture={() => {
          handlers.onLostPointerCapture()
          onHold(false)
        }}
      >
        {tracks.map((track) => (
          <TimelineLane key={track.id} track={track} height={laneHeight} draggedId={draggedId} />
        ))}
      </div>
      {guideSec !== null && (
        <div
          data-slot="snap-guide"
          className="pointer-events-none absolute inset-y-0 z-10 w-px bg-yellow-400"
          style={{ left: `calc(${guideSec} * var(--second))` }}
        />
      )}
    </>
  )
}

type EmptySpaceProps = Pick<TimelineLanesProps, 'boxRef' | 'duration'>

/** Lies behind the clips. */
function EmptySpace({ boxRef, duration }: EmptySpaceProps) {
  const { actions } = useWork(editorWork)
  const { onPointerDown, ...scrub } = useScrub(boxRef, duration)
  const pressedAt = useRef(0)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the keyboard selects all or others
    <div
      className="absolute inset-0 touch-none"
      {...scrub}
      onPointerDown={(event) => {
        pressedAt.current = event.clientX
        onPointerDown(event)
      }}
      onClick={({ clientX }) => {
        if (Math.abs(clientX - pressedAt.current) < 3) actions.edit(select, [])
      }}
    />
  )
}

/** Leads the video along, as far as it goes. */
export function useScrub(boxRef: RefObject<HTMLElement | null>, duration: number) {
  const { document, clock } = useWork(editorWork)
  const seek = (sec: number) => clock.seek(Math.min(sec, videoEndSec(document.get())))
  return useScrubDrag(seek, boxRef, duration)
}

import { type MouseEvent, type PointerEvent, type RefObject, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useWork } from '../../../project/work'
import { timeAt } from '../../../timeline/useTimelineDrag'
import {
  type EditorDocument,
  findClip,
  isLocked,
  select,
  toggleSelected,
} from '../document/editorDocument'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { TimelineLane } from './TimelineLane'
import { TimelineMenu, type TimelineMenuPlace } from './TimelineMenu'
import { useClipDrag } from './useClipDrag'
import { useMediaDrop } from './useMediaDrop'
import { useScrub } from './useScrub'
import { useShowAddedClip } from './useShowAddedClip'

interface TimelineLanesProps {
  boxRef: RefObject<HTMLElement | null>
  /** Of the timeline, in seconds. */
  duration: number
  pxPerSecond: number
  /** How far the user can scroll, in pixels. */
  length: number
  /** In pixels. */
  laneHeight: number
  /** Told when the user takes hold of a clip, and when they let go. */
  onHold(isHeld: boolean): void
}

/** The last of them is the primary one, which commands are for. */
const selectLast = (document: EditorDocument, id: string): EditorDocument => {
  const { selectedClipIds } = document
  const others = selectedClipIds.filter((selected) => selected !== id)
  return select(document, others.length < selectedClipIds.length ? [...others, id] : [id])
}

/** The user selects, moves and trims clips here. Beside them, a press leads the video to that time. */
export function TimelineLanes({ laneHeight, length, onHold, ...timeline }: TimelineLanesProps) {
  const { boxRef, duration } = timeline
  const { t } = useTranslation()
  const { document, actions, clock } = useWork(editorWork)
  const tracks = useEditorDocument((all) => all.tracks)
  const isEmpty = useEditorDocument(({ clips }) => clips.length === 0)
  const lanes = useRef<HTMLDivElement>(null)
  const [menu, setMenu] = useState<TimelineMenuPlace & { open: boolean }>(NO_MENU)

  function trackAt(clientY: number) {
    const top = lanes.current?.getBoundingClientRect().top ?? 0
    const index = Math.floor((clientY - top) / laneHeight)
    return tracks[Math.min(Math.max(index, 0), tracks.length - 1)]?.id
  }
  const { begin, handlers, draggedId, guideSec } = useClipDrag({ ...timeline, trackAt })
  const drop = useMediaDrop({ ...timeline, trackAt })
  useShowAddedClip(lanes, timeline.pxPerSecond)

  const clipAt = ({ target }: MouseEvent) => {
    const pressed = (target as Element).closest<HTMLElement>('[data-clip]')
    return findClip(document.get(), pressed?.dataset.clip ?? null)
  }

  function onPointerDown(event: PointerEvent) {
    const clip = clipAt(event)
    if (event.button !== 0 || !clip) return
    if (isLocked(document.get(), clip)) {
      return clock.seek(timeAt(event.clientX, boxRef.current, duration))
    }
    if (event.shiftKey || event.ctrlKey || event.metaKey) {
      return actions.edit(toggleSelected, clip.id)
    }
    const isTrimmed = (event.target as Element).closest('[data-part]') !== null
    const isSelected = document.get().selectedClipIds.includes(clip.id)
    if (isTrimmed || !isSelected) actions.edit(select, [clip.id])
    onHold(true)
    begin(event, { clip, document: document.get() })
  }

  function onContextMenu(event: MouseEvent) {
    event.preventDefault()
    const clip = clipAt(event)
    if (clip) actions.edit(selectLast, clip.id)
    setMenu({ on: clip ? 'clip' : 'lanes', x: event.clientX, y: event.clientY, open: true })
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the toolbar and the keys do the same
    <div className="relative grow" onContextMenu={onContextMenu} {...drop.handlers}>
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
          <TimelineLane
            key={track.id}
            track={track}
            duration={duration}
            height={laneHeight}
            draggedId={draggedId}
            isTarget={track.id === drop.place?.trackId}
          />
        ))}
      </div>
      {isEmpty && (
        <p
          className="pointer-events-none absolute inset-y-0 grid place-items-center text-muted-foreground text-sm"
          style={{ width: length }}
        >
          {t('videoEditor.timeline.empty')}
        </p>
      )}
      <TimeMark sec={guideSec} duration={duration} className="bg-yellow-400" />
      <TimeMark sec={drop.place?.sec ?? null} duration={duration} className="bg-primary" />
      <TimelineMenu
        place={menu}
        open={menu.open}
        onClose={() => setMenu({ ...menu, open: false })}
      />
    </div>
  )
}

const NO_MENU = { on: 'lanes', x: 0, y: 0, open: false } as const

interface TimeMarkProps {
  /** None is shown without one. */
  sec: number | null
  duration: number
  className: string
}

/** A line through all lanes. */
const TimeMark = ({ sec, duration, className }: TimeMarkProps) =>
  sec !== null && (
    <div
      className={`pointer-events-none absolute inset-y-0 z-10 w-px ${className}`}
      style={{ left: `${(sec / duration) * 100}%` }}
    />
  )

type EmptySpaceProps = Pick<TimelineLanesProps, 'boxRef' | 'duration'>

/** Lies behind the clips. */
function EmptySpace({ boxRef, duration }: EmptySpaceProps) {
  const { actions } = useWork(editorWork)
  const { onPointerDown, ...scrub } = useScrub(boxRef, duration)
  const pressedAt = useRef(0)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: as above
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

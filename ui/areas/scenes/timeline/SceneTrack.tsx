/*
 * Draws the parts of a video over its frame strip, shades what is trimmed away, and offers a
 * button on each cut to remove it. Presses are caught on the whole track: on a boundary handle
 * they begin a drag, elsewhere they seek. During a drag the parts are built from the dragged
 * bounds instead of the props, and the change reaches the owner only when the drag ends.
 */
import { X } from 'lucide-react'
import { memo, type PointerEvent, type RefObject } from 'react'
import { useTranslation } from 'react-i18next'
import type { PixelSize } from '../../../../common/scenes/crop'
import {
  buildSceneSegments,
  type EditToolId,
  type SceneSegment,
} from '../../../../common/scenes/edits'
import { cn } from '../../../kit/cn'
import { handOnFocus } from '../../../kit/handOnFocus'
import { FrameStrip, wholeFilm } from '../../../timeline/FrameStrip'
import { TimeBubble } from '../../../timeline/TimeBubble'
import { useTimelinePart } from '../../../timeline/TimelineViewport'
import { formatTimecode } from '../../../timeline/times'
import { timeAt } from '../../../timeline/useTimelineDrag'
import { clipRoom, SegmentClip } from './SegmentClip'
import { type PartBoundaries, useBoundaryDrag } from './useBoundaryDrag'

const HEIGHT_PX = 64
/**
 * Matches the size-4 class of the remove button, so both have to change together.
 */
const REMOVE_BUTTON_PX = 16
/**
 * One shared array, because a new empty one at each drawing would defeat the memo of SegmentClip.
 */
const NO_TOOLS: EditToolId[] = []

export interface SceneTrackProps extends PartBoundaries {
  path: string
  /** Of the video as it is shown, in pixels; 0 until it is known. */
  size: PixelSize
  /** Of what is kept, also in seconds. */
  rangeStart: number
  rangeEnd: number
  selected: number | null
  /** The parts can still be looked at. */
  disabled: boolean
  /** The marks of parts that are left out. */
  dropped: number[]
  /** For each part, the tools with which it has been edited on its own. */
  clipTools: EditToolId[][]
  boxRef: RefObject<HTMLElement | null>
  onSelectScene(index: number): void
}

/** The parts of a video over its pictures; what is trimmed away stays in sight. */
export const SceneTrack = memo(function SceneTrack(props: SceneTrackProps) {
  const { path, size, duration, dropped, clipTools, selected, disabled, boxRef } = props
  // Parts wholly outside from and to aren't drawn, but the others keep their index in the full
  // list, on which selection, drop marks and boundaries rely.
  const { from, to, pxPerSecond } = useTimelinePart()
  const { drag, begin, handlers } = useBoundaryDrag(props, boxRef)

  // The outer bounds are the trim and those between are the cuts: [1, 4, 9, 20] gives start 1, end
  // 20 and cuts at 4 and 9.
  const start = drag?.bounds[0] ?? props.rangeStart
  const end = drag?.bounds.at(-1) ?? props.rangeEnd
  const segments = drag
    ? buildSceneSegments(drag.bounds.slice(1, -1), start, end, dropped)
    : props.segments
  // With a scale of 0 no width can be worked out, so full room is assumed. Otherwise 2 seconds at
  // 10 pixels each make 20 pixels, which is room 1: an edge without handles.
  const roomFor = ({ start, end }: SceneSegment) =>
    pxPerSecond === 0 ? 3 : clipRoom((end - start) * pxPerSecond)

  function onPointerDown(event: PointerEvent) {
    if (event.button !== 0) return
    // The press may land on the grip inside a handle, so the nearest marked ancestor is sought.
    // Its number is an index into the bounds, where 0 is the start of what is kept.
    const handle = (event.target as Element).closest<HTMLElement>('[data-boundary]')
    if (handle) begin(event, Number(handle.dataset.boundary))
    else props.onSeek(timeAt(event.clientX, boxRef.current, duration))
  }

  return (
    <div
      data-slot="scene-track"
      className={cn('relative mt-1.5', drag && 'cursor-ew-resize')}
      {...handlers}
      onPointerDown={onPointerDown}
    >
      <FrameStrip path={path} size={size} part={wholeFilm(duration)} height={HEIGHT_PX} />
      <TrimmedAway start={0} end={start} duration={duration} />
      <TrimmedAway start={end} end={duration} duration={duration} />
      {segments.map(
        (segment, index) =>
          segment.end > from &&
          segment.start < to && (
            <SegmentClip
              // biome-ignore lint/suspicious/noArrayIndexKey: a part is known by its place
              key={index}
              index={index}
              {...segment}
              duration={duration}
              room={roomFor(segment)}
              selected={index === selected}
              ownTools={(!drag && clipTools[index]) || NO_TOOLS}
              disabled={disabled}
              onSelect={props.onSelectScene}
            />
          ),
      )}
      {!drag && !disabled && <RemoveCutButtons {...props} />}
      {drag && <TimeBubble time={drag.bounds[drag.index] ?? 0} duration={duration} />}
    </div>
  )
})

const percent = (seconds: number, duration: number) => `${(seconds / duration) * 100}%`

/**
 * Draws nothing for an empty stretch, as at an end that isn't trimmed.
 */
const TrimmedAway = ({ start, end, duration }: { start: number; end: number; duration: number }) =>
  end > start && (
    <div
      className="absolute inset-y-0 bg-background/75"
      style={{ left: percent(start, duration), width: percent(end - start, duration) }}
    />
  )

/** Where cuts are closer together than the buttons are wide, the user has to zoom in first. */
function RemoveCutButtons({ segments, cuts, duration, onChangeCuts }: SceneTrackProps) {
  const { t } = useTranslation()
  const { from, to, pxPerSecond } = useTimelinePart()
  // At 10 pixels per second, a part needs at least 1.6 seconds.
  const hasRoom = ({ start, end }: SceneSegment) =>
    pxPerSecond === 0 || (end - start) * pxPerSecond >= REMOVE_BUTTON_PX
  return segments.map((segment, index) => {
    const before = segments[index - 1]
    // Serves as the button's place and also as the value by which the cut is filtered out, so it
    // has to equal the entry in cuts exactly.
    const time = segment.start
    // The first part has none before it, as its start is the trim and not a cut. Both neighbours
    // need room, or buttons would overlap.
    const isShown = before && time > from && time < to && hasRoom(before) && hasRoom(segment)
    return (
      isShown && (
        <button
          key={time}
          ref={handOnFocus}
          type="button"
          aria-label={`${t('sceneDetector.removeCut')}: ${formatTimecode(time)}`}
          className="focus-ring absolute -top-2 z-10 flex size-4 -translate-x-1/2 items-center justify-center rounded-full border bg-popover text-popover-foreground shadow-xs hover:bg-destructive hover:text-white"
          style={{ left: percent(time, duration) }}
          onPointerDown={(event) => event.stopPropagation()}
          onClick={() => onChangeCuts(cuts.filter((cut) => cut !== time))}
        >
          <X className="size-3" />
        </button>
      )
    )
  })
}

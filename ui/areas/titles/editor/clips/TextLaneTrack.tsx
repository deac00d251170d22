/*
 * Shows one lane of the timeline, with a bar for each text that is near the visible part. A press
 * on a bar selects its text and begins a drag; a press beside the bars seeks there. While a bar is
 * dragged its times live in `useBarDrag`, and the store gets them through `onDragged`.
 */
import { memo, type PointerEvent, type RefObject } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../../../../kit/cn'
import { TimelineBar } from '../../../../timeline/TimelineBar'
import { useTimelinePart } from '../../../../timeline/TimelineViewport'
import { useBarDrag } from '../../../../timeline/useBarDrag'
import { timeAt } from '../../../../timeline/useTimelineDrag'
import { dragClip, type TextClip, type TextLane } from '../../clips/textClip'
import { useClipSelection } from './clipSelection'
import { LANE_COLORS } from './lanes'
import { useTextClips } from './useTextClips'

interface TextLaneTrackProps {
  lane: TextLane
  /** Of the video, in seconds. */
  duration: number
  boxRef: RefObject<Element | null>
  disabled: boolean
  onSeek(sec: number): void
}

/** When the texts of a lane are seen; the user moves them, or one of their ends. */
export function TextLaneTrack({ lane, duration, boxRef, disabled, onSeek }: TextLaneTrackProps) {
  const { clips, changeClip } = useTextClips()
  const { clipId, pickClip } = useClipSelection()
  const near = useTimelinePart()
  const { dragged, begin, handlers } = useBarDrag({
    boxRef,
    duration,
    // Gets the clips of all lanes, not just those of this one, along with the duration of the
    // video.
    drag: (clip: TextClip, part, by) => dragClip(clips, clip, { part, by, duration }),
    onDragged: (clip, times) => changeClip(clip.id, times),
  })

  function onPointerDown(event: PointerEvent<HTMLElement>) {
    if (event.button !== 0) return
    // The press may land on something inside the bar, so this looks upwards for the element that
    // carries the id. Beside the bars there is none, and no clip is found.
    const pressed = (event.target as Element).closest<HTMLElement>('[data-clip]')
    const clip = clips.find(({ id }) => id === pressed?.dataset.clip)
    if (!clip) return onSeek(timeAt(event.clientX, boxRef.current, duration))
    pickClip(clip.id)
    // A disabled lane still selects and seeks; only dragging is off.
    if (!disabled) begin(event, clip)
  }

  return (
    <div
      data-slot="text-lane"
      className="relative h-full touch-none overflow-clip rounded-md bg-foreground/5"
      onPointerDown={onPointerDown}
      {...handlers}
    >
      {clips.map((clip) => {
        // The bar under the pointer takes its times from the drag, the others from their clips.
        const { startSec, endSec } = (dragged?.bar.id === clip.id && dragged.times) || clip
        // One that comes after the end of the video is drawn at its end.
        const isNear = endSec >= near.from && Math.min(startSec, duration) <= near.to
        // In a video of 10 s, a text that starts at 12 s counts as starting at 10 s. It is kept
        // while the visible part reaches 10 s, and left out when that ends at 5 s.
        return (
          clip.lane === lane &&
          isNear && (
            <ClipBlock
              key={clip.id}
              clip={clip}
              start={startSec}
              end={endSec}
              duration={duration}
              isSelected={clip.id === clipId}
              disabled={disabled}
            />
          )
        )
      })}
    </div>
  )
}

/**
 * Start and end are passed as plain numbers, which `memo` compares by value. During a drag the
 * other bars thus keep equal props and aren't drawn again.
 */
interface ClipBlockProps {
  clip: TextClip
  /** Where it is drawn, in seconds, as is `end`. */
  start: number
  end: number
  duration: number
  isSelected: boolean
  disabled: boolean
}

/** One of many: it is drawn anew only when it has changed. */
const ClipBlock = memo(function ClipBlock({
  clip,
  isSelected,
  disabled,
  ...times
}: ClipBlockProps) {
  const { t } = useTranslation()
  const colors = LANE_COLORS[clip.lane]
  return (
    <TimelineBar
      data-clip={clip.id}
      data-selected={isSelected || undefined}
      className={cn(
        isSelected ? colors.selected : colors.block,
        disabled && 'opacity-60',
        !clip.text && 'text-muted-foreground',
      )}
      {...times}
    >
      {clip.text || t('titleWorkflow.texts.newText')}
    </TimelineBar>
  )
})

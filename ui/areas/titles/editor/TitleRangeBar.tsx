/*
 * Shows a stretch of time as a bar on the timeline and turns drags of it into a new start and
 * hold. A press first picks the bar, then begins a drag unless the bar is fixed. While the drag
 * lasts, the bar is drawn from the dragged times and the parent hears nothing; `onChange` follows
 * at the end, if something has changed.
 */
import type { PointerEvent, RefObject } from 'react'
import { cn } from '../../../kit/cn'
import { formatNumber } from '../../../kit/format'
import { TimelineBar } from '../../../timeline/TimelineBar'
import { useBarDrag } from '../../../timeline/useBarDrag'
import { dragRange, type TimeRange } from './rangeDrag'

interface TitleRangeBarProps extends TimeRange {
  /** Of the video, in seconds. */
  duration: number
  /**
   * The shortest hold a drag may leave, in seconds; `dragRange` receives it together with the
   * duration.
   */
  holdMin: number
  boxRef: RefObject<Element | null>
  active: boolean
  disabled: boolean
  /** It follows other bars. */
  isFixed?: boolean
  onPick(): void
  /** Told once a drag has ended. */
  onChange(start: number, hold: number): void
}

const seconds = (sec: number) => `${formatNumber(sec)}s`

/** When something is seen in the video; the user moves it, or one of its ends. */
export function TitleRangeBar({ start, hold, duration, boxRef, ...props }: TitleRangeBarProps) {
  const limits = { duration, holdMin: props.holdMin }
  const { dragged, begin, handlers } = useBarDrag({
    boxRef,
    duration,
    drag: (range: TimeRange, part, by) => dragRange(range, part, by, limits),
    onDragged(before, range) {
      // A press that moves nothing must not count as a change of the design.
      const isSame = range.start === before.start && range.hold === before.hold
      if (!isSame) props.onChange(range.start, range.hold)
    },
  })
  function onPointerDown(event: PointerEvent) {
    // Only the main button picks and drags.
    if (event.button !== 0) return
    props.onPick()
    if (!props.isFixed) begin(event, { start, hold })
  }

  const shown = dragged?.times ?? { start, hold }
  // The bar and its label stop at the end of the video: a start of 8 and a hold of 5 in a video of
  // 10 seconds show 8 to 10, while the stored hold stays 5.
  const end = Math.min(shown.start + shown.hold, duration)
  return (
    <TimelineBar
      data-selected={props.active || undefined}
      className={cn(
        'touch-none border-amber-500/50 bg-amber-500/15 tabular-nums *:data-part:bg-amber-500/60',
        props.active && 'border-amber-500 bg-amber-500/35',
        props.isFixed && 'cursor-default *:data-part:hidden',
        props.disabled && 'pointer-events-none opacity-60',
      )}
      start={shown.start}
      end={end}
      duration={duration}
      minPx={10}
      onPointerDown={onPointerDown}
      {...handlers}
    >
      {seconds(shown.start)} - {seconds(end)}
    </TimelineBar>
  )
}

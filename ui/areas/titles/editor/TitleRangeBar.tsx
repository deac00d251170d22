import type { PointerEvent, RefObject } from 'react'
import { cn } from '../../../kit/cn'
import { formatNumber } from '../../../kit/format'
import { useDragged } from '../../../timeline/useDragged'
import { timeAt, useTimelineDrag } from '../../../timeline/useTimelineDrag'
import { dragRange, type RangePart, type TimeRange } from './rangeDrag'

interface TitleRangeBarProps extends TimeRange {
  /** Of the video, in seconds. */
  duration: number
  holdMin: number
  boxRef: RefObject<Element | null>
  active: boolean
  disabled: boolean
  onPick(): void
  /** Told once a drag has ended. */
  onChange(start: number, hold: number): void
}

interface RangeDrag {
  part: RangePart
  /** The time at which it began. */
  anchor: number
  /** Null until the pointer has moved. */
  range: TimeRange | null
}

const seconds = (sec: number) => `${formatNumber(sec)}s`

/** When something is seen in the video; the user moves it, or one of its ends. */
export function TitleRangeBar({ start, hold, duration, boxRef, ...props }: TitleRangeBarProps) {
  const { shown: drag, latest, show } = useDragged<RangeDrag>()
  const limits = { duration, holdMin: props.holdMin }

  const { onPointerDown, ...handlers } = useTimelineDrag(
    (clientX) => {
      if (!latest.current) return
      const { part, anchor } = latest.current
      const by = timeAt(clientX, boxRef.current, duration) - anchor
      show({ part, anchor, range: dragRange({ start, hold }, part, by, limits) })
    },
    () => {
      const { range } = latest.current ?? {}
      show(null)
      if (range && (range.start !== start || range.hold !== hold)) {
        props.onChange(range.start, range.hold)
      }
    },
  )
  function begin(event: PointerEvent) {
    if (event.button !== 0) return
    props.onPick()
    onPointerDown(event)
    const part = (event.target as HTMLElement).dataset.part as RangePart | undefined
    const anchor = timeAt(event.clientX, boxRef.current, duration)
    show({ part: part ?? 'move', anchor, range: null })
  }

  const shown = drag?.range ?? { start, hold }
  const end = Math.min(shown.start + shown.hold, duration)
  // What begins after the video's end can still be dragged back.
  const left = Math.min(shown.start / duration, 0.98) * 100
  return (
    <div
      data-slot="title-range"
      className={cn(
        'absolute inset-y-0 flex min-w-2 cursor-grab touch-none items-center overflow-clip rounded-md border border-amber-500/50 bg-amber-500/15',
        props.active && 'border-amber-500 bg-amber-500/35',
        props.disabled && 'pointer-events-none opacity-60',
      )}
      style={{ left: `${left}%`, width: `${Math.max(2, (end / duration) * 100 - left)}%` }}
      onPointerDown={begin}
      {...handlers}
    >
      <div data-part="start" className={`${GRIP} left-0`} />
      <span className="pointer-events-none sticky left-2 truncate px-2.5 text-xs tabular-nums">
        {seconds(shown.start)} - {seconds(end)}
      </span>
      <div data-part="end" className={`${GRIP} right-0`} />
    </div>
  )
}

const GRIP = 'absolute inset-y-0 z-1 w-2 max-w-1/4 cursor-ew-resize touch-none bg-amber-500/60'

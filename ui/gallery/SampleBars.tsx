/*
 * Shows a lane of named bars whose times change by dragging. The pointer handler finds the pressed
 * bar and starts useBarDrag with its name; the hook then works out new times through dragged, and
 * they are stored in state when the drag ends. Until then the times of the running drag are laid
 * over the stored ones while drawing.
 */
import { type PointerEvent, useRef, useState } from 'react'
import { TimelineBar } from '../timeline/TimelineBar'
import { type BarPart, useBarDrag } from '../timeline/useBarDrag'

interface Times {
  start: number
  end: number
}

const BARS: Record<string, Times> = {
  'Giọng đọc': { start: 2, end: 14 },
  Nhạc: { start: 20, end: 50 },
  'A moment': { start: 55, end: 55.1 },
}

/** Here nothing is in the way of a bar. */
const dragged = ({ start, end }: Times, part: BarPart, by: number) => ({
  start: part === 'end' ? start : Math.max(0, start + by),
  end: part === 'start' ? end : end + by,
})

/** A lane of bars that the user moves, or drags by an end. */
export function SampleBars({ duration }: { duration: number }) {
  const box = useRef<HTMLDivElement>(null)
  const [bars, setBars] = useState(BARS)
  const drag = useBarDrag({
    boxRef: box,
    duration,
    // Reckons from the stored times, which stay put until onDragged. Pulling the start of 2–14 by
    // -5 gives max(0, -3) = 0 and leaves the end at 14.
    drag: (name: string, part, by) => dragged(bars[name] as Times, part, by),
    onDragged: (name, times) => setBars({ ...bars, [name]: times }),
  })
  function onPointerDown(event: PointerEvent) {
    // The press may hit an element inside the bar, so the search climbs to the nearest one that
    // carries a name.
    const bar = (event.target as Element).closest<HTMLElement>('[data-name]')
    if (bar?.dataset.name) drag.begin(event, bar.dataset.name)
  }
  return (
    <div
      ref={box}
      className="relative mx-1.5 h-7 touch-none overflow-clip rounded-md bg-foreground/5"
      onPointerDown={onPointerDown}
      {...drag.handlers}
    >
      {Object.entries(bars).map(([name, times]) => (
        <TimelineBar
          key={name}
          data-name={name}
          className="border-primary/60 bg-primary/20"
          duration={duration}
          {...times}
          {...(drag.dragged?.bar === name && drag.dragged.times)}
        >
          {name}
        </TimelineBar>
      ))}
    </div>
  )
}

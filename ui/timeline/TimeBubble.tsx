/*
 * Places a label and a small arrow at a time's share of the width. After each drawing the label is
 * measured against the scrolling timeline and pushed back into sight, while the arrow stays at the
 * exact time.
 */
import { useLayoutEffect, useRef } from 'react'
import { formatTimecode } from './times'

/** Says the time of what is dragged, 32 px above the top of its positioned parent. */
export function TimeBubble({ time, duration }: { time: number; duration: number }) {
  const label = useRef<HTMLDivElement>(null)
  // Without a list of dependencies it runs after every render, and before the browser paints, so
  // the label isn't seen in the wrong place.
  useLayoutEffect(() => {
    const own = label.current
    const seen = own?.closest('[data-timeline-scroll]')?.getBoundingClientRect()
    if (!own || !seen) return
    // Centred anew first, or the shift of the last time would be measured too.
    own.style.translate = '-50%'
    const { left, right } = own.getBoundingClientRect()
    // A label that begins at 190 in a view that begins at 200 moves right by 10. One wholly in
    // sight gets 0.
    const shift = Math.max(seen.left - left, 0) + Math.min(seen.right - right, 0)
    own.style.translate = `calc(-50% + ${shift}px)`
  })
  return (
    <div
      className="pointer-events-none absolute -top-8 z-20"
      style={{ left: `${(time / duration) * 100}%` }}
    >
      <div
        ref={label}
        className="absolute rounded-md bg-primary px-1.5 py-1 font-medium text-primary-foreground text-xs tabular-nums leading-none"
      >
        {formatTimecode(time)}
      </div>
      <div className="absolute top-4 size-2 -translate-x-1/2 rotate-45 bg-primary" />
    </div>
  )
}

import { useEffect, useRef } from 'react'
import { onEachFrame, type PlayerRef, timeOf } from './player'

/** Lies over the whole height of its positioned parent. It moves without anything being drawn anew. */
export function TimelinePlayhead({ videoRef }: { videoRef: PlayerRef }) {
  const marker = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const player = videoRef.current
    if (!player) return
    return onEachFrame(player, () => {
      if (!marker.current) return
      marker.current.style.left = `min(${timeOf(player)} * var(--second), 100%)`
    })
  }, [videoRef])
  return (
    <div
      ref={marker}
      data-slot="timeline-playhead"
      className="pointer-events-none absolute inset-y-0 z-10 flex w-3 -translate-x-1/2 flex-col items-center text-red-500"
    >
      <svg aria-hidden viewBox="0 0 12 16" className="h-4 w-3 shrink-0 fill-current">
        <path d="M1 0h10a1 1 0 0 1 1 1v8l-6 7-6-7V1a1 1 0 0 1 1-1z" />
      </svg>
      <div className="w-px grow bg-current" />
    </div>
  )
}

import { type RefObject, useEffect, useEffectEvent, useRef } from 'react'
import { onEachFrame, type PlayerRef, timeOf } from './player'

/** Keeps an element at the time of the player, without drawing anything else anew. */
export function usePlayheadPosition(
  markerRef: RefObject<HTMLElement | null>,
  videoRef: PlayerRef,
  duration: number,
): void {
  const move = useEffectEvent((seconds: number) => {
    if (!markerRef.current) return
    markerRef.current.style.left = `${Math.min(Math.max(seconds / duration, 0), 1) * 100}%`
  })
  useEffect(() => {
    const player = videoRef.current
    // The place of a time is another one when the timeline has become longer.
    return player && duration > 0 ? onEachFrame(player, () => move(timeOf(player))) : undefined
  }, [videoRef, duration])
}

/** Lies over the whole height of its positioned parent. */
export function TimelinePlayhead({
  videoRef,
  duration,
}: {
  videoRef: PlayerRef
  duration: number
}) {
  const marker = useRef<HTMLDivElement>(null)
  usePlayheadPosition(marker, videoRef, duration)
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

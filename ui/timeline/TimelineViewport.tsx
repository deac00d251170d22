import {
  createContext,
  type ReactNode,
  type RefObject,
  useContext,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import type { PlayerRef } from './player'
import type { TimelineZoom } from './timelineZoom'
import { useTimelineScrollFollow } from './useTimelineScrollFollow'

/** What is worth drawing of a timeline, in seconds: what is seen of it, and some more around that. */
export interface TimelinePart {
  from: number
  to: number
  /** 0 until it is known. */
  pxPerSecond: number
}

const ALL: TimelinePart = { from: 0, to: Number.POSITIVE_INFINITY, pxPerSecond: 0 }
const TimelinePartContext = createContext(ALL)

export const useTimelinePart = (): TimelinePart => useContext(TimelinePartContext)

interface TimelineViewportProps {
  zoom: TimelineZoom
  /** For the element inside that is as wide as the whole duration. */
  boxRef: RefObject<HTMLDivElement | null>
  videoRef: PlayerRef
  duration: number
  children: ReactNode
}

/** The window on a timeline, in which it scrolls. */
export function TimelineViewport(props: TimelineViewportProps) {
  const { zoom, boxRef, videoRef, duration, children } = props
  const scrollRef = useRef<HTMLDivElement>(null)
  const [part, setPart] = useState<TimelinePart | null>(null)
  const noteScroll = useTimelineScrollFollow({ scrollRef, boxRef, videoRef, duration, zoom })

  const updatePart = useEffectEvent(() => {
    const { clientWidth = 0, scrollLeft = 0 } = scrollRef.current ?? {}
    const pxPerSecond = (boxRef.current?.offsetWidth ?? 0) / duration
    if (clientWidth === 0 || !(pxPerSecond > 0)) return setPart(part ?? ALL)
    const half = clientWidth / 2
    const first = Math.floor(scrollLeft / half) // so that it changes only now and then
    const from = ((first - 1) * half) / pxPerSecond
    const to = ((first + 4) * half) / pxPerSecond
    const isSame = part?.from === from && part.to === to && part.pxPerSecond === pxPerSecond
    if (!isSame) setPart({ from, to, pxPerSecond })
  })
  useLayoutEffect(() => updatePart())
  useEffect(() => {
    const observer = new ResizeObserver(() => updatePart())
    if (scrollRef.current) observer.observe(scrollRef.current)
    return () => observer.disconnect()
  }, [])

  return (
    <div
      ref={scrollRef}
      data-slot="timeline-viewport"
      data-timeline-scroll=""
      onScroll={() => {
        noteScroll()
        updatePart()
      }}
      className="relative select-none overflow-x-auto overflow-y-hidden px-1.5"
    >
      <div ref={boxRef} className="relative" style={{ width: `${zoom.zoom * 100}%` }}>
        {part && <TimelinePartContext value={part}>{children}</TimelinePartContext>}
      </div>
    </div>
  )
}

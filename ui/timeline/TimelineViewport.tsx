import {
  type CSSProperties,
  createContext,
  type ReactNode,
  type RefObject,
  useContext,
  useDeferredValue,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { cn } from '../kit/cn'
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

/** For a timeline with many lanes, which scrolls down too. Widths and heights are in pixels. */
interface TimelineLanes {
  /** Stay at the left. */
  names: ReactNode
  namesWidth: number
  /** Of what sticks to the top. */
  topHeight: number
  /** How far the user can scroll; the timeline itself may go on. */
  length: number
  /** Told how much of it is seen at once. */
  onWindowWidth(width: number): void
}

const lanesStyle = ({ namesWidth, topHeight }: TimelineLanes) =>
  ({
    '--names': `${namesWidth}px`,
    scrollPadding: `${topHeight}px 0 0 ${namesWidth}px`,
  }) as CSSProperties

interface TimelineViewportProps {
  zoom: TimelineZoom
  /** For the element inside that is as wide as the whole duration. */
  boxRef: RefObject<HTMLDivElement | null>
  videoRef: PlayerRef
  duration: number
  lanes?: TimelineLanes
  children: ReactNode
}

/** The window on a timeline, in which it scrolls. */
export function TimelineViewport(props: TimelineViewportProps) {
  const { zoom, boxRef, videoRef, duration, lanes, children } = props
  const scrollRef = useRef<HTMLDivElement>(null)
  const [part, setPart] = useState<TimelinePart | null>(null)
  const drawnPart = useDeferredValue(part) ?? part // what comes into view must not hold up a zoom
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
  const onResize = useEffectEvent(() => {
    const { clientWidth = 0 } = scrollRef.current ?? {}
    lanes?.onWindowWidth(clientWidth - (boxRef.current?.offsetLeft ?? 0))
    updatePart()
  })
  useLayoutEffect(() => {
    const observer = new ResizeObserver(() => onResize())
    if (scrollRef.current) observer.observe(scrollRef.current)
    onResize()
    return () => observer.disconnect()
  }, [])

  const box = (
    <div
      ref={boxRef}
      className={cn('relative shrink-0', lanes && 'flex flex-col')}
      style={{ width: zoom.width }}
    >
      {drawnPart && <TimelinePartContext value={drawnPart}>{children}</TimelinePartContext>}
    </div>
  )
  return (
    <div
      ref={scrollRef}
      data-slot="timeline-viewport"
      data-timeline-scroll=""
      onScroll={() => {
        noteScroll()
        updatePart()
      }}
      className={cn(
        'relative select-none',
        lanes ? 'flex min-h-0 grow overflow-auto' : 'overflow-x-auto overflow-y-hidden px-1.5',
      )}
      style={lanes && lanesStyle(lanes)}
    >
      {lanes ? (
        <>
          <div className="sticky left-0 z-20 grid min-h-full w-(--names) shrink-0 self-start">
            {lanes.names}
          </div>
          <div
            className="box-content flex min-h-full shrink-0 self-start overflow-x-clip ps-1.5"
            style={{ width: lanes.length }}
          >
            {box}
          </div>
        </>
      ) : (
        box
      )}
    </div>
  )
}

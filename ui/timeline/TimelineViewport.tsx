import {
  type CSSProperties,
  createContext,
  type ReactNode,
  type RefObject,
  useContext,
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

/** What says to all that lies on a timeline how long a second is. */
export const secondOf = (duration: number, pxPerSecond?: number) =>
  ({
    '--second': pxPerSecond === undefined ? `calc(100% / ${duration})` : `${pxPerSecond}px`,
  }) as CSSProperties

/** What stays in place while the timeline scrolls, in pixels. */
interface FixedParts {
  /** At the left, such as the names of lanes. */
  side: ReactNode
  sideWidth: number
  /** Of what sticks to the top. */
  topHeight: number
}

const placeOf = ({ sideWidth, topHeight }: FixedParts) =>
  ({
    '--side': `${sideWidth}px`,
    scrollPadding: `${topHeight}px 0 0 ${sideWidth}px`,
  }) as CSSProperties

interface TimelineViewportProps {
  zoom: TimelineZoom
  /** For the element inside that is as wide as the whole duration. */
  boxRef: RefObject<HTMLDivElement | null>
  videoRef: PlayerRef
  duration: number
  /** For a timeline with many lanes, which scrolls down too. */
  fixed?: FixedParts
  /** Told how much of the timeline can be seen at once, in pixels. */
  onWindowWidth?(width: number): void
  children: ReactNode
}

/** The window on a timeline, in which it scrolls. */
export function TimelineViewport(props: TimelineViewportProps) {
  const { zoom, boxRef, videoRef, duration, fixed, onWindowWidth, children } = props
  const scrollRef = useRef<HTMLDivElement>(null)
  const [part, setPart] = useState<TimelinePart | null>(null)
  const noteScroll = useTimelineScrollFollow({ scrollRef, boxRef, videoRef, duration, zoom })

  const updatePart = useEffectEvent(() => {
    const { clientWidth = 0, scrollLeft = 0 } = scrollRef.current ?? {}
    const pxPerSecond = zoom.pxPerSecond ?? (boxRef.current?.offsetWidth ?? 0) / duration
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
    onWindowWidth?.((scrollRef.current?.clientWidth ?? 0) - (boxRef.current?.offsetLeft ?? 0))
    updatePart()
  })
  useLayoutEffect(() => {
    const observer = new ResizeObserver(() => onResize())
    if (scrollRef.current) observer.observe(scrollRef.current)
    onResize()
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
      className={cn(
        'relative select-none',
        fixed ? 'flex min-h-0 grow overflow-auto' : 'overflow-x-auto overflow-y-hidden px-1.5',
      )}
      style={fixed && placeOf(fixed)}
    >
      {fixed && (
        <div className="sticky left-0 z-20 grid min-h-full w-(--side) shrink-0 self-start">
          {fixed.side}
        </div>
      )}
      <div
        ref={boxRef}
        className={cn('relative shrink-0', fixed && 'ms-1.5 flex min-h-full flex-col self-start')}
        style={{ width: zoom.width, ...secondOf(duration, zoom.pxPerSecond) }}
      >
        {part && <TimelinePartContext value={part}>{children}</TimelinePartContext>}
      </div>
    </div>
  )
}

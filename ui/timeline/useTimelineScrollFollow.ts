import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { flushSync } from 'react-dom'
import { onEachFrame, type Player, type PlayerRef, timeOf } from './player'
import {
  restingAnchor,
  scrollToAnchor,
  scrollToPlayhead,
  type TimelineLayout,
  timeAtOffset,
  type ZoomAnchor,
} from './scrollFollow'
import { coveredPart, seenPart } from './seenPart'
import type { TimelineZoom } from './timelineZoom'

const PLAYING_MARGIN_PX = 16

/** The notch of a mouse wheel counts as many turns of a touchpad. */
const LARGEST_TURN = 25

interface ScrollFollowProps {
  scrollRef: RefObject<HTMLElement | null>
  /** Inside it, as wide as the whole duration. */
  boxRef: RefObject<HTMLElement | null>
  videoRef: PlayerRef
  duration: number
  zoom: TimelineZoom
}

/**
 * Keeps the view in its place while the zoom changes, has it follow what plays until the user
 * scrolls away, and lets the wheel scroll and zoom. What it returns is for `onScroll`.
 */
export function useTimelineScrollFollow(props: ScrollFollowProps): () => void {
  const { scrollRef, boxRef, videoRef, duration, zoom } = props
  const scrolled = useRef(0) // the browser forgets it where a zoom makes the timeline shorter
  const scrolledByItself = useRef(0)
  const isDetached = useRef(false)
  const pointerAnchor = useRef<ZoomAnchor>(null)
  const drawnZoom = useRef(zoom.zoom)

  /** Without what lies over the timeline at its left. */
  function layout(): TimelineLayout {
    const [scroller, box] = [scrollRef.current, boxRef.current]
    const covered = scroller ? coveredPart(scroller).left : 0
    return {
      left: (box?.offsetLeft ?? 0) - covered,
      width: box?.offsetWidth ?? 0,
      scrolled: scroller?.scrollLeft ?? 0,
      windowWidth: (scroller?.clientWidth ?? 0) - covered,
    }
  }

  function scrollTo(position: number) {
    const scroller = scrollRef.current
    if (!scroller) return
    scroller.scrollLeft = position
    scrolled.current = scrolledByItself.current = scroller.scrollLeft
  }

  useLayoutEffect(() => {
    const before = drawnZoom.current
    drawnZoom.current = zoom.zoom
    if (before === zoom.zoom || !(duration > 0)) return
    const now = layout()
    const width = (now.width * before) / zoom.zoom
    const old = { ...now, width, scrolled: scrolled.current }
    const playhead = videoRef.current ? timeOf(videoRef.current) : 0
    const anchor = pointerAnchor.current ?? restingAnchor(playhead, duration, old)
    scrollTo(scrollToAnchor(anchor, duration, now))
  })

  const follow = useEffectEvent((player: Player) => {
    if (!(duration > 0)) return
    const margin = player.paused ? 0 : PLAYING_MARGIN_PX
    const position = scrollToPlayhead(timeOf(player), duration, layout(), margin)
    if (position === null) isDetached.current = false
    else if (!isDetached.current) scrollTo(position)
  })

  useEffect(() => {
    const player = videoRef.current
    if (!player) return
    const attach = () => {
      isDetached.current = false
    }
    player.addEventListener('play', attach)
    player.addEventListener('seeking', attach)
    const stop = onEachFrame(player, () => follow(player))
    return () => {
      stop()
      player.removeEventListener('play', attach)
      player.removeEventListener('seeking', attach)
    }
  }, [videoRef])

  const onWheel = useEffectEvent((event: WheelEvent) => {
    const scroller = scrollRef.current
    if (!scroller) return
    if (event.ctrlKey || event.metaKey) {
      event.preventDefault()
      const offset = event.clientX - seenPart(scroller).left
      const time = timeAtOffset(offset, duration, layout())
      pointerAnchor.current = { time, offset }
      // At once, so that the wheel's next turn goes on from there.
      const turn = Math.min(Math.max(event.deltaY, -LARGEST_TURN), LARGEST_TURN)
      flushSync(() => zoom.set(zoom.zoom * Math.exp(-turn * 0.01)))
      pointerAnchor.current = null
    } else if (
      Math.abs(event.deltaY) > Math.abs(event.deltaX) &&
      scroller.scrollWidth > scroller.clientWidth &&
      !scrollsDownAt(event.clientY, scroller)
    ) {
      event.preventDefault()
      scroller.scrollLeft += event.deltaY
    }
  })

  useEffect(() => {
    const scroller = scrollRef.current
    const listener = (event: WheelEvent) => onWheel(event)
    // A passive one couldn't keep the page from scrolling or zooming as well.
    scroller?.addEventListener('wheel', listener, { passive: false })
    return () => scroller?.removeEventListener('wheel', listener)
  }, [scrollRef])

  return () => {
    scrolled.current = scrollRef.current?.scrollLeft ?? 0
    if (Math.abs(scrolled.current - scrolledByItself.current) > 1) isDetached.current = true
  }
}

/** Whether the wheel leads through the lanes there, as it does below what sticks to their top. */
const scrollsDownAt = (clientY: number, scroller: HTMLElement) =>
  getComputedStyle(scroller).overflowY !== 'hidden' &&
  scroller.scrollHeight > scroller.clientHeight &&
  clientY >= seenPart(scroller).top

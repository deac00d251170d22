import {
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useEffectEvent,
  useRef,
} from 'react'
import { useTranslation } from 'react-i18next'
import { DEFAULT_FPS } from '../../common/media'
import { onEachFrame, type PlayerRef, timeOf } from './player'
import { formatClock, formatTimecode, parseTimecode } from './times'
import { usePlayerTime } from './usePlayerTime'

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

interface TimelinePlayheadProps {
  videoRef: PlayerRef
  duration: number
  /** Has the keyboard move it too. */
  keys?: PlayheadKeys
}

/** Lies over the whole height of its positioned parent. */
export function TimelinePlayhead({ videoRef, duration, keys }: TimelinePlayheadProps) {
  const marker = useRef<HTMLDivElement>(null)
  usePlayheadPosition(marker, videoRef, duration)
  const head = (
    <svg aria-hidden viewBox="0 0 12 16" className="h-4 w-3 shrink-0 fill-current">
      <path d="M1 0h10a1 1 0 0 1 1 1v8l-6 7-6-7V1a1 1 0 0 1 1-1z" />
    </svg>
  )
  return (
    <div
      ref={marker}
      data-slot="timeline-playhead"
      className="pointer-events-none absolute inset-y-0 z-10 flex w-3 -translate-x-1/2 flex-col items-center text-red-500"
    >
      {keys ? (
        <PlayheadSlider videoRef={videoRef} {...keys}>
          {head}
        </PlayheadSlider>
      ) : (
        head
      )}
      <div className="grow border-current border-l forced-colors:outline forced-colors:outline-[Canvas]" />
    </div>
  )
}

interface PlayheadKeys {
  /** Where the video ends, in seconds. */
  end: number
  onSeek(sec: number): void
}

interface PlayheadSliderProps extends PlayheadKeys {
  videoRef: PlayerRef
  children: ReactNode
}

/** How many frames these keys lead on; with Shift, the arrows lead on by a second. */
const STEPS: Record<string, number> = {
  ArrowLeft: -1,
  ArrowDown: -1,
  ArrowRight: 1,
  ArrowUp: 1,
  PageDown: -DEFAULT_FPS,
  PageUp: DEFAULT_FPS,
  Home: Number.NEGATIVE_INFINITY,
  End: Number.POSITIVE_INFINITY,
}

function PlayheadSlider({ videoRef, end, onSeek, children }: PlayheadSliderProps) {
  const { t } = useTranslation()
  const time = usePlayerTime(videoRef, (sec) =>
    // Whoever only hears of it isn't told every moment while the video plays.
    videoRef.current?.paused ? formatTimecode(sec) : formatClock(sec),
  )
  function onKeyDown(event: KeyboardEvent) {
    const step = STEPS[event.key]
    if (!step || !videoRef.current) return
    event.preventDefault()
    const frames = event.shiftKey && Math.abs(step) === 1 ? step * DEFAULT_FPS : step
    const frame = Math.round(timeOf(videoRef.current) * DEFAULT_FPS) + frames
    onSeek(Math.min(Math.max(frame / DEFAULT_FPS, 0), end))
  }
  return (
    <div
      role="slider"
      tabIndex={0}
      aria-label={t('videoEditor.timeline.playhead')}
      aria-valuemin={0}
      aria-valuemax={end}
      aria-valuenow={parseTimecode(time) ?? 0}
      aria-valuetext={time}
      className="focus-ring sticky top-0 rounded-sm"
      onKeyDown={onKeyDown}
    >
      {children}
    </div>
  )
}

import type { PointerEvent, RefObject } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../../../../kit/cn'
import { useTimelinePart } from '../../../../timeline/TimelineViewport'
import { useDragged } from '../../../../timeline/useDragged'
import { timeAt, useTimelineDrag } from '../../../../timeline/useTimelineDrag'
import {
  type ClipPart,
  type ClipTimes,
  dragClip,
  type TextClip,
  type TextLane,
} from '../../clips/textClip'
import { useClipSelection } from './clipSelection'
import { LANE_COLORS } from './lanes'
import { useTextClips } from './useTextClips'

interface TextLaneTrackProps {
  lane: TextLane
  /** Of the video, in seconds. */
  duration: number
  boxRef: RefObject<Element | null>
  disabled: boolean
  onSeek(sec: number): void
}

interface LaneDrag {
  clip: TextClip
  part: ClipPart
  /** The time at which it began. */
  anchor: number
  /** Null until the pointer has moved. */
  times: ClipTimes | null
}

/** When the texts of a lane are seen; the user moves them, or one of their ends. */
export function TextLaneTrack({ lane, duration, boxRef, disabled, onSeek }: TextLaneTrackProps) {
  const { t } = useTranslation()
  const { clips, changeClip } = useTextClips()
  const { clipId, pickClip } = useClipSelection()
  const part = useTimelinePart()
  const { shown, latest, show } = useDragged<LaneDrag>()
  const timesOf = (clip: TextClip) => (shown?.clip.id === clip.id && shown.times) || clip

  const { onPointerDown, ...handlers } = useTimelineDrag(
    (clientX) => {
      if (!latest.current) return
      const { clip, part, anchor } = latest.current
      const by = timeAt(clientX, boxRef.current, duration) - anchor
      show({ ...latest.current, times: dragClip(clips, clip, { part, by, duration }) })
    },
    () => {
      const { clip, times } = latest.current ?? {}
      show(null)
      if (clip && times) changeClip(clip.id, times)
    },
  )
  function begin(event: PointerEvent<HTMLElement>) {
    if (event.button !== 0) return
    const anchor = timeAt(event.clientX, boxRef.current, duration)
    const { dataset } = event.target as HTMLElement
    const clip = clips.find(({ id }) => id === dataset.clip)
    if (!clip) return onSeek(anchor)
    pickClip(clip.id)
    if (disabled) return
    onPointerDown(event)
    show({ clip, part: (dataset.part as ClipPart | undefined) ?? 'move', anchor, times: null })
  }

  return (
    <div
      data-slot="text-lane"
      className="relative h-full touch-none overflow-clip rounded-md bg-muted"
      onPointerDown={begin}
      {...handlers}
    >
      {clips.map((clip) => {
        const { startSec, endSec } = timesOf(clip)
        if (clip.lane !== lane || endSec < part.from || startSec > part.to) return null
        const left = (startSec / duration) * 100
        const colors = LANE_COLORS[lane]
        return (
          <div
            key={clip.id}
            data-clip={clip.id}
            className={cn(
              'absolute inset-y-0 flex min-w-1 cursor-grab items-center overflow-clip rounded-md border',
              clip.id === clipId ? colors.selected : colors.block,
              disabled && 'opacity-60',
            )}
            style={{
              left: `${left}%`,
              width: `${Math.min(((endSec - startSec) / duration) * 100, 100 - left)}%`,
            }}
          >
            <span
              className={cn(
                'pointer-events-none sticky left-2 truncate px-2.5 text-xs',
                !clip.text && 'text-muted-foreground',
              )}
            >
              {clip.text || t('titleWorkflow.texts.newText')}
            </span>
            <div data-clip={clip.id} data-part="start" className={`${GRIP} left-0`} />
            <div data-clip={clip.id} data-part="end" className={`${GRIP} right-0`} />
          </div>
        )
      })}
    </div>
  )
}

const GRIP = 'absolute inset-y-0 w-2 max-w-1/4 cursor-ew-resize'

import { memo, type PointerEvent, type RefObject } from 'react'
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
      className="relative h-full touch-none overflow-clip rounded-md bg-foreground/5"
      onPointerDown={begin}
      {...handlers}
    >
      {clips.map((clip) => {
        const { startSec: start, endSec } = timesOf(clip)
        // What comes after the end of a video that has become shorter can be dragged back into it.
        const startSec = Math.min(start, duration * 0.99)
        if (clip.lane !== lane || endSec < part.from || startSec > part.to) return null
        const left = (startSec / duration) * 100
        return (
          <ClipBlock
            key={clip.id}
            clip={clip}
            isSelected={clip.id === clipId}
            disabled={disabled}
            left={left}
            width={Math.min(((endSec - startSec) / duration) * 100, 100 - left)}
          />
        )
      })}
    </div>
  )
}

interface ClipBlockProps {
  clip: TextClip
  isSelected: boolean
  disabled: boolean
  /** Both in percent of the lane. */
  left: number
  width: number
}

/** One of many: it is drawn anew only when it has changed. */
const ClipBlock = memo(function ClipBlock({
  clip,
  isSelected,
  disabled,
  ...place
}: ClipBlockProps) {
  const { t } = useTranslation()
  const colors = LANE_COLORS[clip.lane]
  return (
    <div
      data-clip={clip.id}
      className={cn(
        'absolute inset-y-0 flex min-w-1 cursor-grab items-center overflow-clip rounded-md border',
        isSelected ? colors.selected : colors.block,
        disabled && 'opacity-60',
      )}
      style={{ left: `${place.left}%`, width: `${place.width}%` }}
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
})

const GRIP = 'absolute inset-y-0 w-2 max-w-1/4 cursor-ew-resize'

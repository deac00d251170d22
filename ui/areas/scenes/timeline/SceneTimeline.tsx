/*
 * Lays out the zoom controls, ruler, track and playhead of one video in a common viewport. A
 * single box element is shared by the viewport, the ruler's scrubbing and the track, so pointer
 * positions are turned into seconds by the same measure everywhere.
 */
import { type ReactNode, useRef } from 'react'
import type { PlayerRef } from '../../../timeline/player'
import { TimelinePlayhead } from '../../../timeline/TimelinePlayhead'
import { TimelineRuler } from '../../../timeline/TimelineRuler'
import { TimelineViewport } from '../../../timeline/TimelineViewport'
import { useTimelineZoom } from '../../../timeline/timelineZoom'
import { useScrubDrag } from '../../../timeline/useTimelineDrag'
import { ZoomControls } from '../../../timeline/ZoomControls'
import { SceneTrack, type SceneTrackProps } from './SceneTrack'

/**
 * The box is left out because the timeline makes it itself and hands it to the track.
 */
interface SceneTimelineProps extends Omit<SceneTrackProps, 'boxRef'> {
  /** It must be there when the timeline is drawn first. */
  videoRef: PlayerRef
  /** Stands beside the zoom. */
  children?: ReactNode
}

/** Shows and moves the parts of a video. */
export function SceneTimeline({ children, ...props }: SceneTimelineProps) {
  const { duration, videoRef, onSeek } = props
  const box = useRef<HTMLDivElement>(null)
  const zoom = useTimelineZoom(duration)
  // Goes on the ruler only. The track handles its own presses, since there a press may also take
  // hold of a boundary.
  const scrub = useScrubDrag(onSeek, box, duration)
  return (
    <div data-slot="scene-timeline" className="grid grid-cols-1 gap-1">
      <div className="flex items-center justify-end gap-3">
        {children}
        <ZoomControls zoom={zoom} />
      </div>
      <TimelineViewport zoom={zoom} boxRef={box} videoRef={videoRef} duration={duration}>
        <div className="relative h-7 cursor-pointer touch-none" {...scrub}>
          <TimelineRuler duration={duration} zoom={zoom.zoom} />
        </div>
        <SceneTrack {...props} boxRef={box} />
        <TimelinePlayhead videoRef={videoRef} duration={duration} />
      </TimelineViewport>
    </div>
  )
}

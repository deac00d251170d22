import { useAtom } from '@xstate/store-react'
import { useRef, useState } from 'react'
import { useWork } from '../../../project/work'
import { TimelinePlayhead } from '../../../timeline/TimelinePlayhead'
import { TimelineRuler } from '../../../timeline/TimelineRuler'
import { TimelineViewport } from '../../../timeline/TimelineViewport'
import { useTimelineScale } from '../../../timeline/timelineZoom'
import { timelineEndSec } from '../document/clipTimes'
import { hasLargeLanes } from '../work/editorView'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { TimelineLanes } from './TimelineLanes'
import { TimelineToolbar } from './TimelineToolbar'
import { TrackHeader } from './TrackHeader'
import { useScrub } from './useScrub'

const HEADER_WIDTH = 150
const RULER_HEIGHT = 28
/** As many labels as a window of this width has. */
const RULER_WINDOW_PX = 768

/** When everything in the video is seen and heard. */
export function TimelineView() {
  const { clock } = useWork(editorWork)
  const tracks = useEditorDocument((document) => document.tracks)
  const end = useEditorDocument(({ clips }) => timelineEndSec(clips))
  const [windowWidth, setWindowWidth] = useState(0)
  const [isHeld, setHeld] = useState(false)
  const { zoom, duration, length } = useTimelineScale(end, windowWidth, isHeld)
  const box = useRef<HTMLDivElement>(null)
  const scrub = useScrub(box, duration)
  const laneHeight = useAtom(hasLargeLanes) ? 84 : 56
  return (
    <>
      <TimelineToolbar zoom={zoom} />
      <TimelineViewport
        zoom={zoom}
        boxRef={box}
        videoRef={clock.ref}
        duration={duration}
        lanes={{
          ...{ length, onWindowWidth: setWindowWidth },
          namesWidth: HEADER_WIDTH,
          topHeight: RULER_HEIGHT,
          names: (
            <div className="border-e bg-background">
              <div
                className="sticky top-0 z-1 border-b bg-background"
                style={{ height: RULER_HEIGHT }}
              />
              {tracks.map((track, index) => (
                <TrackHeader
                  key={track.id}
                  track={track}
                  isFirst={index === 0}
                  isLast={index === tracks.length - 1}
                  height={laneHeight}
                />
              ))}
            </div>
          ),
        }}
      >
        <div
          className="sticky top-0 z-10 cursor-pointer touch-none border-b bg-background"
          style={{ height: RULER_HEIGHT }}
          {...scrub}
        >
          <TimelineRuler duration={duration} zoom={(duration * zoom.zoom) / RULER_WINDOW_PX} />
        </div>
        <TimelineLanes
          boxRef={box}
          duration={duration}
          pxPerSecond={zoom.zoom}
          length={length}
          laneHeight={laneHeight}
          onHold={setHeld}
        />
        <TimelinePlayhead videoRef={clock.ref} duration={duration} />
      </TimelineViewport>
    </>
  )
}

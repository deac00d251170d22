/*
 * Puts the toolbar, track names, ruler, lanes and playhead together around one scale. The end of
 * the clips, the window's width and whether a clip is held go into the scale, which gives back the
 * zoom, duration and length that the parts draw with. `places` bundles these with the box, so that
 * scrubbing, dragging and dropping all turn pointer positions into times and tracks in the same
 * way.
 */
import { useAtom } from '@xstate/store-react'
import { useRef, useState } from 'react'
import { useWork } from '../../../project/work'
import { TimelinePlayhead } from '../../../timeline/TimelinePlayhead'
import { TimelineRuler } from '../../../timeline/TimelineRuler'
import { TimelineViewport } from '../../../timeline/TimelineViewport'
import { useTimelineScale } from '../../../timeline/timelineZoom'
import { timelineEndSec } from '../document/clipTimes'
import { videoEndSec } from '../document/shownClips'
import { hasLargeLanes } from '../work/editorView'
import { editorWork, useEditorDocument } from '../work/editorWork'
import { TimelineLanes } from './TimelineLanes'
import { TimelineToolbar } from './TimelineToolbar'
import { TrackHeader } from './TrackHeader'
import type { TimelinePlaces } from './timelinePlaces'
import { useScrub, useSeek } from './useScrub'
import { useShowAddedClip } from './useShowAddedClip'

// In pixels.
const HEADER_WIDTH = 150
const RULER_HEIGHT = 28
const LANE_HEIGHT = { usual: 56, large: 84 }
/** The ruler has as many labels as a window of this width. */
const RULER_WINDOW = 768

/** When everything in the video is seen and heard. */
export function TimelineView() {
  const { clock } = useWork(editorWork)
  const tracks = useEditorDocument((document) => document.tracks)
  const end = useEditorDocument(({ clips }) => timelineEndSec(clips))
  // The names, the lanes and `trackAt` must all use this one height, or names would stand beside
  // the wrong lanes and drops would miss theirs.
  const laneHeight = LANE_HEIGHT[useAtom(hasLargeLanes) ? 'large' : 'usual']
  // Zero until the viewport has reported its width for the first time.
  const [windowWidth, setWindowWidth] = useState(0)
  const [isHeld, setHeld] = useState(false)
  const { zoom, duration, length } = useTimelineScale(end, windowWidth, isHeld)
  const box = useRef<HTMLDivElement>(null)
  const places: TimelinePlaces = {
    boxRef: box,
    duration,
    pxPerSecond: zoom.zoom,
    // With lanes of 56 pixels and the box's top at 100, the first lane starts at 128, so 250 gives
    // index 2, the third track. Above the first lane or below the last one, the nearest track is
    // taken; without tracks the result is undefined.
    trackAt(clientY) {
      const top = (box.current?.getBoundingClientRect().top ?? 0) + RULER_HEIGHT
      const index = Math.floor((clientY - top) / laneHeight)
      return tracks[Math.min(Math.max(index, 0), tracks.length - 1)]?.id
    },
  }
  const scrub = useScrub(places)
  // This end comes from `videoEndSec`, apart from the one of `timelineEndSec` that sets the scale
  // above.
  const keys = { end: useEditorDocument(videoEndSec), onSeek: useSeek() }
  useShowAddedClip(places)

  const names = (
    <div className="border-e bg-background">
      <div className="sticky top-0 z-1 border-b bg-background" style={{ height: RULER_HEIGHT }} />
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
  )
  return (
    <>
      <TimelineToolbar zoom={zoom} />
      <TimelineViewport
        zoom={zoom}
        boxRef={box}
        videoRef={clock.ref}
        duration={duration}
        lanes={{
          names,
          namesWidth: HEADER_WIDTH,
          topHeight: RULER_HEIGHT,
          length,
          onWindowWidth: setWindowWidth,
        }}
      >
        <div
          className="sticky top-0 z-10 shrink-0 cursor-pointer touch-none border-b bg-background"
          style={{ height: RULER_HEIGHT }}
          {...scrub}
        >
          <TimelineRuler duration={duration} zoom={(duration * zoom.zoom) / RULER_WINDOW} />
        </div>
        <TimelineLanes places={places} length={length} laneHeight={laneHeight} onHold={setHeld} />
        <TimelinePlayhead videoRef={clock.ref} duration={duration} keys={keys} />
      </TimelineViewport>
    </>
  )
}

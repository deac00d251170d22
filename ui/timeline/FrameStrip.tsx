import { memo } from 'react'
import { useVideoFrames, type WantedFrames } from '../media/videoFrames'
import { useTimelinePart } from './TimelineViewport'

/** What of a film lies on a timeline, in seconds. */
export interface PlayedPart {
  /** Where on the timeline it begins. */
  startSec: number
  /** Of the film, as is `outSec`. */
  inSec: number
  outSec: number
  speed: number
  /** It ends with what comes first in the film. */
  reverse?: boolean
}

export const wholeFilm = (duration: number): PlayedPart => ({
  startSec: 0,
  inSec: 0,
  outSec: duration,
  speed: 1,
})

interface FrameStripProps {
  path: string
  /** Of the video as it is shown, in pixels; 0 until it is known. */
  size: { width: number; height: number }
  part: PlayedPart
  /** In pixels. */
  height: number
}

/** In pixels, also of a film that is hardly wider than a line. */
const NARROWEST = 8

/** So many pictures come and go together, for there may be a thousand while the user zooms. */
const GROUP = 16

/** The pictures of a video along its timeline. They are made for the part that the user looks at. */
export function FrameStrip({ path, size, part, height }: FrameStripProps) {
  const { inSec, outSec, reverse = false } = part
  const width = size.height > 0 ? Math.max((size.width / size.height) * height, NARROWEST) : 0
  const { from, to, seen, pxPerSecond } = useFilmPart(part)
  const isKnown = width > 0 && pxPerSecond > 0
  // Only steps of these lengths, so that pictures keep their places while the user zooms.
  const longest = Math.min(width / pxPerSecond, (outSec - inSec) / 2)
  const step = isKnown ? 2 ** Math.floor(Math.log2(longest)) : 1
  const groupOf = (sec: number) => Math.floor(sec / step / GROUP) * GROUP
  const first = isKnown ? Math.max(groupOf(from), Math.floor(inSec / step)) : 0
  const end = isKnown ? Math.min(groupOf(to) + GROUP, Math.ceil(outSec / step)) : 0
  return (
    <div data-slot="frame-strip" className="relative overflow-hidden bg-muted" style={{ height }}>
      <Frames
        path={path}
        step={step}
        first={first}
        end={end}
        inSec={inSec}
        outSec={outSec}
        reverse={reverse}
        seen={groupOf(seen)}
      />
    </div>
  )
}

interface FramesProps extends WantedFrames, Omit<PlayedPart, 'startSec' | 'speed'> {
  path: string
}

const Frames = memo(function Frames({ path, inSec, outSec, reverse, ...wanted }: FramesProps) {
  const { step, first } = wanted
  const length = outSec - inSec
  return useVideoFrames(path, wanted).map((picture, offset) => {
    const index = first + offset
    const before = reverse ? outSec - (index + 1) * step : index * step - inSec
    return (
      picture && (
        <img
          key={index}
          src={picture}
          alt=""
          draggable={false}
          decoding="async"
          className="absolute inset-y-0 h-full object-cover"
          style={{
            left: `${(before / length) * 100}%`,
            width: `calc(${(step / length) * 100}% + 0.5px)`, // no seams between them
          }}
        />
      )
    )
  })
})

/** What is worth drawing of the film, in its own seconds. */
function useFilmPart({ startSec, inSec, outSec, speed, reverse }: PlayedPart) {
  const near = useTimelinePart()
  const filmTime = (sec: number) => {
    const played = (sec - startSec) * speed
    return Math.min(Math.max(reverse ? outSec - played : inSec + played, inSec), outSec)
  }
  const ends = [filmTime(near.from), filmTime(near.to)]
  return {
    from: Math.min(...ends),
    to: Math.max(...ends),
    /** Here the user's view begins. */
    seen: filmTime(near.from + (near.to - near.from) / 5),
    pxPerSecond: near.pxPerSecond / speed,
  }
}

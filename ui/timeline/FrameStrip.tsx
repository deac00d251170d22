import { useVideoFrames } from '../media/videoFrames'
import { useTimelinePart } from './TimelineViewport'

interface FrameStripProps {
  path: string
  /** Of the video as it is shown, in pixels; 0 until it is known. */
  size: { width: number; height: number }
  duration: number
  /** In pixels. */
  height: number
}

/** The pictures of a video along its timeline. They are made for the part that the user looks at. */
export function FrameStrip({ path, size, duration, height }: FrameStripProps) {
  const { from, to, pxPerSecond } = useTimelinePart()
  const width = size.height > 0 ? (size.width / size.height) * height : 0
  const isKnown = width > 0 && pxPerSecond > 0
  // Only steps of these lengths, so that pictures keep their places while the user zooms.
  const step = isKnown ? 2 ** Math.floor(Math.log2(width / pxPerSecond)) : 1
  const first = isKnown ? Math.max(0, Math.floor(from / step)) : 0
  const end = isKnown ? Math.ceil(Math.min(to, duration) / step) : 0
  const seen = Math.floor((from + (to - from) / 5) / step)
  const pictureAt = useVideoFrames(path, { step, first, end, seen })
  return (
    <div data-slot="frame-strip" className="relative overflow-hidden bg-muted" style={{ height }}>
      {Array.from({ length: end - first }, (_, offset) => first + offset).map((index) => {
        const picture = pictureAt(index)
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
                left: `${((index * step) / duration) * 100}%`,
                width: `calc(${(step / duration) * 100}% + 0.5px)`, // no seams between them
              }}
            />
          )
        )
      })}
    </div>
  )
}

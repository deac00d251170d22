import { DEFAULT_FPS } from '../media'

/** A clip as far as it tells when it is seen. */
interface Timed {
  startSec: number
  durationSec: number
}

/** Some frames of the video: the first, and the one after the last. */
export interface FrameSpan {
  first: number
  end: number
}

/** The frame that is on at a second of the timeline. */
export const frameAt = (sec: number, fps = DEFAULT_FPS): number => Math.round(sec * fps)

/** In which frames a clip is on. Two that touch never leave one out. */
export const framesOf = ({ startSec, durationSec }: Timed, fps = DEFAULT_FPS): FrameSpan => ({
  first: frameAt(startSec, fps),
  end: frameAt(startSec + durationSec, fps),
})

interface Played extends Timed {
  inSec: number
  speed: number
  reverse?: boolean
  freeze?: { sourceSec: number }
}

/** Which second of its file a clip shows in a frame of the video: what is on in the middle of that. */
export function pictureSecAt(clip: Played, frame: number): number {
  const half = 0.5 / DEFAULT_FPS
  if (clip.freeze) return clip.freeze.sourceSec + half
  const { first, end } = framesOf(clip)
  const played = clip.reverse ? end - 1 - frame : frame - first
  return clip.inSec + (played / DEFAULT_FPS + half) * clip.speed
}

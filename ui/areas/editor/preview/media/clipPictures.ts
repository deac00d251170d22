import { type InputVideoTrack, type VideoSample, VideoSampleSink } from 'mediabunny'
import type { EditorClip } from '../../../../../common/editor'
import { framesOf, pictureSecAt } from '../../../../../common/editor/frames'
import type { Film } from './films'
import { type PictureSize, shrinkPicture } from './shrinkPicture'

/** In seconds. As in the exported file, a picture that begins in the middle of a frame is shown in it. */
const TO_ONE_SIDE = 1e-5

/** A second of a film on its own clock. Nothing else is shown before its first picture. */
const clockOf = async ({ start }: Film, track: InputVideoTrack) => {
  const first = await track.getFirstTimestamp()
  return (sec: number) => Math.max(first, start + sec + TO_ONE_SIDE)
}

interface StillPicture {
  picture: ImageBitmap
  /** The seconds of its film between which it is shown. */
  from: number
  to: number
}

/** What a film shows at a second; null where it has no picture. */
export async function findPicture(
  film: Film,
  sec: number,
  size: PictureSize,
): Promise<StillPicture | null> {
  const { picture: track } = film
  if (!track) return null
  const timeOf = await clockOf(film, track)
  const found = await new VideoSampleSink(track).getSample(timeOf(sec)).catch((error) => {
    film.tellFailure(error)
    throw error
  })
  if (!found) return null
  const from = sec + found.timestamp - timeOf(sec)
  const to = from + found.duration
  return { picture: await shrinkPicture(found, size), from: Math.min(sec, from), to }
}

/** So many pictures are read ahead, for the computer may be busy with other things meanwhile. */
const AHEAD = 20
/** On a slow computer, a picture may stay for so many frames more, before the sound has to wait. */
const LINGERING = 3
/** So many are made smaller while the next ones are decoded. */
const AT_ONCE = 3
/** Backwards they are had in groups, since each needs those before it. */
const GROUP = 30

interface FramePicture {
  frame: number
  /** Null before the film has one. */
  picture: ImageBitmap | null
}

/** Each takes a megabyte. */
const closePicture = (own?: FramePicture) => own?.picture?.close()

/** What a clip shows in its frames, from one on. Those that come too late are left out. */
async function* playedPictures(
  film: Film,
  clip: EditorClip,
  from: number,
  size: PictureSize,
  isLate: (frame: number) => boolean,
): AsyncGenerator<FramePicture, void> {
  const { picture: track } = film
  if (!track) return
  const { end } = framesOf(clip)
  const timeOf = await clockOf(film, track)
  const sink = new VideoSampleSink(track)

  async function shrink(frame: number, sample: VideoSample | null): Promise<FramePicture> {
    return { frame, picture: sample && (await shrinkPicture(sample, size)) }
  }
  async function* picturesIn(frames: number[]) {
    const times = frames.map((frame) => timeOf(pictureSecAt(clip, frame)))
    const coming: Promise<FramePicture>[] = []
    const next = () => coming.shift() as Promise<FramePicture>
    let at = 0
    try {
      for await (const sample of sink.samplesAtTimestamps(times)) {
        const frame = frames[at++] as number
        if (isLate(frame)) sample?.close()
        else coming.push(shrink(frame, sample))
        if (coming.length === AT_ONCE) yield next()
      }
      while (coming.length > 0) yield next()
    } finally {
      for (const unseen of coming) unseen.then(closePicture, () => {})
    }
  }
  const group = clip.reverse ? GROUP : end - from
  for (let first = from; first < end; first += group) {
    const frames = Array.from({ length: Math.min(group, end - first) }, (_, at) => first + at)
    if (clip.reverse) yield* await backwards(picturesIn(frames.reverse()))
    else yield* picturesIn(frames)
  }
}

async function backwards<Item>(items: AsyncGenerator<Item>): Promise<Item[]> {
  const all: Item[] = []
  for await (const item of items) all.unshift(item)
  return all
}

export interface PictureReader {
  /** That of this frame or just before it, or undefined until it is there. Earlier ones can't be had any more. */
  take(frame: number): ImageBitmap | null | undefined
  close(): void
}

/** Reads the pictures of a clip ahead, from a frame on. */
export function readPictures(
  film: Film,
  clip: EditorClip,
  from: number,
  size: PictureSize,
): PictureReader {
  const most = clip.reverse ? GROUP : AHEAD
  const ready: FramePicture[] = []
  let shown: FramePicture | undefined
  let wanted = from
  let isOver = false
  let goOn = () => {}

  const isLate = (frame: number) => frame < wanted

  async function read() {
    for await (const next of playedPictures(film, clip, from, size, isLate)) {
      if (isOver) return closePicture(next)
      ready.push(next)
      while (ready.length >= most && !isOver) {
        await new Promise<void>((resolve) => {
          goOn = resolve
        })
      }
    }
  }
  const end = () => {
    isOver = true
  }
  read().catch(film.tellFailure).then(end) // where a film is damaged, what was shown last stays

  return {
    take(frame) {
      wanted = frame
      while (ready[0] && ready[0].frame <= frame) {
        closePicture(shown)
        shown = ready.shift()
      }
      goOn()
      const isThere = isOver || (shown !== undefined && shown.frame >= frame - LINGERING)
      return isThere ? (shown?.picture ?? null) : undefined
    },
    close() {
      end()
      goOn()
      for (const own of [...ready, shown]) closePicture(own)
    },
  }
}

import { CanvasSink, type InputVideoTrack, type WrappedCanvas } from 'mediabunny'
import type { EditorClip } from '../../../../../common/editor'
import { framesOf, pictureSecAt } from '../../../../../common/editor/frames'
import type { Film } from './films'

/** What is drawn of a clip, in the size that is needed for it. */
export interface Picture {
  image: CanvasImageSource
  width: number
  height: number
}

export interface PictureSize {
  width: number
  height: number
}

/** In seconds. As in the exported file, a picture that begins in the middle of a frame is shown in it. */
const TO_ONE_SIDE = 1e-5

const sinkOf = async (track: InputVideoTrack, size: PictureSize, poolSize?: number) =>
  new CanvasSink(track, {
    ...{ ...size, fit: 'fill', poolSize },
    alpha: await track.canBeTransparent(),
  })

/** A second of a film on its own clock. Nothing else is shown before its first picture. */
const clockOf = async ({ start }: Film, track: InputVideoTrack) => {
  const first = await track.getFirstTimestamp()
  return (sec: number) => Math.max(first, start + sec + TO_ONE_SIDE)
}

const pictureOf = ({ canvas }: WrappedCanvas): Picture => ({
  ...{ image: canvas, width: canvas.width, height: canvas.height },
})

interface StillPicture extends Picture {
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
  const found = await (await sinkOf(track, size)).getCanvas(timeOf(sec))
  if (!found) return null
  const from = sec + found.timestamp - timeOf(sec)
  return { ...pictureOf(found), from: Math.min(sec, from), to: from + found.duration }
}

/** So many pictures are read ahead. */
const AHEAD = 8
/** Backwards they are had in groups, since each needs those before it. */
const GROUP = 30

type Frames = AsyncGenerator<{ frame: number; picture: Picture | null }, void>

/** What a clip shows in its frames, from one on. */
async function* playedPictures(
  film: Film,
  clip: EditorClip,
  from: number,
  size: PictureSize,
): Frames {
  const { picture: track } = film
  if (!track) return
  const { end } = framesOf(clip)
  const clock = await clockOf(film, track)
  const timeOf = (frame: number) => clock(pictureSecAt(clip, frame))
  const group = clip.reverse ? GROUP : end - from
  const sink = await sinkOf(track, size, 3 + (clip.reverse ? 2 * GROUP : AHEAD))
  for (let first = from; first < end; first += group) {
    const frames = Array.from({ length: Math.min(group, end - first) }, (_, at) => first + at)
    if (clip.reverse) yield* await backwards(picturesOf(sink, frames.reverse(), timeOf))
    else yield* picturesOf(sink, frames, timeOf)
  }
}

async function backwards<Item>(items: AsyncGenerator<Item>): Promise<Item[]> {
  const all: Item[] = []
  for await (const item of items) all.unshift(item)
  return all
}

async function* picturesOf(sink: CanvasSink, frames: number[], timeOf: (frame: number) => number) {
  let at = 0
  for await (const found of sink.canvasesAtTimestamps(frames.map(timeOf))) {
    yield { frame: frames[at++] as number, picture: found && pictureOf(found) }
  }
}

export interface PictureReader {
  /** That of this frame, or undefined until it is there. Those before it can't be had any more. */
  take(frame: number): Picture | null | undefined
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
  const ready: { frame: number; picture: Picture | null }[] = []
  let shown: { frame: number; picture: Picture | null } | undefined
  let isOver = false
  let goOn = () => {}

  async function read() {
    for await (const next of playedPictures(film, clip, from, size)) {
      if (isOver) return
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
  read().then(end, end) // where a film is damaged, what was shown last stays

  return {
    take(frame) {
      while (ready[0] && ready[0].frame <= frame) shown = ready.shift()
      goOn()
      return shown?.frame === frame || isOver ? (shown?.picture ?? null) : undefined
    },
    close() {
      end()
      goOn()
    },
  }
}

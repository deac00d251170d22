import type { VideoSample } from 'mediabunny'

/** In pixels. */
export interface PictureSize {
  width: number
  height: number
}

/** What the thread is told of a decoded picture, which is turned and mirrored as its file says. */
export interface LargePicture extends PictureSize, Pick<VideoSample, 'rotation' | 'flip'> {
  id: number
  frame: VideoFrame
}

export interface SmallPicture {
  id: number
  picture: ImageBitmap
}

const LONGEST_IDLE_MS = 10_000

/** One alone would be too slow on a computer without a graphics card that has other things to do. */
const THREADS = 2
let threads: Worker[] = []
let lastId = 0
let ending: ReturnType<typeof setTimeout> | undefined
const waiting = new Map<number, Waiting>()

interface Waiting {
  resolve(picture: ImageBitmap): void
  reject(error: Error): void
}

/** Brings a decoded picture to the size in which it is drawn, beside the page, and closes it. */
export function shrinkPicture(sample: VideoSample, size: PictureSize): Promise<ImageBitmap> {
  clearTimeout(ending)
  if (threads.length === 0) threads = Array.from({ length: THREADS }, startThread)
  const id = ++lastId
  const { rotation, flip } = sample
  const frame = sample.toVideoFrame()
  sample.close()
  threads[id % THREADS]?.postMessage(
    { id, frame, rotation, flip, ...size } satisfies LargePicture,
    [frame],
  )
  return new Promise((resolve, reject) => waiting.set(id, { resolve, reject }))
}

function startThread() {
  const started = new Worker(new URL('./shrinkWorker.ts', import.meta.url), { type: 'module' })
  started.onmessage = ({ data: { id, picture } }: MessageEvent<SmallPicture>) => {
    waiting.get(id)?.resolve(picture)
    waiting.delete(id)
    if (waiting.size === 0) ending = setTimeout(end, LONGEST_IDLE_MS)
  }
  started.onerror = ({ message }) => {
    for (const { reject } of waiting.values()) reject(new Error(message))
    waiting.clear()
    end()
  }
  return started
}

/** They would keep some of the last pictures. */
function end() {
  for (const thread of threads) thread.terminate()
  threads = []
}

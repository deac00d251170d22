import { invokeFsStat } from '../app/client/ipcClient'
import { mediaUrl } from '../kit/localFiles'

const THUMBNAIL_EDGE = 256
const THUMBNAIL_CACHE_SIZE = 256
const THUMBNAIL_CONCURRENCY = 3
/** Some files make a video element wait for ever. */
const PATIENCE_MS = 10_000

/** Pictures by modification time and path, the oldest first. */
const thumbnailCache = new Map<string, string>()

/** A picture of a local video, as a data URL. Whoever needs it no more lets the next one go ahead. */
export async function thumbnailOf(path: string, signal: AbortSignal): Promise<string> {
  const { mtime } = await invokeFsStat(path)
  const key = `${mtime} ${path}`
  const known = thumbnailCache.get(key)
  if (known) return known
  return inSlot(async () => {
    const picture = await makeVideoThumbnail(mediaUrl(path), signal)
    const [oldest] = thumbnailCache.keys()
    if (oldest && thumbnailCache.size >= THUMBNAIL_CACHE_SIZE) thumbnailCache.delete(oldest)
    thumbnailCache.set(key, picture)
    return picture
  })
}

let takenSlots = 0
const waiting: (() => void)[] = []

/** Decoding is hard work, so only a few videos are read at a time, in the order of their requests. */
async function inSlot<Result>(work: () => Promise<Result>): Promise<Result> {
  if (takenSlots < THUMBNAIL_CONCURRENCY) takenSlots++
  else await new Promise<void>((resolve) => waiting.push(resolve))
  try {
    return await work()
  } finally {
    const next = waiting.shift()
    if (next) next()
    else takenSlots--
  }
}

export async function makeVideoThumbnail(url: string, signal: AbortSignal): Promise<string> {
  signal.throwIfAborted()
  const video = document.createElement('video')
  const canGoOn = until(video, AbortSignal.any([signal, AbortSignal.timeout(PATIENCE_MS)]))
  try {
    video.muted = true
    video.preload = 'auto'
    video.src = url
    await canGoOn('loadeddata')
    video.currentTime = frameTime(video.duration)
    await canGoOn('seeked')
    return drawFrame(video)
  } finally {
    // Otherwise it keeps its decoder, and its connection to the host.
    video.removeAttribute('src')
    video.load()
  }
}

const until = (video: HTMLVideoElement, signal: AbortSignal) => (event: string) =>
  new Promise<void>((resolve, reject) => {
    video.addEventListener(event, () => resolve(), { once: true })
    video.addEventListener('error', () => reject(video.error), { once: true })
    signal.addEventListener('abort', () => reject(signal.reason), { once: true })
  })

/** Just behind the start, where many clips are still black. */
function frameTime(duration: number) {
  const time = Math.min(0.1, Math.max(0, duration - 0.05))
  return Number.isFinite(time) ? time : 0
}

function drawFrame(video: HTMLVideoElement) {
  const { videoWidth, videoHeight } = video
  if (videoWidth === 0) throw new Error('Only the sound of this video can be decoded.')
  const scale = THUMBNAIL_EDGE / Math.max(videoWidth, videoHeight)
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(videoWidth * scale))
  canvas.height = Math.max(1, Math.round(videoHeight * scale))
  canvas.getContext('2d')?.drawImage(video, 0, 0, canvas.width, canvas.height)
  return canvas.toDataURL('image/jpeg', 0.7)
}

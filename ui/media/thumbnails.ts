import { invokeFsStat, invokeMediaThumbnail } from '../client/ipcClient'
import { mediaUrl } from '../kit/localFiles'
import { toDataUrl } from '../kit/toDataUrl'
import { askPictureThread } from './pictureThread'

const THUMBNAIL_CACHE_SIZE = 256
const THUMBNAIL_CONCURRENCY = 3

/** In seconds. Many clips are still black at their very start. */
const USUAL_MOMENT = 0.1

/** Pictures by modification time, moment and path, the oldest first. */
const thumbnailCache = new Map<string, string>()

/**
 * A picture of a local video, as a data URL. Fails for one that has none. When the signal
 * comes before its turn, the next one is made in its place.
 */
export async function thumbnailOf(
  path: string,
  signal: AbortSignal,
  moment = USUAL_MOMENT,
): Promise<string> {
  const { mtime, size } = await invokeFsStat(path)
  const key = `${mtime} ${moment} ${path}`
  const known = thumbnailCache.get(key)
  if (known) return known
  return inSlot(async () => {
    signal.throwIfAborted()
    const file = { url: new URL(mediaUrl(path), location.href).href, size }
    const made = askPictureThread('thumbnail', file, moment) as Promise<string>
    const picture = await made.catch(() => thumbnailOfHost(path, moment))
    const [oldest] = thumbnailCache.keys()
    if (oldest && thumbnailCache.size >= THUMBNAIL_CACHE_SIZE) thumbnailCache.delete(oldest)
    thumbnailCache.set(key, picture)
    return picture
  })
}

/** Of a film that the browser can't decode. */
async function thumbnailOfHost(path: string, moment: number) {
  const jpeg = await invokeMediaThumbnail(path, moment)
  return toDataUrl(new Blob([jpeg], { type: 'image/jpeg' }))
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

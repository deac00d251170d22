import { Peer } from '../../common/peer'
import { invokeFsStat } from '../client/ipcClient'
import { mediaUrl } from '../kit/localFiles'

const THUMBNAIL_CACHE_SIZE = 256
const THUMBNAIL_CONCURRENCY = 3
/** Longer than the thread takes for any video. */
const LONGEST_IDLE_MS = 30_000

/** What the thread that makes the pictures is told of a video. */
export interface VideoFile {
  url: string
  /** In bytes. */
  size: number
}

/** Pictures by modification time and path, the oldest first. */
const thumbnailCache = new Map<string, string>()

/**
 * A picture of a local video, as a data URL. Fails for one that can't be decoded. When the signal
 * comes before its turn, the next one is made in its place.
 */
export async function thumbnailOf(path: string, signal: AbortSignal): Promise<string> {
  const { mtime, size } = await invokeFsStat(path)
  const key = `${mtime} ${path}`
  const known = thumbnailCache.get(key)
  if (known) return known
  return inSlot(async () => {
    signal.throwIfAborted()
    const picture = await makeThumbnail({ url: new URL(mediaUrl(path), location.href).href, size })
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

/** It keeps a hundred megabytes of the last frames, so it ends when it has nothing to do. */
let worker: ReturnType<typeof startWorker> | undefined
let ending: ReturnType<typeof setTimeout> | undefined

async function makeThumbnail(file: VideoFile) {
  clearTimeout(ending)
  worker ??= startWorker()
  try {
    return (await worker.peer.call('thumbnail', file)) as string
  } finally {
    clearTimeout(ending)
    ending = setTimeout(() => worker?.end('idle'), LONGEST_IDLE_MS)
  }
}

function startWorker() {
  const thread = new Worker(new URL('./thumbnailWorker.ts', import.meta.url), { type: 'module' })
  const peer = new Peer(
    (request) => thread.postMessage(request),
    () => {},
  )
  function end(reason: string) {
    worker = undefined
    thread.terminate()
    peer.lost(new Error(`The thread that makes thumbnails has ended: ${reason}`))
  }
  thread.onmessage = ({ data }) => peer.receive(data)
  thread.onerror = ({ message }) => end(message)
  return { peer, end }
}

/*
 * Shares one worker among all requests: the first starts it, a count of open requests keeps it
 * running, and 30 seconds after the last one settles it is terminated. Frames that it sends
 * unasked go to the frame cache.
 */
import { Peer } from '../../common/peer'
import { type Frame, keepFrame } from './frameCache'

const LONGEST_IDLE_MS = 30_000

let worker: ReturnType<typeof startWorker> | undefined
let requests = 0
let ending: ReturnType<typeof setTimeout> | undefined

/** It keeps a hundred megabytes of the last frames, so it ends when it has nothing to do. */
export async function askPictureThread(request: string, ...args: unknown[]): Promise<unknown> {
  clearTimeout(ending)
  requests++
  worker ??= startWorker()
  try {
    return await worker.peer.call(request, ...args)
  } finally {
    requests--
    if (requests === 0) ending = setTimeout(() => worker?.end('idle'), LONGEST_IDLE_MS)
  }
}

export const tellPictureThread = (message: string, ...args: unknown[]) =>
  worker?.peer.tell(message, ...args)

function startWorker() {
  const thread = new Worker(new URL('./thumbnailWorker.ts', import.meta.url), { type: 'module' })
  const peer = new Peer(
    (request) => thread.postMessage(request),
    (_, [frame]) => keepFrame(frame as Frame),
  )
  function end(reason: string) {
    // Cleared first, so that a request made from now on starts a new thread instead of waiting for
    // the ended one.
    worker = undefined
    thread.terminate()
    peer.lost(new Error(`The thread that makes pictures has ended: ${reason}`))
  }
  thread.onmessage = ({ data }) => peer.receive(data)
  thread.onerror = ({ message }) => end(message)
  return { peer, end }
}

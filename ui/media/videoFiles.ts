import type { ReadonlyAtom } from '@xstate/store-react'
import { invokeFsExists, invokeFsStat, invokeProbeMedia } from '../client/ipcClient'
import { inBackground } from '../client/logging'

/** Keeps a video from being used until its file is there again, or whole. */
export type VideoFault = 'PROBE_FAILED' | 'FILE_GONE' | 'NO_PICTURE'

export interface VideoLook {
  fault?: VideoFault
  durationSecs?: number
  /** In pixels, as the video is shown. */
  width?: number
  height?: number
}

/** Why a file can't be used that nothing could be read of. */
export async function faultOf(path: string): Promise<VideoFault> {
  const isThere = await invokeFsExists(path).catch(() => true)
  return isThere ? 'PROBE_FAILED' : 'FILE_GONE'
}

export async function lookAtSound(
  path: string,
): Promise<Pick<VideoLook, 'fault' | 'durationSecs'>> {
  const { duration_secs } = await invokeProbeMedia(path)
  return duration_secs > 0 ? { durationSecs: duration_secs } : { fault: await faultOf(path) }
}

/** Learns how long a video is and how large, or why it can't be used. */
export async function lookAtVideo(path: string): Promise<VideoLook> {
  const info = await invokeProbeMedia(path)
  const { duration_secs, picture_secs, width, height, rotation = 0 } = info
  if (duration_secs <= 0) return { fault: await faultOf(path) }
  if (!width || !height) return { fault: 'NO_PICTURE' }
  const isTurned = rotation % 180 !== 0
  return {
    durationSecs: picture_secs || duration_secs,
    ...(isTurned ? { width: height, height: width } : { width, height }),
  }
}

interface WatchedVideo {
  path: string
  fault?: VideoFault
}

const LOOK_AGAIN_AFTER_MS = 2000

/**
 * Looks at all videos when the project opens, for their files may be missing or have changed. Until the
 * returned function is called, a video that can't be used is measured again when its file has changed:
 * its drive may come back, or it is still being copied.
 */
export function watchVideos<Video extends WatchedVideo>(
  videos: ReadonlyAtom<Video[]>,
  measure: (path: string) => Promise<void>,
): () => void {
  /** The state of each file at the last look. */
  const seen = new Map<string, string>()
  let timer: ReturnType<typeof setTimeout> | undefined
  let isStopped = false
  const faulty = () => videos.get().filter(({ fault }) => fault)

  async function lookAgain() {
    await Promise.all(
      faulty().map(async ({ path }) => {
        const state = await invokeFsStat(path).then(
          ({ size, mtime }) => `${size} ${mtime}`,
          () => 'gone',
        )
        if (state === seen.get(path)) return
        seen.set(path, state)
        await measure(path)
      }),
    )
    timer = undefined
    planLook()
  }

  function planLook() {
    if (isStopped || timer !== undefined || faulty().length === 0) return
    timer = setTimeout(() => inBackground(lookAgain()), LOOK_AGAIN_AFTER_MS)
  }

  const subscription = videos.subscribe(planLook)
  for (const video of videos.get()) inBackground(measure(video.path))
  return () => {
    isStopped = true
    subscription.unsubscribe()
    clearTimeout(timer)
  }
}

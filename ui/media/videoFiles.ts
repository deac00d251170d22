import type { MediaInfo } from '../../common/media'
import { invokeFsExists, invokeProbeMedia } from '../client/ipcClient'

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
export const lookAtVideo = async (path: string): Promise<VideoLook> =>
  lookOf(path, await invokeProbeMedia(path))

/** The same from what the host has told of it. */
export async function lookOf(path: string, info: MediaInfo): Promise<VideoLook> {
  const { duration_secs, picture_secs, width, height, rotation = 0 } = info
  if (duration_secs <= 0) return { fault: await faultOf(path) }
  if (!width || !height) return { fault: 'NO_PICTURE' }
  const isTurned = rotation % 180 !== 0
  return {
    durationSecs: picture_secs || duration_secs,
    ...(isTurned ? { width: height, height: width } : { width, height }),
  }
}

/** So long after a change, what else is learned of videos waits for more. */
const GATHERING_MS = 200

/**
 * Looks at videos, and tells what it has learned by their paths. Each change has a whole list drawn anew,
 * so what is learned of many videos is told a few times only.
 */
export function gatherLooks(
  tell: (learned: ReadonlyMap<string, VideoLook>) => void,
): (path: string) => Promise<void> {
  let learned = new Map<string, VideoLook>()
  let telling: Promise<void> | undefined
  let pause = Promise.resolve()

  async function tellAll() {
    await pause
    pause = new Promise((resolve) => setTimeout(resolve, GATHERING_MS))
    const latest = learned
    learned = new Map()
    telling = undefined
    tell(latest)
  }
  return async (path) => {
    const look = await lookAtVideo(path)
    learned.set(path, look)
    telling ??= tellAll()
    await telling
  }
}

import type { ReadonlyAtom } from '@xstate/store-react'
import { invokeFsExists } from '../../client/ipcClient'
import { inBackground } from '../../client/logging'
import { withChanges } from '../../kit/changes'
import type { VideoFault } from '../../media/videoFiles'
import { hearMade } from '../madeFiles'
import { isUpToDate, versionOf } from './latestExport'
import type { ExportedVideo } from './videoExport'

interface WatchedVideo extends ExportedVideo {
  fault?: VideoFault
}

interface WatchedList<Video> {
  projectDir: string
  changeEach(change: (video: Video) => Video): void
  /** Learns anew how long a video is, or why it can't be used. */
  measure(path: string): Promise<void>
}

const LOOK_AGAIN_AFTER_MS = 2000

/**
 * Looks at the files of all videos when the project opens, when the user comes back to the window, and when
 * a tool has made some: they may be missing, or others, and what was exported of them may be gone. Until the
 * returned function is called, it keeps looking at those that can't be used: their drive may come back, or
 * they are still being copied.
 */
export function watchVideos<Video extends WatchedVideo>(
  videos: ReadonlyAtom<Video[]>,
  { projectDir, changeEach, measure }: WatchedList<Video>,
): () => void {
  /** The state of each file at the last look. */
  const seen = new Map<string, string>()
  let timer: ReturnType<typeof setTimeout> | undefined
  let isStopped = false
  const faulty = () => videos.get().filter(({ fault }) => fault)

  async function look({ path, exported }: Video) {
    const file = await versionOf(path).catch(() => null)
    const state = file ? `${file.size} ${file.mtime}` : 'gone'
    if (state !== seen.get(path)) {
      seen.set(path, state)
      await measure(path)
    }
    if (!exported || !file || (await isUpToDate(exported, file))) return
    if (!(await invokeFsExists(projectDir).catch(() => false))) return // its whole folder has moved
    changeEach((video) =>
      video.exported === exported
        ? withChanges(video, { exported: undefined } as Partial<Video>)
        : video,
    )
  }

  function lookAtAll() {
    for (const video of videos.get()) inBackground(look(video))
  }

  async function lookAgain() {
    await Promise.all(faulty().map(look))
    timer = undefined
    planLook()
  }

  function planLook() {
    if (isStopped || timer !== undefined || faulty().length === 0) return
    timer = setTimeout(() => inBackground(lookAgain()), LOOK_AGAIN_AFTER_MS)
  }

  const subscription = videos.subscribe(planLook)
  const stopHearing = hearMade(lookAtAll)
  addEventListener('focus', lookAtAll)
  lookAtAll()
  return () => {
    isStopped = true
    subscription.unsubscribe()
    stopHearing()
    removeEventListener('focus', lookAtAll)
    clearTimeout(timer)
  }
}

import type { ReadonlyAtom } from '@xstate/store-react'
import { invokeFsExists } from '../../client/ipcClient'
import { withChanges } from '../../kit/changes'
import type { VideoFault } from '../../media/videoFiles'
import { watchFiles } from '../watchFiles'
import { isUpToDate } from './latestExport'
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

/** Watches the files of videos, and forgets an export where its video has changed or its files are gone. */
export const watchVideos = <Video extends WatchedVideo>(
  videos: ReadonlyAtom<Video[]>,
  { projectDir, changeEach, measure }: WatchedList<Video>,
): (() => void) =>
  watchFiles(videos, {
    measure,
    async onSeen({ exported }, version) {
      if (!exported || (await isUpToDate(exported, version))) return
      if (!(await invokeFsExists(projectDir).catch(() => false))) return // its whole folder has moved
      changeEach((video) =>
        video.exported === exported
          ? withChanges(video, { exported: undefined } as Partial<Video>)
          : video,
      )
    },
  })

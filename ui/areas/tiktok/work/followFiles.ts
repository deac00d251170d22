/*
 * Keeps `remade` up to date: the ids of unfinished jobs and planned videos whose file, judged by
 * path, size and time, no longer matches the `startedKey` they carry.
 */
import { createAtom } from '@xstate/store-react'
import { watchFiles } from '../../../project/watchFiles'
import { isFinished } from './jobList'
import { isSameFile, sourceKeyOfFile } from './postedVideos'
import type { TikTokStore } from './tiktokStore'

/** Notes which videos are made anew while they wait, until the returned function is called. */
export function followFiles({ jobs, plan, remade }: TikTokStore): () => void {
  const waiting = createAtom(() =>
    [...jobs.get().filter((job) => !isFinished(job)), ...plan.get()].map(
      ({ id, videoPath: path, startedKey }) => ({ id, path, startedKey }),
    ),
  )
  return watchFiles(waiting, {
    measure: async () => {},
    async onSeen({ id, path, startedKey }, { size, mtime }) {
      const key = sourceKeyOfFile({ path, size, modified_at: mtime })
      // Without a `startedKey` there is nothing to compare with, so such a video doesn't count as
      // remade.
      const isRemade = startedKey !== undefined && !isSameFile(startedKey, key)
      // Sets the atom only when the answer for this id changes.
      if (isRemade === remade.get().has(id)) return
      const others = [...remade.get()].filter((other) => other !== id)
      remade.set(new Set(isRemade ? [...others, id] : others))
    },
  })
}

import { join } from 'node:path'
import { z } from 'zod'
import { listOf } from '../../../common/checks'
import { type UploadPlanEntry, uploadPlanEntry } from '../../../common/tiktok'
import { keptRecord } from '../../lib/keptRecord'

/** The videos that are to be posted on later days. */
export function uploadPlan(appDataDir: string) {
  const file = keptRecord(
    join(appDataDir, 'tiktok-upload-plan.json'),
    z.object({ entries: listOf(uploadPlanEntry) }),
    { entries: [] },
    { hasPaths: true },
  )
  const read = async (projectId?: string) =>
    (await file.read()).entries
      .filter((entry) => projectId === undefined || entry.projectId === projectId)
      .sort((a, b) => a.day.localeCompare(b.day) || a.createdAt - b.createdAt)

  return {
    read,
    wasDamaged: file.wasDamaged,

    /**
     * Answers the plan of the project. A video is planned once for each day and profile; one that is planned anew
     * takes its own place.
     */
    async add(added: UploadPlanEntry[]) {
      await file.change(({ entries }) => {
        const ids = new Set(added.map(({ id }) => id))
        const all = entries.filter(({ id }) => !ids.has(id))
        for (const entry of added) if (!all.some(isSamePost(entry))) all.push(entry)
        return { entries: all }
      })
      return read(added[0]?.projectId ?? '')
    },

    remove: (ids: string[]) =>
      file.change(({ entries }) => ({ entries: entries.filter(({ id }) => !ids.includes(id)) })),
  }
}

const isSamePost = (one: UploadPlanEntry) => (other: UploadPlanEntry) =>
  one.day === other.day && one.profileId === other.profileId && one.videoPath === other.videoPath

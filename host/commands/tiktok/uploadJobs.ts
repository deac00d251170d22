import { join } from 'node:path'
import { listOf, recordOf } from '../../../common/checks'
import { type UploadJob, uploadJob } from '../../../common/tiktok'
import { keptRecord } from '../../lib/keptRecord'

export type UploadJobs = ReturnType<typeof uploadJobs>

/** By project, what is to be posted today, and what was lately. It stays on this computer. */
export function uploadJobs(appDataDir: string) {
  const file = keptRecord<Record<string, UploadJob[]>>(
    join(appDataDir, 'tiktok-upload-jobs.json'),
    recordOf(listOf(uploadJob)),
    {},
    { hasPaths: true },
  )
  return {
    read: file.read,
    wasDamaged: file.wasDamaged,
    /** Resolves when they are on the disk. */
    save: (projectId: string, jobs: UploadJob[]) =>
      file.change((all) => ({ ...all, [projectId]: jobs })),
  }
}

import type { UploadJob, UploadPlanEntry } from '../../../../common/tiktok'
import {
  invokeTiktokJobsSave,
  invokeTiktokPlanAdd,
  invokeTiktokPlanRemove,
} from '../../../client/ipcClient'
import { isSaved, saveInBackground } from '../../../project/backgroundSaves'
import { withoutVideos } from './composeDraft'
import { jobOf } from './dealOut'
import { holdsVideo, idsOf, isQueued, withJobs, withoutJobs } from './jobList'
import { findProfile } from './tiktokProfiles'
import type { TikTokStore } from './tiktokStore'

// A video is in one place: a draft, the plan or the list of jobs. It is on the disk in the new one before
// it leaves the old one. A copy that a crash leaves behind has the same id, and `withoutCopies` finds it.

export const JOBS = 'tiktok-jobs'

/** Saves every change, until the returned function is called. */
export function keepJobs({ project, jobs }: TikTokStore): () => void {
  const saving = jobs.subscribe((latest) =>
    saveInBackground({
      projectDir: project.dir,
      name: JOBS,
      text: JSON.stringify(latest),
      store: (_, text) => invokeTiktokJobsSave(project.id, JSON.parse(text)),
    }),
  )
  return () => saving.unsubscribe()
}

/** Fails while the disk doesn't take them, and then they stay in their drafts. */
export async function enqueue({ jobs, drafts, project }: TikTokStore, added: UploadJob[]) {
  if (added.length === 0) return
  await invokeTiktokJobsSave(project.id, withJobs(jobs.get(), added))
  jobs.set((all) => withJobs(all, added))
  drafts.set((all) => withoutVideos(all, new Set(idsOf(added))))
}

/** Fails in the same way. */
export async function planVideos({ jobs, drafts, plan }: TikTokStore, added: UploadPlanEntry[]) {
  if (added.length === 0) return
  plan.set(await invokeTiktokPlanAdd(added))
  jobs.set((all) => withoutJobs(all, new Set(idsOf(added))))
  drafts.set((all) => withoutVideos(all, new Set(idsOf(added))))
}

/** The jobs say what becomes of these videos now. Fails until that is on the disk. */
export async function removeFromPlan({ plan, project }: TikTokStore, ids: string[]) {
  if (ids.length === 0) return
  if (!(await isSaved(project.dir, JOBS))) throw new Error('The jobs are not saved yet.')
  await invokeTiktokPlanRemove(ids)
  plan.set((all) => all.filter(({ id }) => !ids.includes(id)))
}

/** Of what waits today or for another day. It stays in the list of jobs. */
export async function cancelWaiting(store: TikTokStore, ids: string[]): Promise<void> {
  const { jobs, plan } = store
  const planned = plan.get().filter(({ id }) => ids.includes(id))
  const waiting = [
    ...jobs.get().filter((job) => isQueued(job) && ids.includes(job.id)),
    ...planned.map((entry) => jobOf(entry, findProfile(entry.profileId), 0)),
  ]
  const ended = { status: 'cancelled', errorCode: null, errorReason: null } as const
  const updatedAt = new Date().toISOString()
  jobs.set((all) =>
    withJobs(
      all,
      waiting.map((job) => ({ ...job, ...ended, updatedAt })),
    ),
  )
  await removeFromPlan(store, idsOf(planned))
}

/** The user wants none of them. Other computers are told, for their drafts may still have them. */
export function removeVideos({ drafts, removed }: TikTokStore, ids: string[]): void {
  removed.set((all) => ({ ...all, ...Object.fromEntries(ids.map((id) => [id, Date.now()])) }))
  drafts.set((all) => withoutVideos(all, new Set(ids)))
}

/** Of what several places have after a crash, all but one copy goes. */
export function withoutCopies({ jobs, plan, drafts }: TikTokStore): void {
  const inJobs = new Set(idsOf(jobs.get().filter(holdsVideo)))
  plan.set((all) => all.filter(({ id }) => !inJobs.has(id)))
  const planned = new Set(idsOf(plan.get()))
  jobs.set((all) => withoutJobs(all, planned))
  drafts.set((all) => withoutVideos(all, new Set([...inJobs, ...planned])))
}

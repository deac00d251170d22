import type { UploadJob } from '../../../../common/tiktok'
import { outcomeOf } from '../../../../common/tiktok/outcome'
import { invokeTiktokUploadCancel } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { isSaved } from '../../../project/backgroundSaves'
import { choicesOf, type Drafts, type DraftVideo, emptyDraft } from './composeDraft'
import { isDue } from './dealOut'
import { measure, NO_PROFILE } from './draftActions'
import { currentOf, idsOf, isQueued, withJobChange } from './jobList'
import { COMPOSE } from './keptDrafts'
import { cancelWaiting } from './moveVideos'
import { scheduledAt } from './schedule'
import { STARTED } from './startedVideos'
import { findProfile } from './tiktokProfiles'
import type { TikTokStore } from './tiktokStore'

const isReturning = ({ backInDraft }: UploadJob) => backInDraft === 'unsaved'

const draftVideoOf = ({ videoIndex, ...job }: UploadJob): DraftVideo => ({
  id: job.id,
  path: job.videoPath,
  dueAt: scheduledAt(job.settings) ?? 0,
  isUndeclared: !job.settings.aiGenerated,
  evenPosted: job.evenPosted,
  kept: choicesOf({ position: videoIndex + 1, ...job }),
  changedAt: Date.now(),
})

/** They may come back one by one, and are to be posted in the same order as before. */
const orderOf = ({ dueAt = Number.MAX_VALUE }: DraftVideo) => dueAt

/** Puts back into their drafts what surely was not posted, so that one press posts it. */
export async function returnVideos(store: TikTokStore): Promise<void> {
  const { jobs, drafts, freshSettings } = store
  const returning = jobs.get().filter(isReturning)
  if (returning.length === 0) return
  // Of an account that was removed here, nobody would see the draft.
  const homeOf = ({ profileId }: UploadJob) => (findProfile(profileId) ? profileId : NO_PROFILE)
  drafts.set((all) => {
    const next: Drafts = { ...all }
    for (const profileId of new Set(returning.map(homeOf))) {
      const draft = next[profileId] ?? emptyDraft(freshSettings.get())
      const known = new Set(draft.videos.map(({ id }) => id))
      const back = returning
        .filter((job) => homeOf(job) === profileId && !known.has(job.id))
        .map(draftVideoOf)
      const videos = [...draft.videos, ...back].sort((a, b) => orderOf(a) - orderOf(b))
      next[profileId] = { ...draft, videos }
    }
    return next
  })
  for (const { videoPath } of returning) inBackground(measure(store, videoPath))
  await forgetReturned(store)
}

/** Cancels those that still wait, which go on from their drafts. */
export async function takeBack(store: TikTokStore, ids: string[]): Promise<void> {
  if (ids.length === 0) return
  await cancelWaiting(store, ids)
  store.jobs.set((all) =>
    all.map((job) =>
      ids.includes(job.id) && outcomeOf(job) === 'cancelled'
        ? { ...job, backInDraft: 'unsaved' }
        : job,
    ),
  )
  await returnVideos(store)
}

/** All that waits for today, and what is just posted, if it isn't too late. False where there is nothing. */
export async function takeAllBack(store: TikTokStore): Promise<boolean> {
  const { jobs, plan } = store
  const current = currentOf(jobs.get())
  if (current) {
    jobs.set((all) => withJobChange(all, current.id, { isCancelled: true }))
    inBackground(invokeTiktokUploadCancel(current.id))
  }
  const due = plan.get().filter((entry) => isDue(entry, Date.now()))
  const waiting = [...jobs.get().filter(isQueued), ...due]
  await takeBack(store, idsOf(waiting))
  return current !== undefined || waiting.length > 0
}

/** Until the drafts are on the disk, only the jobs tell of these videos. */
export async function forgetReturned({ jobs, project }: TikTokStore): Promise<void> {
  const returning = new Set(jobs.get().filter(isReturning))
  if (returning.size === 0) return
  const saved = [isSaved(project.dir, COMPOSE), isSaved(project.dir, STARTED)]
  if ((await Promise.all(saved)).includes(false)) return
  jobs.set((all) =>
    all.flatMap((job) => {
      if (!returning.has(job)) return job
      return job.errorCode === null ? [] : { ...job, backInDraft: 'saved' as const }
    }),
  )
}

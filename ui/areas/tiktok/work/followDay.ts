import { dayKeyOf, defaultPostSettings } from '../../../../common/tiktok'
import { invokeTiktokPlanAdd, invokeTiktokPlanList } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { changeEach, withChanges } from '../../../kit/changes'
import { daysSince, isDue, planEntriesToJobs } from './dealOut'
import { holdsVideo, idsOf, isHeldUp, isQueued } from './jobList'
import { enqueue, removeFromPlan } from './moveVideos'
import { forgetReturned, takeBack } from './returnVideos'
import { daysBetween, isTooSoon, renewedSettings } from './schedule'
import { ASLEEP_MS } from './startedVideos'
import { listProfiles } from './tiktokProfiles'
import { learn, readQuota, remainingOf, type TikTokStore, takenTimes } from './tiktokStore'
import { mayPost } from './waits'

/** Called often, for the computer may have slept: brings up to date what hangs on day and time. */
export async function followDay(store: TikTokStore): Promise<void> {
  const before = store.now.get()
  const now = Date.now()
  if (now < before || now - before > ASLEEP_MS) store.hearsSince.set(now)
  store.now.set(now)
  renewTimes(store, before, now)
  if (dayKeyOf(new Date(before)) !== dayKeyOf(new Date(now))) {
    store.plan.set(await invokeTiktokPlanList({ projectId: store.project.id }))
    await readQuota(store)
  }
  inBackground(forgetReturned(store))
  await pickUpDue(store)
  await keepWaiting(store, now)
}

/** `before` was the last look. */
export function renewTimes(store: TikTokStore, before: number, now: number) {
  store.freshSettings.set((fresh) =>
    isTooSoon(fresh, now) ? defaultPostSettings(new Date(now)) : fresh,
  )
  learn(store, (all) => {
    const renewed = Object.entries(all).map(([id, draft]) => [
      id,
      withChanges(draft, { settings: renewedSettings(draft.settings, before, now) }),
    ])
    return withChanges(all, Object.fromEntries(renewed))
  })
}

/** Has the queue go on with the videos that are planned for today. */
async function pickUpDue(store: TikTokStore) {
  const now = Date.now()
  if (!store.plan.get().some((entry) => isDue(entry, now))) return
  await readQuota(store)
  const accounts = listProfiles().map((profile) => ({
    profile,
    // Who can't post keeps its place in the plan.
    remaining: mayPost(store.holds.get(), profile.id) ? remainingOf(store, profile.id) : 0,
    taken: takenTimes(store, profile.id),
  }))
  const inJobs = new Set(idsOf(store.jobs.get().filter(holdsVideo)))
  const due = planEntriesToJobs(store.plan.get(), accounts, ({ id }) => inJobs.has(id), now)
  if (!store.jobs.get().some(isHeldUp)) await takeBack(store, idsOf(due.lost))
  await enqueue(store, due.jobs)
  await removeFromPlan(store, idsOf([...due.jobs, ...due.settled]))
}

/** What has to wait while its project is open is not forgotten, however many days that takes. */
async function keepWaiting({ jobs, plan }: TikTokStore, now: number) {
  const updatedAt = new Date(now).toISOString()
  jobs.set((all) =>
    changeEach(all, (job) =>
      isQueued(job) && daysBetween(Date.parse(job.updatedAt), now) > 0
        ? { ...job, updatedAt }
        : job,
    ),
  )
  const inJobs = new Set(idsOf(jobs.get())) // they are just leaving the plan
  const waiting = plan
    .get()
    .filter((entry) => isDue(entry, now) && daysSince(entry, now) > 0 && !inJobs.has(entry.id))
  if (waiting.length === 0) return
  const renewed = waiting.map((entry, index) => ({ ...entry, createdAt: now + index }))
  plan.set(await invokeTiktokPlanAdd(renewed))
}

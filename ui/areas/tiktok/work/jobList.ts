import type { UploadJob } from '../../../../common/tiktok'
import { isUnderWay, mayBeOnTikTok, outcomeOf } from '../../../../common/tiktok/outcome'
import { SCHEDULE_LEAD_MS, scheduledAt, type TakenTimes, timesAhead, withTime } from './schedule'

/** As long as the ledger surely tells whether a job has been posted. */
const KEPT_MS = 7 * 24 * 3600_000

export const isFinished = (job: UploadJob): boolean => outcomeOf(job) !== null

/** Otherwise the video goes on from its draft, or may do so once another computer gives it back. */
export const holdsVideo = (job: UploadJob): boolean =>
  !['backInDraft', 'elsewhere'].includes(outcomeOf(job) ?? '')

/** TikTok has it, and shows it later. */
export const isAccepted = (job: UploadJob, now = Date.now()): boolean =>
  outcomeOf(job) === 'posted' && (scheduledAt(job.settings) ?? 0) > now

export const isQueued = ({ status }: UploadJob): boolean => status === 'queued'

export const idsOf = (items: readonly { id: string }[]): string[] => items.map(({ id }) => id)

/** The one that is being posted, or was when the application ended. */
export const currentOf = (jobs: UploadJob[]): UploadJob | undefined => jobs.find(isUnderWay)

/** First what is being posted, then what waits, then what has ended, the latest first. */
export function withJobs(jobs: UploadJob[], added: UploadJob[]): UploadJob[] {
  const ids = new Set(added.map(({ id }) => id))
  const others = jobs.filter(({ id }) => !ids.has(id))
  const unfinished = others.filter((job) => !isFinished(job))
  const finished = others.filter(isFinished)
  return [
    ...unfinished,
    ...added.filter((job) => !isFinished(job)),
    ...added.filter(isFinished),
    ...finished,
  ]
}

/** Stays where it is, but for one that ends: it is then the first of those that have. */
export function withJobChange(
  jobs: UploadJob[],
  id: string,
  change: Partial<UploadJob>,
  now = Date.now(),
): UploadJob[] {
  const before = jobs.find((job) => job.id === id)
  if (!before) return jobs
  const job = { ...before, ...change, updatedAt: new Date(now).toISOString() }
  return isFinished(job)
    ? withJobs(jobs, [job])
    : jobs.map((other) => (other.id === id ? job : other))
}

/** Something keeps it from being posted, which the user was told, and that it goes out by itself afterwards. */
export const isHeldUp = (job: UploadJob): boolean => isQueued(job) && job.errorCode !== null

/** Nobody knows any more what became of a post that was cut short so long ago. */
export const withoutOld = (jobs: UploadJob[], now = Date.now()): UploadJob[] => {
  const isWaitedFor = jobs.some(isHeldUp)
  return jobs.flatMap((job): UploadJob[] => {
    const isOnlyHere = job.backInDraft === 'unsaved' || (isWaitedFor && isQueued(job))
    if (isOnlyHere || Date.parse(job.updatedAt) > now - KEPT_MS) return [job]
    const isToAppear = mayBeOnTikTok(job) && (scheduledAt(job.settings) ?? 0) > now // its time is taken
    if (isFinished(job)) return isToAppear ? [job] : []
    const updatedAt = new Date(now).toISOString()
    return isQueued(job)
      ? [{ ...job, status: 'cancelled', errorCode: null, backInDraft: 'unsaved', updatedAt }]
      : [{ ...job, status: 'failed', errorCode: 'InterruptedAfterPost', updatedAt }]
  })
}

export const withoutJobs = (jobs: UploadJob[], ids: ReadonlySet<string>): UploadJob[] =>
  jobs.filter(({ id }) => !ids.has(id))

/**
 * A job that would appear too soon appears later, and after it what its account has in the queue and would be too
 * near by then. `taken` has the times of the account's posts.
 */
export function withTimesAhead(
  jobs: UploadJob[],
  id: string,
  taken: TakenTimes,
  now = Date.now(),
): UploadJob[] {
  const first = jobs.find((job) => job.id === id)
  const soonest = now + SCHEDULE_LEAD_MS
  const timeOf = ({ settings }: UploadJob) => scheduledAt(settings) ?? 0
  if (!first || !timeOf(first) || timeOf(first) >= soonest) return jobs
  const others = jobs
    .filter((job) => job.profileId === first.profileId && !isFinished(job) && timeOf(job))
    .filter((job) => job !== first)
    .sort((one, other) => timeOf(one) - timeOf(other))
  const posts = [first, ...others]
  const ids = idsOf(posts)
  const times = timesAhead(
    posts.map((job) => ({ time: timeOf(job), interval: job.settings.scheduleIntervalMinutes })),
    [...taken].flatMap(([other, time]) => (ids.includes(other) ? [] : time)),
    soonest,
  )
  return jobs.map((job) => {
    const time = times[posts.indexOf(job)]
    return time === undefined || time === timeOf(job)
      ? job
      : { ...job, settings: withTime(job.settings, time) }
  })
}

import type { UploadJob } from '../../../../common/tiktok'
import { roundedUp, SCHEDULE_LEAD_MS, scheduledAt, withTime } from './schedule'

type UploadStatus = UploadJob['status']

const FINISHED_UPLOAD_STATUSES: ReadonlySet<UploadStatus> = new Set([
  'completed',
  'failed',
  'cancelled',
])

/** As long as the ledger surely tells whether a job has been posted. */
const KEPT_MS = 7 * 24 * 3600_000

export const isFinished = ({ status }: UploadJob): boolean => FINISHED_UPLOAD_STATUSES.has(status)

/** Post was pressed, and TikTok has not refused it. */
export const mayBeOnTikTok = ({ status, errorCode }: UploadJob): boolean =>
  status === 'completed' || errorCode === 'InterruptedAfterPost'

/** Otherwise the video goes on from its draft. */
export const holdsVideo = ({ backInDraft }: UploadJob): boolean => backInDraft === undefined

export const isQueued = ({ status }: UploadJob): boolean => status === 'queued'

export const idsOf = (items: readonly { id: string }[]): string[] => items.map(({ id }) => id)

/** The one that is being posted, or was when the application ended. */
export const currentOf = (jobs: UploadJob[]): UploadJob | undefined =>
  jobs.find((job) => !isFinished(job) && !isQueued(job))

/** What is posted next. */
export const nextOf = (jobs: UploadJob[]): UploadJob | undefined =>
  currentOf(jobs) ?? jobs.find(isQueued)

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

/** Nobody knows any more what became of a post that was cut short so long ago. */
export const withoutOld = (jobs: UploadJob[], now = Date.now()): UploadJob[] =>
  jobs.flatMap((job): UploadJob[] => {
    const isOnlyHere = job.backInDraft === 'unsaved'
    if (isOnlyHere || Date.parse(job.updatedAt) > now - KEPT_MS) return [job]
    if (isFinished(job)) return []
    const updatedAt = new Date(now).toISOString()
    return isQueued(job)
      ? [{ ...job, status: 'cancelled', errorCode: null, backInDraft: 'unsaved', updatedAt }]
      : [{ ...job, status: 'failed', errorCode: 'InterruptedAfterPost', updatedAt }]
  })

export const withoutJobs = (jobs: UploadJob[], ids: ReadonlySet<string>): UploadJob[] =>
  jobs.filter(({ id }) => !ids.has(id))

/**
 * A job that would appear too soon appears later, and with it all that its account has in the queue, so
 * that they keep their distances.
 */
export function withTimesAhead(jobs: UploadJob[], id: string, now = Date.now()): UploadJob[] {
  const first = jobs.find((job) => job.id === id)
  const time = first && scheduledAt(first.settings)
  const soonest = now + SCHEDULE_LEAD_MS
  if (!time || time >= soonest) return jobs
  const delay = roundedUp(soonest) - time
  return jobs.map((job) => {
    const own = scheduledAt(job.settings)
    const isMoved = own !== null && !isFinished(job) && job.profileId === first.profileId
    return isMoved ? { ...job, settings: withTime(job.settings, own + delay) } : job
  })
}

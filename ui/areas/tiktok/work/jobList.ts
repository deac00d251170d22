import type { UploadJob } from '../../../../common/tiktok'

export type UploadStatus = UploadJob['status']

export const FINISHED_UPLOAD_STATUSES: ReadonlySet<UploadStatus> = new Set([
  'completed',
  'failed',
  'cancelled',
])

/** As long as the ledger, which tells whether a job has been posted. */
const KEPT_MS = 7 * 24 * 3600_000

export const isFinished = ({ status }: UploadJob): boolean => FINISHED_UPLOAD_STATUSES.has(status)

/** Post was pressed, and TikTok has not refused it. */
export const mayBeOnTikTok = ({ status, errorCode }: UploadJob): boolean =>
  status === 'completed' || errorCode === 'InterruptedAfterPost'

export const isQueued = ({ status }: UploadJob): boolean => status === 'queued'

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

export const withoutOld = (jobs: UploadJob[], now = Date.now()): UploadJob[] =>
  jobs.filter((job) => !isFinished(job) || Date.parse(job.updatedAt) > now - KEPT_MS)

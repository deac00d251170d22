import { useAtom } from '@xstate/store-react'
import { z } from 'zod'
import { flag, maybe, text } from '../../../../common/checks'
import { voiceJobRecord } from '../../../../common/voice'
import { invokeFsTrash } from '../../../client/ipcClient'
import { describeError, logError } from '../../../client/logging'
import { storedList } from '../../../kit/storedList'
import { signedInId } from '../../../online/account'

/** The sections of a video that voices are made for, in playing order. */
export const VOICE_SECTIONS = ['open', 'body', 'end'] as const

/** A voice that the project has had made, with what only this computer knows of it. */
export const voiceJob = voiceJobRecord.extend({
  /** Who has paid for it: the service tells nobody else of it. Earlier versions didn't note it. */
  userId: maybe(text),
  /** What is read. */
  text: maybe(text),
  /** Of a batch only. */
  section: maybe(z.enum(VOICE_SECTIONS)),
  /** When the service last told of it, as an ISO date. */
  polledAt: maybe(text),
  /** The finished file; absent until it is downloaded. */
  localPath: maybe(text),
  /** The last download failed, but another may succeed. */
  downloadFailed: maybe(flag),
  /** The service no longer has the file. */
  downloadExpired: maybe(flag),
})
export type VoiceJob = z.infer<typeof voiceJob>

/** While their project is open, the service is asked for its jobs every few seconds. */
const UNWATCHED_AFTER_MS = 60_000

/** The latest first. */
const voiceJobs = storedList<VoiceJob>('voice-jobs', {
  entry: voiceJob.loose(), // other versions may have stored more
  most: 100,
  changeEvent: 'quorvane:voice-jobs-changed',
})

/** Of jobs that the user has deleted, the latest first. */
const deletedIds = storedList('voice-jobs-deleted', {
  entry: text,
  most: 300,
})

/** A voice that the service has just accepted. */
export function newVoiceJob(
  job: Pick<VoiceJob, 'id' | 'kind' | 'section' | 'queuePosition'> & { text: string },
): VoiceJob {
  const now = new Date().toISOString()
  const times = { createdAt: now, updatedAt: now }
  return { ...job, ...times, status: 'queued', charCount: job.text.length, userId: signedInId() }
}

/** The same list until the next change. */
export const readVoiceJobs = (projectId: string): VoiceJob[] => voiceJobs.of(projectId).get()

/**
 * Changes the given fields of a job, or adds a whole new one. What comes late doesn't bring back a
 * job that the user has deleted.
 */
export function upsertVoiceJob(
  projectId: string,
  job: Partial<VoiceJob> & Pick<VoiceJob, 'id'>,
): VoiceJob[] {
  const jobs = readVoiceJobs(projectId)
  if (jobs.some(({ id }) => id === job.id)) {
    return voiceJobs.write(
      projectId,
      jobs.map((old) => (old.id === job.id ? { ...old, ...job } : old)),
    )
  }
  const { data: whole } = voiceJob.safeParse(job)
  if (!whole || deletedIds.of(projectId).get().includes(job.id)) return jobs
  return voiceJobs.write(projectId, [whole, ...jobs])
}

/** Puts new jobs before the others. What the list has already stays as it is, and what was deleted away. */
export function addVoiceJobs(projectId: string, jobs: VoiceJob[]): void {
  const others = readVoiceJobs(projectId)
  const known = new Set([...others.map(({ id }) => id), ...deletedIds.of(projectId).get()])
  const added = jobs.filter(({ id }) => !known.has(id))
  if (added.length > 0) voiceJobs.write(projectId, [...added, ...others])
}

export const removeVoiceJob = (projectId: string, id: string): void =>
  removeVoiceJobs(projectId, new Set([id]))

export function removeVoiceJobs(projectId: string, ids: ReadonlySet<string>): void {
  if (ids.size === 0) return
  const deleted = new Set([...ids, ...deletedIds.of(projectId).get()])
  deletedIds.write(projectId, [...deleted])
  voiceJobs.write(
    projectId,
    readVoiceJobs(projectId).filter(({ id }) => !ids.has(id)),
  )
}

/** Hears of every change to the project's jobs until the returned function is called. */
export const subscribeVoiceJobs = (projectId: string, listener: () => void): (() => void) =>
  voiceJobs.of(projectId).subscribe(listener).unsubscribe

/** Forgets a job, and puts its file in the trash. */
export function deleteVoiceJob(projectId: string, { id, localPath }: VoiceJob): void {
  removeVoiceJob(projectId, id)
  if (!localPath) return
  invokeFsTrash(localPath).catch((error) =>
    logError(`[voice-jobs] delete failed ${id}: ${describeError(error)}`),
  )
}

export const isActiveVoiceJob = ({ status }: VoiceJob): boolean =>
  status === 'queued' || status === 'processing'

/** Projects belong to the computer, so another user may have had the voice made. */
export const isOwnVoiceJob = ({ userId }: VoiceJob): boolean =>
  userId === undefined || userId === signedInId()

/** Made, and still to be fetched. */
export const isToFetch = ({ status, downloadUrl, localPath, downloadExpired }: VoiceJob): boolean =>
  status === 'completed' && Boolean(downloadUrl) && !localPath && !downloadExpired

/** Whether a voice is being made that the application waits for. */
export function hasActiveVoiceJobsAnywhere(): boolean {
  const isWatched = ({ polledAt, updatedAt }: VoiceJob) =>
    Date.now() - Date.parse(polledAt ?? updatedAt) < UNWATCHED_AFTER_MS
  return voiceJobs.all().some((job) => isActiveVoiceJob(job) && isWatched(job))
}

export const useVoiceJobs = (projectId: string): VoiceJob[] => useAtom(voiceJobs.of(projectId))

export const useHasActiveVoiceJobs = (projectId: string): boolean =>
  useVoiceJobs(projectId).some(isActiveVoiceJob)

/** A voice that lies in the project's folder. */
export type VoiceFile = VoiceJob & { localPath: string }

export const useFinishedVoiceFiles = (projectId: string): VoiceFile[] =>
  useVoiceJobs(projectId).filter((job): job is VoiceFile => Boolean(job.localPath))

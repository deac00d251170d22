import { useAtom } from '@xstate/store-react'
import { invokeFsTrash } from '../../../client/ipcClient'
import { describeError, logError } from '../../../client/logging'
import { tellDeleted } from '../../../project/madeFiles'
import { allKeptJobs, changeKeptVoices, keptVoices } from './keptVoices'
import { isActiveVoiceJob, isVoiceFile, type VoiceFile, type VoiceJob, voiceJob } from './voiceJob'

/** While their project is open, the service is asked for its jobs every few seconds. */
const UNWATCHED_AFTER_MS = 60_000

/** The latest first; the same list until the next change. */
export const readVoiceJobs = (projectId: string): VoiceJob[] => keptVoices(projectId).shown.get()

/**
 * Changes the given fields of a job, or adds a whole new one. What comes late doesn't bring back a
 * job that the user has deleted.
 */
export function upsertVoiceJob(
  projectId: string,
  job: Partial<VoiceJob> & Pick<VoiceJob, 'id'>,
): void {
  const { jobs } = keptVoices(projectId).list.get()
  if (jobs.some(({ id }) => id === job.id)) {
    changeKeptVoices(projectId, {
      jobs: jobs.map((old) => (old.id === job.id ? { ...old, ...job } : old)),
    })
  } else {
    const { data: whole } = voiceJob.safeParse(job)
    if (whole) addVoiceJobs(projectId, [whole])
  }
}

/** Puts new jobs before the others. What the list has already stays as it is, and what was deleted away. */
export function addVoiceJobs(projectId: string, added: VoiceJob[]): void {
  const { jobs, deleted } = keptVoices(projectId).list.get()
  const known = new Set([...jobs.map(({ id }) => id), ...deleted])
  const fresh = added.filter(({ id }) => !known.has(id))
  if (fresh.length > 0) changeKeptVoices(projectId, { jobs: [...fresh, ...jobs] })
}

export const removeVoiceJob = (projectId: string, id: string): void =>
  removeVoiceJobs(projectId, new Set([id]))

export function removeVoiceJobs(projectId: string, ids: ReadonlySet<string>): void {
  if (ids.size === 0) return
  const { jobs, deleted } = keptVoices(projectId).list.get()
  changeKeptVoices(projectId, {
    jobs: jobs.filter(({ id }) => !ids.has(id)),
    deleted: [...new Set([...ids, ...deleted])],
  })
}

/** Forgets a job, and puts its file in the trash. */
export function deleteVoiceJob(projectId: string, { id, localPath }: VoiceJob): void {
  removeVoiceJob(projectId, id)
  if (!localPath) return
  invokeFsTrash(localPath).then(
    () => tellDeleted([localPath]),
    (error) => logError(`[voice-jobs] delete failed ${id}: ${describeError(error)}`),
  )
}

/** Hears of every change to the project's jobs until the returned function is called. */
export const subscribeVoiceJobs = (projectId: string, listener: () => void): (() => void) =>
  keptVoices(projectId).shown.subscribe(listener).unsubscribe

/** Whether a voice is being made that the application waits for. */
export function hasActiveVoiceJobsAnywhere(): boolean {
  const isWatched = ({ polledAt, updatedAt }: VoiceJob) =>
    Date.now() - Date.parse(polledAt ?? updatedAt) < UNWATCHED_AFTER_MS
  return allKeptJobs().some((job) => isActiveVoiceJob(job) && isWatched(job))
}

export const useVoiceJobs = (projectId: string): VoiceJob[] => useAtom(keptVoices(projectId).shown)

export const useHasActiveVoiceJobs = (projectId: string): boolean =>
  useVoiceJobs(projectId).some(isActiveVoiceJob)

export const useFinishedVoiceFiles = (projectId: string): VoiceFile[] =>
  useVoiceJobs(projectId).filter(isVoiceFile)

import { fileProblemIn, isFailure } from '../../../../common/errors'
import { VOICES_DIR } from '../../../../common/projects'
import { invokeFsTrash, invokeVoiceDownloadFile, joinHostPath } from '../../../client/ipcClient'
import { describeError, inBackground, logError, reportError } from '../../../client/logging'
import { tellMade, tellSaved } from '../../../project/madeFiles'
import type { OpenProject } from '../../../project/work'
import { hideMissingVoices } from './keptVoices'
import { fetchVoiceJob, VoiceHttpError } from './voiceClient'
import { isOwnVoiceJob, isToFetch, isUnfinished, type VoiceJob, voiceFileName } from './voiceJob'
import { readVoiceJobs, upsertVoiceJob } from './voiceJobs'

/** How often the service is asked for each voice that it makes. */
export const ASK_EVERY_MS = 3000
const MOST_AT_ONCE = 4

/** Still to come, and the service will tell the user who is signed in how far it is. */
export const isAwaited = (job: VoiceJob): boolean => isUnfinished(job) && isOwnVoiceJob(job)

/** Jobs that are just being asked for or fetched, also for a project that was closed meanwhile. */
const inHand = new Set<string>()

/**
 * Until the returned function is called, asks the service for the project's voices, and fetches those
 * that are made. The list of jobs tells all that comes of it.
 */
export function followVoiceJobs(project: OpenProject): () => void {
  const { id: projectId, dir } = project
  let hasEnded = false

  const find = (id: string) => readVoiceJobs(projectId).find((job) => job.id === id)
  const change = (id: string, fields: Partial<VoiceJob>) =>
    upsertVoiceJob(projectId, { id, updatedAt: new Date().toISOString(), ...fields })

  async function goThrough() {
    const due = readVoiceJobs(projectId).filter((job) => isAwaited(job) && !inHand.has(job.id))
    for (const { id } of due) inHand.add(id)
    const queue = due.values()
    const workOff = async () => {
      for (const job of queue) {
        if (!hasEnded) await advance(job)
        inHand.delete(job.id)
      }
    }
    await Promise.all(Array.from({ length: MOST_AT_ONCE }, workOff))
  }

  async function advance({ id, status }: VoiceJob) {
    if (status !== 'completed') {
      const news = await newsOf(id)
      if (news) change(id, { ...news, polledAt: new Date().toISOString() })
    }
    const job = find(id)
    if (job && isToFetch(job) && !hasEnded) await fetchFile(job)
  }

  async function fetchFile(job: VoiceJob, isLinkNew = false) {
    const { id, downloadUrl = '' } = job
    const path = joinHostPath(dir, VOICES_DIR, voiceFileName(id))
    try {
      await invokeVoiceDownloadFile(downloadUrl, path)
    } catch (error) {
      const hasExpired = isFailure(error, 'VoiceDownloadError') && error.reason === 'linkEnded'
      if (hasExpired && !isLinkNew) return fetchWithNewLink(job)
      logError(`[voice-jobs] auto-download failed ${id}: ${describeError(error)}`)
      if (!job.downloadFailed) reportError('voice_auto_download_failed', error, { job_id: id })
      const failure = { downloadFailed: true, downloadProblem: fileProblemIn(error) }
      return change(id, hasExpired ? { downloadExpired: true } : failure)
    }
    // The user may have deleted the voice meanwhile.
    if (!find(id)) return inBackground(invokeFsTrash(path))
    change(id, { localPath: path, downloadFailed: false, downloadProblem: undefined })
    tellSaved([path])
    tellMade([path])
  }

  async function fetchWithNewLink(job: VoiceJob) {
    const news = await newsOf(job.id)
    if (!news) return // the service doesn't answer now
    const { status, downloadUrl } = news
    if (status !== 'completed' || !downloadUrl) return change(job.id, { downloadExpired: true })
    change(job.id, { downloadUrl })
    await fetchFile({ ...job, downloadUrl }, true)
  }

  const lookForFiles = () => inBackground(hideMissingVoices(project))

  goThrough()
  const timer = setInterval(goThrough, ASK_EVERY_MS)
  addEventListener('focus', lookForFiles)
  return () => {
    hasEnded = true
    clearInterval(timer)
    removeEventListener('focus', lookForFiles)
  }
}

type News = Partial<VoiceJob> & Pick<VoiceJob, 'status'>

/** How far the service is with a job; null when it doesn't say. One that it doesn't know has failed. */
async function newsOf(id: string): Promise<News | null> {
  const answer = await fetchVoiceJob(id)
  if (answer instanceof VoiceHttpError && answer.status === 404) return { status: 'failed' }
  if (answer instanceof Error) return null
  const { status, updatedAt, queuePosition, downloadUrl, errorMessage } = answer
  return { status, updatedAt, queuePosition, downloadUrl, errorMessage }
}

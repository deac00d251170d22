import { z } from 'zod'
import { flag, maybe, text } from '../../../../common/checks'
import { toSafeFileName } from '../../../../common/fileNames'
import { voiceJobRecord } from '../../../../common/voice'
import { signedInId } from '../../../online/account'

/** The sections of a video that voices are made for, in playing order. */
export const VOICE_SECTIONS = ['open', 'body', 'end'] as const

/** A recording on this computer, and what is said in it. */
export const recording = z.object({ path: text, text })
export type Recording = z.infer<typeof recording>

/** A voice that the project has had made, with what the service doesn't know of it. */
export const voiceJob = voiceJobRecord.extend({
  /** Who has paid for it: the service tells nobody else of it. Earlier versions didn't note it. */
  userId: maybe(text),
  /** What is read. */
  text: maybe(text),
  /** From which the voice was taken, until the user has that among their own voices. */
  recording: maybe(recording),
  /** Of a batch only. */
  section: maybe(z.enum(VOICE_SECTIONS)),
  /** When the service last told of it, as an ISO date. */
  polledAt: maybe(text),
  /** The finished file; absent until it is downloaded. */
  localPath: maybe(text),
  /** The last download failed, but another may succeed. */
  downloadFailed: maybe(flag),
  /** Of the disk, for which it failed. */
  downloadProblem: maybe(text),
  /** The service no longer has the file. */
  downloadExpired: maybe(flag),
})
export type VoiceJob = z.infer<typeof voiceJob>

/** Voices that the service has just accepted. */
export function newVoiceJobs(
  jobs: (Pick<VoiceJob, 'id' | 'kind' | 'section' | 'queuePosition'> & { text: string })[],
  recording?: Recording,
): VoiceJob[] {
  const now = new Date().toISOString()
  const fields = { status: 'queued', createdAt: now, updatedAt: now, userId: signedInId() } as const
  return jobs.map((job, index) => ({
    ...job,
    ...fields,
    charCount: job.text.length,
    ...(index === 0 && { recording }), // to keep it once is enough
  }))
}

export const isActiveVoiceJob = ({ status }: VoiceJob): boolean =>
  status === 'queued' || status === 'processing'

/** Of voices that there are or will be. */
export const countVoices = (jobs: VoiceJob[]): number =>
  jobs.filter(({ status }) => status !== 'failed').length

/** Projects belong to the computer, so another user may have had the voice made. */
export const isOwnVoiceJob = ({ userId }: VoiceJob): boolean =>
  userId === undefined || userId === signedInId()

/** Made, and still to be fetched. */
export const isToFetch = ({ status, downloadUrl, localPath, downloadExpired }: VoiceJob): boolean =>
  status === 'completed' && Boolean(downloadUrl) && !localPath && !downloadExpired

/** It is still to come. */
export const isUnfinished = (job: VoiceJob): boolean => isActiveVoiceJob(job) || isToFetch(job)

/** Of its sound, in the project's folder. */
export const voiceFileName = (id: string): string => toSafeFileName(`voice_${id}.wav`)

/** A voice that lies in the project's folder. */
export type VoiceFile = VoiceJob & { localPath: string }

export const isVoiceFile = (job: VoiceJob): job is VoiceFile => Boolean(job.localPath)

import type { VoiceBatchBox } from './voiceBatch'
import { jobIdsOf } from './voiceBatchDraft'
import { isVoiceFile, type VoiceFile, type VoiceJob } from './voiceJob'

/** Those that read the text of a box as it is now, the latest last. */
const jobsOf = (box: VoiceBatchBox, jobs: VoiceJob[]): VoiceJob[] =>
  jobIdsOf(box).flatMap((id) => jobs.filter((job) => job.id === id && job.text === box.text.trim()))

/** The job of a box, unless it is to be made again. A text that comes back has its own, which is paid for. */
export const boxJob = (box: VoiceBatchBox, jobs: VoiceJob[]): VoiceJob | undefined =>
  box.jobId ? jobsOf(box, jobs).at(-1) : undefined

/** Whether the voice of a box is still to be made. */
export function isBoxPending(box: VoiceBatchBox, jobs: VoiceJob[]): boolean {
  const job = boxJob(box, jobs)
  return box.text.trim() !== '' && (!job || job.status === 'failed')
}

/** The voice that reads the text of a box. Until another has arrived in its place, that is the one before. */
export const boxVoice = (box: VoiceBatchBox, jobs: VoiceJob[]): VoiceFile | undefined =>
  jobsOf(box, jobs).findLast(isVoiceFile)

/** The box with the voice that it has, if that was to be made again. */
export function withKeptVoice(box: VoiceBatchBox, jobs: VoiceJob[]): VoiceBatchBox {
  const voice = isBoxPending(box, jobs) && boxVoice(box, jobs)
  if (!voice) return box
  return {
    ...box,
    jobId: voice.id,
    earlierJobIds: jobIdsOf(box).filter((id) => id !== voice.id),
  }
}

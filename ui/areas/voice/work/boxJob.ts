import type { VoiceBatchBox } from './voiceBatch'
import { jobIdsOf } from './voiceBatchDraft'
import { isVoiceFile, type VoiceFile, type VoiceJob } from './voiceJob'

const isOf = ({ text }: VoiceBatchBox, job: VoiceJob) => job.text === text.trim()

/** The job of a box, unless its text has changed since. */
export const boxJob = (box: VoiceBatchBox, jobs: VoiceJob[]): VoiceJob | undefined =>
  jobs.find((job) => job.id === box.jobId && isOf(box, job))

/** Whether the voice of a box is still to be made. */
export function isBoxPending(box: VoiceBatchBox, jobs: VoiceJob[]): boolean {
  const job = boxJob(box, jobs)
  return box.text.trim() !== '' && (!job || job.status === 'failed')
}

/** The voice that reads the text of a box. Until another has arrived in its place, that is the one before. */
export function boxVoice(box: VoiceBatchBox, jobs: VoiceJob[]): VoiceFile | undefined {
  return jobIdsOf(box)
    .flatMap((id) => jobs.filter((job) => job.id === id && isOf(box, job)))
    .findLast(isVoiceFile)
}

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

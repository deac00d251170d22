import type { VoiceBatchBox } from './voiceBatch'
import type { VoiceJob } from './voiceJob'

/** The job of a box, unless its text has changed since. */
export const boxJob = (box: VoiceBatchBox, jobs: VoiceJob[]): VoiceJob | undefined =>
  jobs.find(({ id, text }) => id === box.jobId && text === box.text.trim())

/** Whether the voice of a box is still to be made. */
export function isBoxPending(box: VoiceBatchBox, jobs: VoiceJob[]): boolean {
  const job = boxJob(box, jobs)
  return box.text.trim() !== '' && (!job || job.status === 'failed')
}

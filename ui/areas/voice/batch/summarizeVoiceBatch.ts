/*
 * Derives the whole state of a batch from its boxes and jobs, storing nothing. Each box is first
 * paired with its job, and the counts, costs and paths are then filtered from that one list.
 */
import { isActiveVoiceJob, VOICE_SECTIONS, type VoiceJob } from '../voiceJobs'
import type { BySection, VoiceBatchBox, VoiceBatchSummary } from './voiceBatch'
import { bySection } from './voiceBatchDraft'

/** The voice that was made of the text as it is now. */
function boxJob({ jobId, text }: VoiceBatchBox, jobs: VoiceJob[]) {
  // Job texts are compared with the trimmed box text, so added outer spaces don't ask for a new
  // voice. Undoing an edit makes the old job count again.
  return jobs.find((job) => job.id === jobId && job.text === text.trim())
}

export const charsIn = (items: { text: string }[]): number =>
  items.reduce((sum, { text }) => sum + text.length, 0)

export function summarizeVoiceBatch(
  boxes: BySection<VoiceBatchBox[]>,
  jobs: VoiceJob[],
): VoiceBatchSummary {
  const all = VOICE_SECTIONS.flatMap((section) =>
    boxes[section].map((box) => ({
      ...{ section, boxId: box.id, text: box.text.trim() },
      job: boxJob(box, jobs),
    })),
  )
  // Empty boxes are skipped. A failed job counts here and under started.
  const pending = all
    .filter(({ text, job }) => text !== '' && (!job || job.status === 'failed'))
    .map(({ section, boxId, text }) => ({ section, boxId, text }))
  // The empty array drops boxes without a job.
  const made = all.flatMap(({ job }) => job ?? [])
  const done = made.filter(({ status }) => status === 'completed')
  const missing = done.filter(({ localPath }) => !localPath)
  // Completed and still to be fetched: there is an address, it hasn't expired, and no local file
  // exists yet.
  const saving = missing.filter((job) => !job.downloadExpired && job.downloadUrl)

  return {
    pending,
    pendingBySection: bySection((name) => pending.filter(({ section }) => section === name).length),
    credits: charsIn(pending),
    started: made.length,
    running: made.filter(isActiveVoiceJob).length,
    done: done.length,
    failed: made.filter(({ status }) => status === 'failed').length,
    saving: saving.length,
    saveFailed: saving.filter(({ downloadFailed }) => downloadFailed).length,
    expired: missing.filter(({ downloadExpired }) => downloadExpired).length,
    spent: done.reduce((sum, { charCount }) => sum + charCount, 0),
    readyPaths: bySection((name) =>
      all.flatMap(({ section, job }) =>
        section === name && job?.status === 'completed' ? (job.localPath ?? []) : [],
      ),
    ),
  }
}

/*
 * Builds complete voice batches and voice jobs for samples, from just the fields that a caller
 * cares about. Defaults are spread first and the caller's values last, so the caller wins.
 */
import type { VoiceBatch, VoiceBatchSummary } from '../work/voiceBatch'
import type { VoiceJob } from '../work/voiceJobs'

const nothing: VoiceBatchSummary = {
  ...{ pending: [], pendingBySection: { open: 0, body: 0, end: 0 }, credits: 0 },
  ...{ started: 0, running: 0, done: 0, failed: 0, saving: 0, saveFailed: 0, expired: 0, spent: 0 },
  readyPaths: { open: [], body: [], end: [] },
}

/** A batch whose controls do nothing. The jobs of its boxes have the ids "0", "1" and so on. */
export function sampleBatch(
  texts: string[],
  summary?: Partial<VoiceBatchSummary>,
  batch?: Partial<VoiceBatch>,
): VoiceBatch {
  // The index serves as both box id and job id. Four texts are split as "0" and "1" in open, "2"
  // in body and "3" in end; further ones also go to end. A summary inside the batch argument
  // replaces the merged one as a whole.
  const boxes = texts.map((text, index) => ({ id: `${index}`, text, jobId: `${index}` }))
  return {
    active: true,
    boxes: { open: boxes.slice(0, 2), body: boxes.slice(2, 3), end: boxes.slice(3) },
    summary: { ...nothing, ...summary },
    ...{ missing: 0, balance: 5000, sourceReady: true, isFull: false },
    ...{ submitting: false, errorKey: null, canSubmit: false },
    ...{ setMode() {}, enable() {}, submit() {}, addBox() {}, removeBox() {} },
    ...{ setBoxText() {}, redoBox() {}, redoAll() {}, reset() {} },
    ...batch,
  }
}

export const sampleJob = (id: string, job: Partial<VoiceJob>): VoiceJob => ({
  ...{ id, kind: 'clone', status: 'completed', charCount: 1, createdAt: '', updatedAt: '' },
  ...job,
})

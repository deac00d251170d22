/*
 * Sends the pending texts as one request and records a queued job for each of them. Ids are
 * reserved and saved first, then the request goes out, and after that the jobs are stored and the
 * boxes linked to them. The attempt stays in the draft until the end, so a failed send can be
 * repeated under the same ids.
 */
import { trackFlowStart } from '../../../online/trackFlow'
import { isSaved } from '../../../project/backgroundSaves'
import { submitFormOf } from '../form/submitForm'
import type { VoiceSettings } from '../form/voiceSettings'
import { uploadReference } from '../uploadReference'
import { buildVoiceSubmitBody, originOf, submitVoiceBatch } from '../voiceClient'
import { upsertVoiceJob } from '../voiceJobs'
import { accepted, problemIn, VoiceNotSent } from '../voiceProblem'
import type { VoiceWork } from '../voiceWork'
import { charsIn } from './summarizeVoiceBatch'
import type { VoiceBatchBox, VoiceBatchPendingItem, VoiceBatchProblem } from './voiceBatch'
import { changeBoxes, type VoiceBatchDraft } from './voiceBatchDraft'

/** Has each text read in the voice that the user has chosen. Answers why not, or null. */
export async function sendVoiceBatch(
  work: VoiceWork,
  pending: VoiceBatchPendingItem[],
): Promise<VoiceBatchProblem | null> {
  // Clears the last error together with the start, so an old message isn't shown during a new
  // attempt.
  work.batchStatus.set({ submitting: true, errorKey: null })
  const errorKey = await send(work, pending).then(() => null, problemIn)
  work.batchStatus.set({ submitting: false, errorKey })
  return errorKey
}

/**
 * The text is left empty because the items carry the texts.
 */
const formOf = (settings: VoiceSettings) => submitFormOf({ ...settings, text: '' })

/**
 * Covers the voice settings as well as the box ids, sections, texts and their order, so a change
 * in any of these leads to new ids.
 */
const signatureOf = (settings: VoiceSettings, pending: VoiceBatchPendingItem[]) =>
  JSON.stringify([formOf(settings), pending])

/** Whether just this was sent before, and perhaps accepted: then it isn't paid for again. */
export const isSentAgain = (
  { attempt }: VoiceBatchDraft,
  settings: VoiceSettings,
  pending: VoiceBatchPendingItem[],
): boolean => attempt?.signature === signatureOf(settings, pending)

async function send(work: VoiceWork, pending: VoiceBatchPendingItem[]) {
  const { project, batch } = work
  const settings = work.settings.get()
  const form = formOf(settings)
  const { kind } = form
  trackFlowStart('voice', {
    ...{ kind, source: originOf(form), chars: charsIn(pending), count: pending.length },
  })

  // Just a cloned voice with a recording needs an upload; otherwise the key is null.
  const refAudioPath = form.kind === 'clone' && form.refAudioPath
  const refAudioKey = refAudioPath ? await uploadReference(refAudioPath) : null
  const items = await reserveIds(work, signatureOf(settings, pending), pending)
  const { text: _, ...voice } = buildVoiceSubmitBody({ pendingForm: form, refAudioKey })
  const request = { ...voice, items: items.map(({ id, text }) => ({ id, text })) }
  accepted(await submitVoiceBatch(request), 'voice.errors.submitFailed')

  const now = new Date().toISOString()
  const job = { kind, status: 'queued', createdAt: now, updatedAt: now } as const
  for (const { id, text, section } of items.toReversed()) {
    upsertVoiceJob(project.id, { ...job, id, text, section, charCount: text.length })
  }
  // A box that wasn't part of this batch isn't in the map and keeps the job it had.
  const jobIds = new Map(items.map(({ boxId, id }) => [boxId, id]))
  const linked = (box: VoiceBatchBox) => ({ ...box, jobId: jobIds.get(box.id) ?? box.jobId })
  // Works on the draft as it is now, so edits made during the wait survive.
  batch.set((draft) => ({
    ...changeBoxes(draft, (boxes) => boxes.map(linked)),
    attempt: undefined,
  }))
}

/** The ids are on the disk before anything is sent, so that nothing is paid for twice. */
async function reserveIds(
  { project, batch }: VoiceWork,
  signature: string,
  pending: VoiceBatchPendingItem[],
) {
  // The same signature takes the old ids again; otherwise each item gets a fresh one.
  const last = batch.get().attempt
  const items =
    last?.signature === signature
      ? last.items
      : pending.map((item) => ({ ...item, id: crypto.randomUUID() }))
  batch.set((draft) => ({ ...draft, attempt: { signature, items } }))
  if (await isSaved(project.dir, 'voice-batch')) return items
  throw new VoiceNotSent({ problem: 'voice.errors.submitFailed' })
}

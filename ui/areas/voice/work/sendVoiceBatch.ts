import type { VoiceKind } from '../../../../common/voice'
import { trackFlowStart } from '../../../online/trackFlow'
import { isSaved } from '../../../project/backgroundSaves'
import { areVoicesSaved } from './keptVoices'
import { submitFormOf } from './submitForm'
import { charsIn, summarizeVoiceBatch } from './summarizeVoiceBatch'
import { uploadReference } from './uploadReference'
import type { VoiceBatchBox } from './voiceBatch'
import { changeBoxes, type VoiceBatchDraft, withoutVoice } from './voiceBatchDraft'
import {
  buildVoiceSubmitBody,
  fetchVoiceJob,
  originOf,
  recordingOf,
  submitVoiceBatch,
  VoiceHttpError,
  type VoiceSubmitForm,
} from './voiceClient'
import { newVoiceJobs } from './voiceJob'
import { addVoiceJobs, readVoiceJobs } from './voiceJobs'
import { accepted, problemIn, VoiceNotSent, type VoiceProblem } from './voiceProblem'
import type { VoiceStore } from './voiceStore'

/** Once it is sure that nothing of the last batch is paid for, the balance counts for the next one. */
async function forgetRefused(store: VoiceStore) {
  await takeUpBatch(store)
  store.batch.set((draft) => ({ ...draft, attempt: undefined }))
}

type Attempt = NonNullable<VoiceBatchDraft['attempt']>

/**
 * Has each text that still needs a voice read in the chosen one. Answers why not, or null. Whether a
 * batch that was cancelled is paid for is found out before the next one.
 */
export async function sendVoiceBatch(
  store: VoiceStore,
  cancelled: AbortSignal,
): Promise<VoiceProblem | null> {
  store.batchStatus.set({ submitting: true, errorKey: null })
  const whenCancelled = new Promise<null>((resolve) =>
    cancelled.addEventListener('abort', () => resolve(null)),
  )
  const sent = send(store, cancelled).then(() => null, problemIn)
  const errorKey = await Promise.race([sent, whenCancelled])
  if (errorKey === 'voice.insufficientCredits') await forgetRefused(store).catch(() => {})
  store.batchStatus.set({ submitting: false, errorKey })
  return errorKey
}

async function send(store: VoiceStore, cancelled: AbortSignal) {
  const form = submitFormOf({ ...store.settings.get(), text: '' })
  if (nextAttempt(store, form) !== store.batch.get().attempt) await takeUpBatch(store)
  const attempt = nextAttempt(store, form)
  const { items } = attempt
  if (items.length === 0) return

  const { kind } = form
  trackFlowStart('voice', {
    kind,
    source: originOf(form),
    chars: charsIn(items),
    count: items.length,
  })
  const { recording } = attempt
  const refAudioKey = recording ? await uploadReference(recording.path) : null
  cancelled.throwIfAborted()
  // The ids are on the disk before anything is sent, so that nothing is paid for twice.
  store.batch.set((draft) => ({ ...draft, attempt }))
  if (!(await isSaved(store.project.dir, 'voice-batch'))) {
    throw new VoiceNotSent({ problem: 'voice.errors.submitFailed' })
  }
  cancelled.throwIfAborted()
  const { text: _, ...voice } = buildVoiceSubmitBody({ pendingForm: form, refAudioKey })
  const request = { ...voice, items: items.map(({ id, text }) => ({ id, text })) }
  accepted(await submitVoiceBatch(request, cancelled), 'voice.errors.submitFailed')
  await takeJobs(store, kind, attempt)
}

/** All texts that still need a voice. If just these were sent last, it is the same attempt. */
function nextAttempt({ project, batch }: VoiceStore, form: VoiceSubmitForm): Attempt {
  const { boxes, attempt: last } = batch.get()
  const { pending } = summarizeVoiceBatch(boxes, readVoiceJobs(project.id))
  const signature = JSON.stringify([form, pending])
  if (last?.signature === signature) return last
  const items = pending.map((item) => ({ ...item, id: crypto.randomUUID() }))
  return { signature, items, recording: recordingOf(form) }
}

/**
 * The service may have accepted the last batch although its answer never came. Then only the draft
 * tells of these voices, which are paid for. Fails while the service doesn't say.
 */
export async function takeUpBatch(store: VoiceStore): Promise<void> {
  const { attempt } = store.batch.get()
  if (!attempt?.items[0]) return
  const answer = await fetchVoiceJob(attempt.items[0].id)
  if (answer instanceof VoiceHttpError && answer.status === 404) return
  const { kind } = accepted(answer, 'voice.errors.submitFailed')
  if (store.batch.get().attempt === attempt) await takeJobs(store, kind, attempt)
}

/** Puts the jobs into the list that the service has accepted. */
async function takeJobs({ project, batch }: VoiceStore, kind: VoiceKind, attempt: Attempt) {
  const { items, recording } = attempt
  addVoiceJobs(
    project.id,
    newVoiceJobs(
      items.map(({ id, text, section }) => ({ id, kind, text, section })),
      recording,
    ),
  )
  await areVoicesSaved(project.dir) // only then the draft may forget them
  const jobIds = new Map(items.map(({ boxId, id }) => [boxId, id]))
  const linked = (box: VoiceBatchBox) => {
    const jobId = jobIds.get(box.id)
    return jobId ? { ...withoutVoice(box), jobId } : box
  }
  batch.set((draft) => ({
    ...changeBoxes(draft, (boxes) => boxes.map(linked)),
    attempt: draft.attempt?.items === items ? undefined : draft.attempt,
  }))
}

/*
 * Joins the stored draft, the voice settings, the jobs and the credit balance into what the batch
 * views show and call. Edits go through one helper that also clears the last error, while the
 * summary is worked out anew on each render. Submitting hands over to the sender, then refreshes
 * the credits and handles what follows for the chosen voice.
 */
import { useQueryClient } from '@tanstack/react-query'
import { useAtom } from '@xstate/store-react'
import { useWork } from '../../../project/work'
import { sendVoiceBatch } from '../work/sendVoiceBatch'
import { summarizeVoiceBatch } from '../work/summarizeVoiceBatch'
import { voiceCreditsQuery } from '../work/useVoiceCredits'
import { MAX_BATCH_BOXES, type VoiceBatch, type VoiceBatchBox } from '../work/voiceBatch'
import { changeBoxes, newBox, type VoiceBatchDraft, voiceBatchDraft } from '../work/voiceBatchDraft'
import { useVoiceJobs } from '../work/voiceJobs'
import { DEFAULT_VOICE_SOURCE } from '../work/voiceSource'
import { voiceWork } from '../work/voiceWork'

/** What `useVoiceFlow` tells of the voice that reads all of them. */
interface VoiceFlow {
  /**
   * Null while no balance is known; a shortage is then not claimed.
   */
  balance: number | null
  sourceReady: boolean
  /** A single voice is being made. */
  isBusy: boolean
  saveUploadedVoice(clip: { audioPath: string; refText: string }): void
}

/** The texts of a batch, and how far their voices are. */
export function useVoiceBatch(flow: VoiceFlow): VoiceBatch {
  const work = useWork(voiceWork)
  const draft = useAtom(work.batch)
  const settings = useAtom(work.settings)
  const { submitting, errorKey } = useAtom(work.batchStatus)
  const queryClient = useQueryClient()

  const { boxes } = draft
  const { balance, sourceReady } = flow
  const summary = summarizeVoiceBatch(boxes, useVoiceJobs(work.project.id))
  // Needing 120 credits with a balance of 100 gives a missing amount of 20, which blocks the
  // submit. With a balance of 150 it is 0, never negative.
  const { pending, credits } = summary
  // After an attempt, only the service can tell what is paid for already.
  const missing = balance === null || draft.attempt ? 0 : Math.max(0, credits - balance)
  const canSubmit =
    sourceReady && pending.length > 0 && missing === 0 && !flow.isBusy && !submitting
  // Empty boxes count towards the limit too.
  const isFull = Object.values(boxes).flat().length >= MAX_BATCH_BOXES

  // Passes an updater, so edits in quick succession build on each other and not on the draft of
  // the last render.
  function change(how: Parameters<typeof changeBoxes>[1]) {
    work.batchStatus.set((status) => ({ ...status, errorKey: null }))
    work.batch.set((last) => changeBoxes(last, how))
  }
  const changeEach = (how: (box: VoiceBatchBox) => VoiceBatchBox) =>
    change((boxes) => boxes.map(how))
  const setMode = (mode: VoiceBatchDraft['mode']) => work.batch.set((last) => ({ ...last, mode }))

  async function submit() {
    // canSubmit belongs to the render in which the handler was made, so a second press before the
    // next render is caught by reading the atom directly.
    if (!canSubmit || work.batchStatus.get().submitting) return // pressed twice
    const { mode, cloneSource } = settings
    const problem = await sendVoiceBatch(work)
    // Runs after a failure as well, since the balance may have changed all the same.
    queryClient.invalidateQueries(voiceCreditsQuery)
    if (problem === 'voice.errors.audioFileMissing') {
      const cloneSource = { ...DEFAULT_VOICE_SOURCE, sourceType: 'user' } as const
      work.settings.set((last) => ({ ...last, cloneSource }))
    }
    if (!problem && mode === 'clone' && cloneSource.sourceType === 'upload') {
      const { refAudioPath: audioPath, refText } = cloneSource
      flow.saveUploadedVoice({ audioPath, refText: refText.trim() })
    }
  }

  return {
    ...{ boxes, summary, missing, balance, sourceReady, isFull, submitting, errorKey, canSubmit },
    active: draft.mode === 'batch',
    setMode,
    enable: () => setMode('batch'),
    submit,
    addBox: (section) =>
      !isFull && change((boxes, name) => (name === section ? [...boxes, newBox()] : boxes)),
    // Box ids are random UUIDs and so unique across sections, which makes the section unnecessary
    // here.
    removeBox: (_section, boxId) => change((boxes) => boxes.filter(({ id }) => id !== boxId)),
    setBoxText: (boxId, text) => changeEach((box) => (box.id === boxId ? { ...box, text } : box)),
    // Without its job id the box finds no job, so its text becomes pending again.
    redoBox: (boxId) =>
      changeEach((box) => (box.id === boxId ? { ...box, jobId: undefined } : box)),
    redoAll: () => changeEach((box) => ({ ...box, jobId: undefined })),
    // Drops the boxes but keeps the mode and the attempt.
    reset() {
      work.batchStatus.set({ submitting: false, errorKey: null })
      work.batch.set(({ mode, attempt }) => voiceBatchDraft.parse({ mode, attempt }))
    },
  }
}

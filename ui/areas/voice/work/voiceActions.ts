import type { SttLanguage } from '../../../../common/speech'
import type { UserVoice } from '../../../../common/voice'
import { invokeFsExists } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { queryClient } from '../../../client/queryClient'
import { withKeptVoice } from './boxJob'
import { listAgain, removeOwnVoice, renameOwnVoice } from './ownVoices'
import { keepDesigned } from './recording/keepVoice'
import { askForRecording, pickRecording } from './recording/pickRecording'
import { sendVoiceBatch } from './sendVoiceBatch'
import { submitFormOf } from './submitForm'
import { MAX_BATCH_BOXES, type VoiceBatchBox, type VoiceSection } from './voiceBatch'
import {
  changeBoxes,
  newBox,
  type VoiceBatchDraft,
  voiceBatchDraft,
  withoutVoice,
} from './voiceBatchDraft'
import { voiceCreditsQuery } from './voiceCredits'
import type { VoiceJob } from './voiceJob'
import { deleteVoiceJob, readVoiceJobs } from './voiceJobs'
import { voiceSettings } from './voiceSettings'
import { DEFAULT_VOICE_SOURCE, type VoiceGenMode } from './voiceSource'
import type { VoiceStore } from './voiceStore'

export type VoiceActions = ReturnType<typeof actionsOn>

export const actionsOn = (store: VoiceStore) => ({ ...formActions(store), ...batchActions(store) })

/** Its file is gone. */
const forgetRecording = (store: VoiceStore) =>
  store.change({ cloneSource: { ...DEFAULT_VOICE_SOURCE, sourceType: 'user' } })

/** What the user does to have one voice made, and to choose the one that reads. */
function formActions(store: VoiceStore) {
  const { project, settings, voiceRef, recording, leftRecording, refLanguage, problem } = store

  return {
    handleSettingsChange: store.change,
    handleVoiceChoice: store.choose,
    /** A voice that was chosen for cloning is chosen no longer. */
    handleGenModeChange(genMode: VoiceGenMode) {
      problem.set(null)
      if (genMode === 'design') return store.change({ mode: 'design' })
      store.change({ mode: 'clone' })
      store.choose({ sourceType: genMode === 'mine' ? 'user' : 'template' })
    },

    /** The user goes on with the recording that they were adding, or begins with one. */
    handleAddVoice() {
      const left = leftRecording.get()
      leftRecording.set(null)
      if (!left) return store.choose({ sourceType: 'upload' })
      store.change({ cloneSource: left.source })
      recording.set(left.recording)
      const { probe, path } = left.recording
      if (probe.status === 'probing') inBackground(pickRecording(store, path)) // nobody waited for that clip
    },
    /** Without a path, the user is asked for a file. */
    async handlePickAudio(path?: string) {
      const picked = path ?? (await askForRecording())
      if (picked) await pickRecording(store, picked)
    },
    handleRefLanguageChange(language: SttLanguage) {
      refLanguage.set(language)
      const picked = recording.get()
      if (picked) inBackground(pickRecording(store, picked.path))
    },
    /** For when there is speech recognition now; what the user has written stays. */
    handleListenAgain() {
      const picked = recording.get()
      const { refText } = settings.get().cloneSource
      const isBusy = picked?.probe.status === 'probing'
      if (picked && !isBusy && refText.trim() === '')
        inBackground(pickRecording(store, picked.path))
    },
    /** The user says that the text is what the recording says, or no longer. */
    handleConfirmChange: (isConfirmed: boolean) =>
      recording.set((last) => last && { ...last, isConfirmed }),

    handleReloadVoices: () => inBackground(listAgain()),
    handleRenameVoice({ id, name }: UserVoice, newName: string) {
      const trimmed = newName.trim()
      if (trimmed !== '' && trimmed !== name) inBackground(renameOwnVoice(id, trimmed))
    },
    handleRemoveVoice({ id }: UserVoice) {
      inBackground(removeOwnVoice(id))
      if (settings.get().cloneSource.userVoiceId === id) store.choose({})
    },

    /** Tells whether the text was sent off. */
    async handleSubmit(): Promise<boolean> {
      const form = submitFormOf(settings.get())
      const audioPath = form.kind === 'clone' && form.refAudioPath
      if (audioPath && !(await invokeFsExists(audioPath).catch(() => true))) {
        forgetRecording(store)
        problem.set('voice.errors.audioFileMissing')
        return false
      }
      problem.set(null)
      voiceRef.send({ type: 'SUBMIT', form })
      return true
    },
    handleKeepVoice: (job: VoiceJob, name: string) => keepDesigned(store, job, name),
    handleDeleteJob: (job: VoiceJob) => deleteVoiceJob(project.id, job),

    handleReset() {
      settings.set(voiceSettings.parse(null))
      leftRecording.set(null)
      problem.set(null)
      voiceRef.send({ type: 'RESET' })
      store.batchStatus.set({ submitting: false, errorKey: null })
      store.batch.set(({ mode, attempt }) => voiceBatchDraft.parse({ mode, attempt }))
    },
  }
}

/** What the user does to have many texts read at once. */
function batchActions(store: VoiceStore) {
  const { project, batch, batchStatus } = store
  function change(how: Parameters<typeof changeBoxes>[1]) {
    batchStatus.set((status) => ({ ...status, errorKey: null }))
    batch.set((last) => changeBoxes(last, how))
  }
  const changeEach = (how: (box: VoiceBatchBox) => VoiceBatchBox) =>
    change((boxes) => boxes.map(how))
  let sending = new AbortController()
  const isFull = () => Object.values(batch.get().boxes).flat().length >= MAX_BATCH_BOXES

  return {
    handleBatchMode: (mode: VoiceBatchDraft['mode']) => batch.set((last) => ({ ...last, mode })),
    handleAddBox: (section: VoiceSection) =>
      !isFull() && change((boxes, name) => (name === section ? [...boxes, newBox()] : boxes)),
    handleRemoveBox: (boxId: string) => change((boxes) => boxes.filter(({ id }) => id !== boxId)),
    handleBoxText: (boxId: string, text: string) =>
      changeEach((box) => (box.id === boxId ? { ...box, text } : box)),
    /** Has the box's voice made again with the next batch. */
    handleRedoBox: (boxId: string) =>
      changeEach((box) => (box.id === boxId ? withoutVoice(box) : box)),
    handleRedoAll: () => changeEach(withoutVoice),
    /** Without an id, all boxes keep the voices that they have. */
    handleKeepVoices(boxId?: string) {
      const jobs = readVoiceJobs(project.id)
      changeEach((box) => (box.id === (boxId ?? box.id) ? withKeptVoice(box, jobs) : box))
    },

    async handleSubmitBatch() {
      if (batchStatus.get().submitting) return // pressed twice
      sending = new AbortController()
      const errorKey = await sendVoiceBatch(store, sending.signal)
      queryClient.invalidateQueries(voiceCreditsQuery)
      if (errorKey === 'voice.errors.audioFileMissing') forgetRecording(store)
    },
    handleCancelBatch: () => sending.abort(),
  }
}

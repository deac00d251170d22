import type { SnapshotFrom } from 'xstate'
import type { UserVoice } from '../../../../common/voice'
import { storedLanguage } from '../../../i18n/i18n'
import { voiceSourceProblem } from './submitForm'
import { summarizeVoiceBatch } from './summarizeVoiceBatch'
import { MAX_BATCH_BOXES } from './voiceBatch'
import type { VoiceCredits } from './voiceClient'
import { isActiveVoiceJob, isOwnVoiceJob } from './voiceJob'
import { readVoiceJobs } from './voiceJobs'
import type { voiceMachine } from './voiceMachine'
import type { VoiceStore } from './voiceStore'

/** What the user has filled in, and how far the project's voices are. */
export function stateOf({ project, batch, ...store }: VoiceStore) {
  const { mode, boxes, attempt } = batch.get()
  const jobs = readVoiceJobs(project.id)
  return {
    settings: store.settings.get(),
    recording: store.recording.get(),
    refLanguage: store.refLanguage.get(),
    problem: store.problem.get(),
    keptJobId: store.keptJobId.get(),
    jobs,
    /** A voice of the user's is being made. */
    hasPending: jobs.some((job) => isActiveVoiceJob(job) && isOwnVoiceJob(job)),
    batch: {
      ...store.batchStatus.get(),
      /** Whether the user makes many voices rather than one. */
      active: mode === 'batch',
      boxes,
      summary: summarizeVoiceBatch(boxes, jobs),
      /** There can be no more boxes. */
      isFull: Object.values(boxes).flat().length >= MAX_BATCH_BOXES,
      /** Only the service can tell what of the last batch is paid for already. */
      isUncertain: attempt !== undefined,
    },
  }
}

export type VoiceWorkState = ReturnType<typeof stateOf>

/** What the host and the service say, as far as they have answered. */
export interface VoiceAnswers {
  knowsWords?: boolean
  credits?: VoiceCredits
  /** Those that the user keeps. */
  voices?: UserVoice[]
  areVoicesMissing?: boolean
}

export type VoiceState = ReturnType<typeof withAnswers>

/** All that the screens show. `making` is the last voice that was made by itself. */
export function withAnswers(
  state: VoiceWorkState,
  making: SnapshotFrom<typeof voiceMachine>,
  { knowsWords = true, credits, voices, areVoicesMissing = false }: VoiceAnswers,
) {
  const { settings, recording, jobs, hasPending, batch } = state
  const job = jobs.find(({ id }) => id === making.context.jobId)
  const isBusy = making.hasTag('busy')
  const isDone = making.matches({ resting: 'done' })
  const isLocked = isBusy || batch.submitting
  const sourceProblem = voiceSourceProblem(settings, recording, voices)
  const sourceReady = sourceProblem === null
  const balance = credits?.balance ?? null
  const lacking = (price: number) => (balance === null ? 0 : Math.max(0, price - balance))
  const missing = batch.isUncertain ? 0 : lacking(batch.summary.credits)
  return {
    ...state,
    refLanguage: state.refLanguage ?? storedLanguage(),
    knowsWords,
    voices: voices ?? [],
    areVoicesMissing,
    /** How many characters may still be read; null while nobody knows. */
    balance,
    /** What the service makes in place of real voices. */
    standIn: credits?.standIn,

    making,
    job,
    resultJob: (isDone && job) || null,
    isBusy,
    isDone,
    isFailed: making.hasTag('failed'),
    /** The voice that reads can't be changed now. */
    isLocked,
    /** Whether such a voice is chosen. */
    sourceReady,
    /** Why not. */
    sourceProblem,
    canGenerate:
      sourceReady &&
      settings.text.trim() !== '' &&
      lacking(settings.text.length) === 0 &&
      !isLocked &&
      !hasPending,
    batch: {
      ...batch,
      /** How many credits the user lacks. */
      missing,
      canSubmit: sourceReady && batch.summary.pending.length > 0 && missing === 0 && !isLocked,
    },
  }
}

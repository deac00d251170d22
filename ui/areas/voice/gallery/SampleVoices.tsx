/*
 * Supplies made-up voice work to gallery pages, so that parts of the workflow can be rendered
 * without a real project. `sampleStore` fills a store from the default settings, `SampleVoices`
 * derives state and actions from such a store and hands them down through `VoiceFlowContext`, and
 * `sampleBatch` and `sampleJob` make pieces of that state. Values given by the caller are spread
 * last throughout, so they win over defaults and derived ones.
 */
import { createAtom, useAtom } from '@xstate/store-react'
import { type ReactNode, useState } from 'react'
import type { PickedRecording } from '../work/recording/referenceClip'
import { actionsOn, type VoiceActions } from '../work/voiceActions'
import type { VoiceBatchSummary } from '../work/voiceBatch'
import { voiceBatchDraft } from '../work/voiceBatchDraft'
import { VoiceFlowContext } from '../work/voiceFlow'
import type { VoiceJob } from '../work/voiceJob'
import { type VoiceSettings, voiceSettings } from '../work/voiceSettings'
import { stateOf, type VoiceAnswers, type VoiceState, withAnswers } from '../work/voiceState'
import { makeVoiceStore, type VoiceStore } from '../work/voiceStore'

/** As if the user had filled this in. */
export function sampleStore(
  settings: Partial<VoiceSettings> = {},
  recording?: Partial<PickedRecording>,
): VoiceStore {
  const filledIn = { ...voiceSettings.parse(null), ...settings }
  const store = makeVoiceStore({ id: '', dir: '/shop' }, filledIn, voiceBatchDraft.parse(null))
  const picked = { id: '', path: '', filledIn: { path: '', text: '' }, isConfirmed: false }
  const probe = { status: 'probing', path: '' } as const
  // Without a recording the store keeps its own initial value. With one, the probe counts as still
  // running unless the caller gives another.
  if (recording) store.recording.set({ ...picked, probe, modelShare: 1, ...recording })
  return store
}

interface SampleVoicesProps {
  store?: VoiceStore
  answers?: VoiceAnswers
  /** In place of what follows from these. */
  state?: Partial<VoiceState>
  actions?: Partial<VoiceActions>
  children: ReactNode
}

/** Around parts of the workflow, outside of a project. */
export function SampleVoices({ answers = {}, children, ...given }: SampleVoicesProps) {
  // Only the store of the first render is kept. Without one, React calls `sampleStore` itself,
  // with no arguments, and the defaults apply.
  const [store] = useState(given.store ?? sampleStore)
  // A computed atom: it follows what `stateOf` reads from the store, so the sample reacts to
  // edits.
  const [own] = useState(() => createAtom(() => stateOf(store)))
  const state = withAnswers(useAtom(own), store.voiceRef.getSnapshot(), answers)
  const flow = {
    state: { ...state, ...given.state },
    actions: { ...actionsOn(store), ...given.actions },
  }
  return <VoiceFlowContext value={flow}>{children}</VoiceFlowContext>
}

/**
 * All counts at zero, so that a sample names only the figures that matter to it.
 */
const nothing: VoiceBatchSummary = {
  pending: [],
  pendingBySection: { open: 0, body: 0, end: 0 },
  credits: 0,
  redone: 0,
  started: 0,
  running: 0,
  done: 0,
  failed: 0,
  saving: 0,
  saveFailed: 0,
  expired: 0,
  spent: 0,
  readyPaths: { open: [], body: [], end: [] },
  earlierFiles: {},
}

/** The jobs of its boxes have the ids "0", "1" and so on. */
export function sampleBatch(
  texts: string[],
  summary?: Partial<VoiceBatchSummary>,
  batch?: Partial<VoiceState['batch']>,
): VoiceState['batch'] {
  // Boxes are dealt out by position. Of four texts, 0 and 1 open, 2 is the body and 3 is the end;
  // further texts join the end, so 30 texts put 27 there.
  const boxes = texts.map((text, index) => ({ id: `${index}`, text, jobId: `${index}` }))
  return {
    active: true,
    boxes: { open: boxes.slice(0, 2), body: boxes.slice(2, 3), end: boxes.slice(3) },
    summary: { ...nothing, ...summary },
    missing: 0,
    isFull: false,
    isUncertain: false,
    submitting: false,
    errorKey: null,
    canSubmit: false,
    ...batch,
  }
}

export const sampleJob = (id: string, job: Partial<VoiceJob>): VoiceJob => ({
  id,
  kind: 'clone',
  status: 'completed',
  charCount: 1,
  createdAt: '',
  updatedAt: '',
  ...job,
})

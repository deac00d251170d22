import { type Atom, createAtom } from '@xstate/store-react'
import { type ActorRefFrom, createActor } from 'xstate'
import { z } from 'zod'
import type { SttLanguage } from '../../../../common/speech'
import { recall, remember } from '../../../kit/remember'
import { loadProjectSettings, saveProjectSettings } from '../../../project/projectDraft'
import type { OpenProject } from '../../../project/work'
import { storedRecording } from './recording/ownFiles'
import type { PickedRecording } from './recording/referenceClip'
import type { KeepProblem } from './recording/voiceFile'
import type { VoiceBatchStatus } from './voiceBatch'
import { type VoiceBatchDraft, voiceBatchDraft } from './voiceBatchDraft'
import { voiceMachine } from './voiceMachine'
import { loadVoiceSettings, type VoiceSettings } from './voiceSettings'
import { DEFAULT_VOICE_SOURCE, type VoiceSource } from './voiceSource'

/** What the user has filled in to have a project's voices made, and what is done with it. */
export interface VoiceStore {
  project: OpenProject
  settings: Atom<VoiceSettings>
  /** The last voice that was made by itself. */
  voiceRef: ActorRefFrom<typeof voiceMachine>
  batch: Atom<VoiceBatchDraft>
  batchStatus: Atom<VoiceBatchStatus>
  recording: Atom<PickedRecording | null>
  /** One that the user was adding as they chose another voice, with the words for it. */
  leftRecording: Atom<{ source: VoiceSource; recording: PickedRecording } | null>
  /** What is spoken in recordings; null until the user says so, and then the language of the screens. */
  refLanguage: Atom<SttLanguage | null>
  /** Why a recording could not be sent or kept. */
  problem: Atom<KeepProblem | null>
  /** Of the last designed voice that the user has kept. */
  keptJobId: Atom<string | null>
  change(settings: Partial<VoiceSettings>): void
  /** Nothing of the voice that was chosen before remains. */
  choose(voice: Partial<VoiceSource>): void
}

const REF_LANGUAGE_KEY = 'quorvane:voice-ref-language'

export async function loadVoiceStore(project: OpenProject): Promise<VoiceStore> {
  const { id, dir } = project
  const [settings, batch] = await Promise.all([
    loadVoiceSettings(project),
    loadProjectSettings(dir, 'voice-batch', voiceBatchDraft, `quorvane:voice-batch:${id}`),
  ])
  const { attempt } = batch
  const recording = storedRecording(dir, attempt?.recording)
  return makeVoiceStore(project, settings, {
    ...batch,
    attempt: attempt && { ...attempt, recording },
  })
}

export function makeVoiceStore(
  project: OpenProject,
  filledIn: VoiceSettings,
  batch: VoiceBatchDraft,
): VoiceStore {
  const settings = createAtom(filledIn)
  const recording = createAtom<PickedRecording | null>(null)
  const leftRecording: VoiceStore['leftRecording'] = createAtom(null)
  settings.subscribe(({ cloneSource }) => {
    if (cloneSource.sourceType !== 'upload') recording.set(null)
  })
  const refLanguage = createAtom(
    recall(REF_LANGUAGE_KEY, z.enum(['vi', 'en']).nullable().catch(null)),
  )
  refLanguage.subscribe((language) => language && remember(REF_LANGUAGE_KEY, language))
  const change: VoiceStore['change'] = (changes) =>
    settings.set((last) => ({ ...last, ...changes }))
  return {
    project,
    settings,
    voiceRef: createActor(voiceMachine, { input: { projectId: project.id } }),
    batch: createAtom(batch),
    batchStatus: createAtom<VoiceBatchStatus>({ submitting: false, errorKey: null }),
    recording,
    leftRecording,
    refLanguage,
    problem: createAtom<KeepProblem | null>(null),
    keptJobId: createAtom<string | null>(null),
    change,
    choose(voice) {
      const picked = recording.get()
      if (picked) leftRecording.set({ source: settings.get().cloneSource, recording: picked })
      change({ cloneSource: { ...DEFAULT_VOICE_SOURCE, ...voice } })
    },
  }
}

/** Saves every change, until the returned function is called. */
export function keepVoiceDrafts({ project: { dir }, settings, batch }: VoiceStore): () => void {
  const saving = [
    settings.subscribe((latest) => saveProjectSettings(dir, 'voice-settings', latest)),
    batch.subscribe((latest) => saveProjectSettings(dir, 'voice-batch', latest)),
  ]
  return () => {
    for (const subscription of saving) subscription.unsubscribe()
  }
}

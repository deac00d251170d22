/*
 * Turns a file that the user picks into the clip that `cloneSource` names, and keeps the store's
 * `recording` entry up to date meanwhile. `pickRecording` empties the source, puts up an entry
 * with a new id, has the clip cut and probed, and then fills in path and text. Runs can overlap
 * and share that one entry, so a run compares ids to learn whether it is still the latest.
 */
import { LONGEST_REF_TEXT } from '../../../../../common/voice'
import { invokeDialogOpen } from '../../../../client/ipcClient'
import { describeError, inBackground, logError } from '../../../../client/logging'
import { i18n, storedLanguage } from '../../../../i18n/i18n'
import { usablePaths } from '../../../../kit/usableFiles'
import { askAgainForWords } from '../../../../media/knowsWords'
import type { VoiceStore } from '../voiceStore'
import { trashOwnClip } from './ownFiles'
import { prepareReferenceFile, probeReferenceClip } from './prepareReferenceFile'
import { type PickedRecording, REF_AUDIO_EXTENSIONS } from './referenceClip'

export async function askForRecording(): Promise<string | null> {
  const title = i18n.t('voice.clone.refAudio')
  const extensions = [...REF_AUDIO_EXTENSIONS]
  const filters = [{ name: 'Audio / Video', extensions }]
  try {
    const picked = await invokeDialogOpen({ title, filters })
    if (typeof picked !== 'string') return null
    return usablePaths([picked], { takes: 'recording', extensions })[0] ?? null
  } catch (error) {
    logError(`[voice] the open dialog failed: ${describeError(error)}`)
    return null
  }
}

/** Makes the clip that a voice is cloned from. What is picked last counts, also while another is made. */
export async function pickRecording(store: VoiceStore, path: string): Promise<void> {
  const { project, settings, recording, refLanguage, problem } = store
  const changeSource = (changes: { refAudioPath: string; refText?: string }) =>
    store.change({ cloneSource: { ...settings.get().cloneSource, ...changes } })
  const id = crypto.randomUUID()
  // A run that was overtaken finds another id here, so its late progress changes nothing.
  const change = (changes: Partial<PickedRecording>) =>
    recording.set((latest) => (latest?.id === id ? { ...latest, ...changes } : latest))

  problem.set(null)
  changeSource({ refAudioPath: '' }) // the clip before it counts no longer
  // `filledIn` is carried over, because the end of this run needs it to tell typed text from
  // filled-in text and to find the clip that is replaced.
  recording.set((last) => ({
    id,
    path,
    modelShare: 1,
    isConfirmed: false,
    probe: { status: 'probing', path },
    filledIn: last?.filledIn ?? { path: '', text: '' },
  }))
  const clip = await prepareReferenceFile(path, project.dir, {
    language: refLanguage.get() ?? storedLanguage(),
    onModelProgress: (modelShare) => change({ modelShare }),
  })
  inBackground(askAgainForWords()) // the model may have come meanwhile, or have failed
  if (clip.status === 'error') {
    return change({ probe: { status: 'error', error: { path, messageKey: clip.messageKey } } })
  }

  const probe = await probeReferenceClip(clip.path)
  const latest = recording.get()
  // A later pick owns the entry now; going on would put this clip into its source.
  if (latest?.id !== id) return
  const last = latest.filledIn
  const text = (clip.text ?? '').slice(0, LONGEST_REF_TEXT)
  change({ probe, filledIn: { path: clip.path, text } })
  const { refText } = settings.get().cloneSource
  // With "a b" filled in last and "a c" in the field, the user's "a c" stays; an untouched "a b"
  // or mere blanks give way to the new text.
  const isTyped = refText.trim() !== '' && refText !== last.text
  changeSource({ refAudioPath: clip.path, refText: isTyped ? refText : text })
  // The old clip goes only once the source names the new one. Where both paths are equal, it would
  // be the clip now in use.
  if (last.path !== clip.path) trashOwnClip(last.path)
}

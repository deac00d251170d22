import { guessTextLanguage } from '../../../../../common/speech'
import { invokeFsExists } from '../../../../client/ipcClient'
import { i18n } from '../../../../i18n/i18n'
import { addOwnVoice } from '../ownVoices'
import type { Recording, VoiceJob } from '../voiceJob'
import type { VoiceClip } from '../voiceLibrary'
import { ownVoice } from '../voiceSource'
import type { VoiceStore } from '../voiceStore'
import { givenName, trashOwnClip } from './ownFiles'
import { cutFromRecording, cutVoiceFile, type KeepProblem } from './voiceFile'

/** Keeps the recording that a voice was taken from. Answers whether there is nothing left to do. */
export async function keepRecording(
  store: VoiceStore,
  { path, text: refText }: Recording,
): Promise<boolean> {
  if (!(await invokeFsExists(path).catch(() => false))) return true
  const voiceFile = await cutVoiceFile(path)
  if (!voiceFile) {
    store.problem.set('voice.clone.cloudSaveFailed')
    return false
  }
  const name = givenName(path) ?? i18n.t('voice.clone.voiceDefaultName')
  const voice = await saveClip(store, { ...voiceFile, name, refText })
  if (!voice) return false
  const isStillChosen = store.settings.get().cloneSource.refAudioPath === path
  if (isStillChosen) store.change({ cloneSource: ownVoice(voice) })
  if (store.leftRecording.get()?.source.refAudioPath === path) store.leftRecording.set(null)
  trashOwnClip(path)
  return true
}

/** Keeps a designed voice, so that it can read other texts. Answers why not, or null. */
export async function keepDesigned(
  store: VoiceStore,
  { id, localPath = '', text = '' }: VoiceJob,
  name: string,
): Promise<KeepProblem | null> {
  const clip = await cutFromRecording(localPath, name, guessTextLanguage(text))
  if (typeof clip === 'string') return clip
  const voice = await saveClip(store, clip)
  if (!voice) return 'voice.clone.cloudSaveFailed'
  store.change({ mode: 'clone' })
  store.choose(ownVoice(voice))
  store.keptJobId.set(id)
  return null
}

/** Takes a file that was cut for this. */
async function saveClip(store: VoiceStore, clip: VoiceClip) {
  const voice = await addOwnVoice(clip)
  trashOwnClip(clip.audioPath)
  if (!voice) store.problem.set('voice.clone.cloudSaveFailed')
  return voice
}

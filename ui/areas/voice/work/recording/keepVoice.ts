import { guessTextLanguage } from '../../../../../common/speech'
import { invokeFsExists } from '../../../../client/ipcClient'
import { i18n } from '../../../../i18n/i18n'
import { addOwnVoice } from '../ownVoices'
import type { VoiceJob } from '../voiceJob'
import type { VoiceClip } from '../voiceLibrary'
import { ownVoice, type VoiceSource } from '../voiceSource'
import type { VoiceStore } from '../voiceStore'
import { givenName, trashOwnClip } from './ownFiles'
import { cutFromRecording, cutVoiceFile, type KeepProblem } from './voiceFile'

/** The paths of recordings that are just being kept. */
const beingKept = new Set<string>()

/** Keeps the recording that texts were sent with as a voice, once though others are sent meanwhile. */
export async function keepRecording(
  store: VoiceStore,
  { refAudioPath, refText }: VoiceSource,
): Promise<void> {
  if (beingKept.has(refAudioPath)) return
  beingKept.add(refAudioPath)
  await saveRecording(store, refAudioPath, refText.trim()).finally(() =>
    beingKept.delete(refAudioPath),
  )
}

async function saveRecording(store: VoiceStore, path: string, refText: string) {
  if (!(await invokeFsExists(path).catch(() => false))) return
  const voiceFile = await cutVoiceFile(path)
  if (!voiceFile) return store.problem.set('voice.clone.cloudSaveFailed')
  const name = givenName(path) ?? i18n.t('voice.clone.voiceDefaultName')
  const voice = await saveClip(store, { ...voiceFile, name, refText })
  if (!voice) return
  const isStillChosen = store.settings.get().cloneSource.refAudioPath === path
  if (isStillChosen) store.change({ cloneSource: ownVoice(voice) })
  trashOwnClip(path)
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
  store.change({ mode: 'clone', cloneSource: ownVoice(voice) })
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

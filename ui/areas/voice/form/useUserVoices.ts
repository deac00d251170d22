import type { Atom } from '@xstate/store-react'
import { type Dispatch, type SetStateAction, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { UserVoice } from '../../../../common/voice'
import { invokeFsExists } from '../../../client/ipcClient'
import { givenName, trashOwnClip } from '../work/recording/ownFiles'
import type { PickedRecording } from '../work/recording/referenceClip'
import {
  cutFromRecording,
  cutVoiceFile,
  type Recording,
  type RecordingProblem,
} from '../work/recording/voiceFile'
import { DEFAULT_VOICE_SOURCE, type VoiceSource } from '../work/voiceSource'
import { useCloudVoiceLibrary, type VoiceClip } from './useCloudVoiceLibrary'
import { useReferenceClip } from './useReferenceClip'

/** A recording that the user brought for a job. */
export interface UploadedClip {
  audioPath: string
  refText: string
}

export type KeepProblem = RecordingProblem | 'voice.clone.cloudSaveFailed'

interface VoicesForm {
  projectDir: string
  pickedRecording: Atom<PickedRecording | null>
  setCloneSource: Dispatch<SetStateAction<VoiceSource>>
  setLocalError(text: string | null): void
}

/** The paths of recordings, whichever screen has begun with them. */
const beingSaved = new Set<string>()

/** The voices that the user keeps, and the recording that the next one is made from. */
export function useUserVoices(form: VoicesForm) {
  const { projectDir, pickedRecording, setCloneSource, setLocalError } = form
  const { t } = useTranslation()
  const library = useCloudVoiceLibrary()
  const [uploadConfirmed, setUploadConfirmed] = useState(false)
  const { clearProbe, ...reference } = useReferenceClip({
    ...{ projectDir, pickedRecording, setCloneSource, setLocalError, setUploadConfirmed },
  })

  /**
   * Takes a file that was cut for this. The form then has the new voice chosen, but where it was made
   * from a recording only while that is still what the user has there.
   */
  async function saveClipAsVoice(clip: VoiceClip, recording?: string) {
    const voice = await library.addFromClip(clip)
    trashOwnClip(clip.audioPath)
    if (!voice) {
      setLocalError(t('voice.clone.cloudSaveFailed'))
      return false
    }
    const { id: userVoiceId, refAudioKey, refText } = voice
    const chosen = { sourceType: 'user', userVoiceId, refAudioKey, refText } as const
    setCloneSource((source) =>
      recording === undefined || recording === source.refAudioPath
        ? { ...DEFAULT_VOICE_SOURCE, ...chosen }
        : source,
    )
    return true
  }

  async function saveRecording({ audioPath, refText }: UploadedClip) {
    if (!(await invokeFsExists(audioPath).catch(() => false))) return
    const voiceFile = await cutVoiceFile(audioPath)
    if (!voiceFile) return setLocalError(t('voice.clone.cloudSaveFailed'))
    const name = givenName(audioPath) ?? t('voice.clone.voiceDefaultName')
    const isSaved = await saveClipAsVoice({ ...voiceFile, name, refText }, audioPath)
    if (isSaved) trashOwnClip(audioPath)
  }

  return {
    ...reference,
    clearProbe,
    userVoices: library.voices,
    mayHaveVoice: library.mayHaveVoice,
    reloadUserVoices: library.reload,
    uploadConfirmed,
    setUploadConfirmed,

    /** Keeps the recording of a job as a voice, once though other texts are read in it meanwhile. */
    async saveUploadedVoice(clip: UploadedClip) {
      if (beingSaved.has(clip.audioPath)) return
      beingSaved.add(clip.audioPath)
      await saveRecording(clip).finally(() => beingSaved.delete(clip.audioPath))
    },

    renameUserVoice({ id, name }: UserVoice, newName: string) {
      const trimmed = newName.trim()
      if (trimmed !== '' && trimmed !== name) library.renameVoice(id, trimmed)
    },

    removeUserVoice({ id }: UserVoice) {
      library.removeVoice(id)
      setCloneSource((source) => (source.userVoiceId === id ? DEFAULT_VOICE_SOURCE : source))
    },

    /** Keeps the voice of any recording. */
    async saveVoiceFromFile(
      recording: Recording,
    ): Promise<{ status: 'saved' } | { status: 'error'; messageKey: KeepProblem }> {
      const clip = await cutFromRecording(recording)
      if (typeof clip === 'string') return { status: 'error', messageKey: clip }
      return (await saveClipAsVoice(clip))
        ? { status: 'saved' }
        : { status: 'error', messageKey: 'voice.clone.cloudSaveFailed' }
    },
  }
}

import {
  type Dispatch,
  type SetStateAction,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react'
import { useTranslation } from 'react-i18next'
import type { SttLanguage } from '../../../../common/speech'
import type { UserVoice } from '../../../../common/voice'
import { invokeFsExists, invokeProbeMedia } from '../../../client/ipcClient'
import { baseName } from '../../../kit/format'
import { extractReferenceClip } from './extractReferenceClip'
import { givenName, trashOwnClip } from './ownFiles'
import { LONGEST_CLIP_SECS, SHORTEST_CLIP_SECS } from './refWindow'
import { trimAudio } from './trimAudio'
import { useCloudVoiceLibrary, type VoiceClip } from './useCloudVoiceLibrary'
import { useReferenceClip } from './useReferenceClip'
import { DEFAULT_VOICE_SOURCE, LONGEST_REF_TEXT, type VoiceSource } from './voiceSource'

/** A recording that the user brought for a job. */
export interface UploadedClip {
  audioPath: string
  refText: string
}

export type KeepProblem =
  | 'voice.errors.audioFileMissing'
  | `voice.clone.${'audioTooShort' | 'audioTrimFailed' | 'cloudSaveFailed'}`

interface VoicesForm {
  projectDir: string
  /** The project's latest job is done. */
  isDone: boolean
  setCloneSource: Dispatch<SetStateAction<VoiceSource>>
  setLocalError(text: string | null): void
}

/** The voices that the user keeps, and the recording that the next one is made from. */
export function useUserVoices({ projectDir, isDone, setCloneSource, setLocalError }: VoicesForm) {
  const { t } = useTranslation()
  const library = useCloudVoiceLibrary()
  const [uploadConfirmed, setUploadConfirmed] = useState(false)
  const { clearProbe, ...reference } = useReferenceClip({
    ...{ projectDir, setCloneSource, setLocalError, setUploadConfirmed },
  })
  const pendingSave = useRef<UploadedClip | null>(null)

  /** Takes a file that was cut for this. The form then has the new voice chosen. */
  async function saveClipAsVoice(clip: VoiceClip) {
    const voice = await library.addFromClip(clip)
    trashOwnClip(clip.audioPath)
    if (!voice) {
      setLocalError(t('voice.clone.cloudSaveFailed'))
      return false
    }
    clearProbe()
    setUploadConfirmed(false)
    const { id: userVoiceId, refAudioKey, refText } = voice
    setCloneSource({
      ...DEFAULT_VOICE_SOURCE,
      ...{ sourceType: 'user', userVoiceId, refAudioKey, refText },
    })
    return true
  }

  async function saveUploadedVoice({ audioPath, refText }: UploadedClip) {
    if (!(await fileExists(audioPath))) return
    const voiceFile = await cutVoiceFile(audioPath)
    const name = givenName(audioPath) ?? t('voice.clone.voiceDefaultName')
    if (!voiceFile) setLocalError(t('voice.clone.cloudSaveFailed'))
    else if (await saveClipAsVoice({ ...voiceFile, name, refText })) trashOwnClip(audioPath)
  }

  const savePending = useEffectEvent(() => {
    const clip = pendingSave.current
    pendingSave.current = null
    if (clip) saveUploadedVoice(clip)
  })
  useEffect(() => {
    if (isDone) savePending()
  }, [isDone])

  return {
    ...reference,
    clearProbe,
    userVoices: library.voices,
    uploadConfirmed,
    setUploadConfirmed,
    saveUploadedVoice,

    /** The clip of a job that runs; it is saved as a voice once the job is done. */
    markPendingSave(clip: UploadedClip | null) {
      pendingSave.current = clip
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
    async saveVoiceFromFile(recording: {
      sourcePath: string
      name: string
      /** What is said in it; empty where that is still to be heard. */
      refText: string
      language: SttLanguage
    }): Promise<{ status: 'saved' } | { status: 'error'; messageKey: KeepProblem }> {
      const { sourcePath, name, refText, language } = recording
      const failed = (messageKey: KeepProblem) => ({ status: 'error', messageKey }) as const
      if (!(await fileExists(sourcePath))) return failed('voice.errors.audioFileMissing')
      const secs = (await secondsOf(sourcePath)) ?? 0
      if (secs < SHORTEST_CLIP_SECS) return failed('voice.clone.audioTooShort')
      const clip = await extractReferenceClip(sourcePath, secs, voiceFileBeside(sourcePath), {
        language,
      })
      if (!clip) return failed('voice.clone.audioTrimFailed')
      const isSaved = await saveClipAsVoice({
        audioPath: clip.path,
        name,
        refText: (refText || clip.text || '').slice(0, LONGEST_REF_TEXT),
        durationSeconds: clip.durationSeconds,
      })
      return isSaved ? { status: 'saved' } : failed('voice.clone.cloudSaveFailed')
    },
  }
}

const fileExists = (path: string) => invokeFsExists(path).catch(() => false)

const secondsOf = (path: string) =>
  invokeProbeMedia(path).then(
    ({ duration_secs }) => duration_secs,
    () => null,
  )

const voiceFileBeside = (path: string) =>
  `${path.slice(0, -baseName(path).length)}${crypto.randomUUID()}.voice.wav`

/** Brings a clip into the form that the service keeps. */
async function cutVoiceFile(clipPath: string) {
  const audioPath = voiceFileBeside(clipPath)
  const cut = { input_path: clipPath, output_path: audioPath, duration_seconds: LONGEST_CLIP_SECS }
  if (!(await trimAudio(cut))) return null
  const secs = (await secondsOf(audioPath)) ?? LONGEST_CLIP_SECS
  return { audioPath, durationSeconds: Math.min(LONGEST_CLIP_SECS, secs) }
}

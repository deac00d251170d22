import type { SttLanguage } from '../../../../../common/speech'
import { LONGEST_REF_TEXT } from '../../../../../common/voice'
import { invokeFsExists, invokeProbeMedia } from '../../../../client/ipcClient'
import { baseName } from '../../../../kit/format'
import type { VoiceClip } from '../voiceLibrary'
import { extractReferenceClip } from './extractReferenceClip'
import { LONGEST_CLIP_SECS, SHORTEST_CLIP_SECS } from './refWindow'
import { trimAudio } from './trimAudio'

/** Of a file that is only there to be sent to the service. */
const voiceFileBeside = (path: string) =>
  `${path.slice(0, -baseName(path).length)}${crypto.randomUUID()}.voice.wav`

const secondsOf = (path: string, unknown: number) =>
  invokeProbeMedia(path).then(
    ({ duration_secs }) => duration_secs,
    () => unknown,
  )

/** Brings a clip into the form that the service keeps. Null when that failed. */
export async function cutVoiceFile(clipPath: string) {
  const audioPath = voiceFileBeside(clipPath)
  const cut = { input_path: clipPath, output_path: audioPath, duration_seconds: LONGEST_CLIP_SECS }
  if (!(await trimAudio(cut))) return null
  const secs = await secondsOf(audioPath, LONGEST_CLIP_SECS)
  return { audioPath, durationSeconds: Math.min(LONGEST_CLIP_SECS, secs) }
}

/** Why a voice is not kept. Each has its text in the catalogues. */
export type KeepProblem =
  | 'voice.errors.audioFileMissing'
  | `voice.clone.${'audioTooShort' | 'audioTrimFailed' | 'cloudSaveFailed'}`

/** The part of a recording that serves best as a sample, with what is heard in it, or why there is none. */
export async function cutFromRecording(
  path: string,
  name: string,
  language: SttLanguage,
): Promise<VoiceClip | KeepProblem> {
  const isThere = await invokeFsExists(path).catch(() => false)
  if (!isThere) return 'voice.errors.audioFileMissing'
  const secs = await secondsOf(path, 0)
  if (secs < SHORTEST_CLIP_SECS) return 'voice.clone.audioTooShort'
  const clip = await extractReferenceClip(path, secs, voiceFileBeside(path), { language })
  if (!clip) return 'voice.clone.audioTrimFailed'
  const refText = (clip.text ?? '').slice(0, LONGEST_REF_TEXT)
  return { audioPath: clip.path, name, refText, durationSeconds: clip.durationSeconds }
}

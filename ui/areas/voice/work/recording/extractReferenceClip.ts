import type { SttLanguage } from '../../../../../common/speech'
import {
  invokeSttDownloadModel,
  invokeSttHasModel,
  invokeSttKnowsWords,
  invokeVoiceAnalyzeRef,
} from '../../../../client/ipcClient'
import { describeError, logError } from '../../../../client/logging'
import { LONGEST_CLIP_SECS, selectSpeechWindow, selectTokenWindow } from './refWindow'
import { alignTranscript, normalizeTranscript } from './transcript'
import { trimAudio } from './trimAudio'

/** The host listens to no more of a recording. */
const ANALYSED_SECS = 40
const FADE_SECS = 0.03

export interface Listening {
  language: SttLanguage
  /** Told how much of the model for speech has come, from 0 to 1. */
  onModelProgress?(share: number): void
}

export interface ReferenceClip {
  path: string
  durationSeconds: number
  /** What is said in it; null where nobody could tell. */
  text: string | null
}

/** Writes the part of a recording that serves best as a sample of its voice. Null when that failed. */
export async function extractReferenceClip(
  sourcePath: string,
  sourceSecs: number,
  outputPath: string,
  { language, onModelProgress }: Listening,
): Promise<ReferenceClip | null> {
  const hasModel = await ensureSttModel(language, onModelProgress)
  const analyze = (path: string) => (hasModel ? analyzeOrNull(path, language) : null)

  const heard = await analyze(sourcePath)
  const source = heard && { ...heard, complete: sourceSecs <= ANALYSED_SECS }
  const window = source && (selectSpeechWindow(source) ?? selectTokenWindow(source))
  const startSec = window?.startSec ?? 0
  const wantedSecs = window ? window.endSec - window.startSec : LONGEST_CLIP_SECS
  const durationSeconds = Math.max(0, Math.min(wantedSecs, sourceSecs - startSec))
  const isWritten = await trimAudio({
    input_path: sourcePath,
    output_path: outputPath,
    start_seconds: startSec,
    duration_seconds: durationSeconds,
    fade_seconds: window ? FADE_SECS : undefined,
  })
  if (!isWritten) return null

  const clip: ReferenceClip = { path: outputPath, durationSeconds, text: null }
  if (!(await invokeSttKnowsWords(language).catch(() => false))) return clip
  const clipText = (await analyze(outputPath))?.text
  const text = source && window ? alignTranscript(source, window, clipText ?? '') : clipText
  return text === undefined ? clip : { ...clip, text: normalizeTranscript(text, language) }
}

/** Whether there is a model for the language, which is downloaded where there is none yet. */
export async function ensureSttModel(
  language: SttLanguage,
  onProgress: (share: number) => void = () => {},
): Promise<boolean> {
  const hasModel = () => invokeSttHasModel(language).catch(() => false)
  if (await hasModel()) return true
  try {
    await invokeSttDownloadModel(language, ({ received, total }) =>
      onProgress(total > 0 ? Math.min(1, received / total) : 0),
    )
  } catch (error) {
    logError(`[voice] the speech model did not come: ${describeError(error)}`)
    return false
  }
  return hasModel()
}

const analyzeOrNull = (path: string, language: SttLanguage) =>
  invokeVoiceAnalyzeRef(path, language).catch((error) => {
    logError(`[voice] listening to a recording failed: ${describeError(error)}`)
    return null
  })

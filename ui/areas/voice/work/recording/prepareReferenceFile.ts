/*
 * Makes a sample out of a picked file, and checks a finished clip against the limits of size and
 * length. `prepareReferenceFile` turns away what cannot serve, then has a part cut, and falls back
 * to the whole file only when cutting fails. It does not look at the size in bytes; that is left
 * to `probeReferenceClip`, which is to be called with the path it answers.
 */
import {
  invokeCopyFileToProject,
  invokeFsStat,
  invokeProbeMedia,
  joinHostPath,
} from '../../../../client/ipcClient'
import { describeError, logError } from '../../../../client/logging'
import { extractReferenceClip, type Listening } from './extractReferenceClip'
import { SAMPLES_FOLDER } from './ownFiles'
import type { ReferenceProbe, ReferenceProblem } from './referenceClip'
import { LONGEST_CLIP_SECS, SHORTEST_CLIP_SECS } from './refWindow'

const MOST_BYTES = 15 * 1024 ** 2

export type PreparedReference =
  | {
      status: 'ok'
      path: string
      /** What is said in it; null where nobody could tell. */
      text: string | null
    }
  | { status: 'error'; messageKey: ReferenceProblem }

/**
 * Without `as const` the status would widen to a string and no longer fit the union.
 */
const failed = (messageKey: ReferenceProblem) => ({ status: 'error', messageKey }) as const

/** Makes a sample of a voice out of whatever file the user picked. */
export async function prepareReferenceFile(
  sourcePath: string,
  projectDir: string,
  listening: Listening,
): Promise<PreparedReference> {
  const media = await invokeProbeMedia(sourcePath).catch(() => null)
  if (!media) return failed('voice.clone.audioProbeFailed')
  const isVideo = media.video_codec !== null
  if (isVideo && media.audio_codec === null) return failed('voice.clone.videoNoAudio')
  // Only the lower limit counts here, since a longer recording is cut to length.
  if (media.duration_secs < SHORTEST_CLIP_SECS) return failed('voice.clone.audioTooShort')

  // The UUID with `.ref.wav` is the form by which `trashOwnClip` knows a clip that it may remove.
  const clipPath = joinHostPath(projectDir, ...SAMPLES_FOLDER, `${crypto.randomUUID()}.ref.wav`)
  const clip = await extractReferenceClip(sourcePath, media.duration_secs, clipPath, listening)
  if (clip) return { status: 'ok', path: clip.path, text: clip.text }
  if (isVideo) return failed('voice.clone.videoExtractFailed')
  // What gets past this has sound only and 8 to 10 s, so it can serve uncut: 9 s are copied, 12 s
  // are refused.
  if (media.duration_secs > LONGEST_CLIP_SECS) return failed('voice.clone.audioTrimFailed')
  const path = await invokeCopyFileToProject(
    sourcePath,
    projectDir,
    SAMPLES_FOLDER.join('/'),
  ).catch((error) => {
    logError(`[voice] copying a recording failed: ${describeError(error)}`)
    return sourcePath
  })
  return { status: 'ok', path, text: null }
}

/** Looks whether the service will take a clip. */
export async function probeReferenceClip(path: string): Promise<ReferenceProbe> {
  const unusable = (messageKey: ReferenceProblem): ReferenceProbe => ({
    status: 'error',
    error: { path, messageKey },
  })
  try {
    // If either call fails, the whole probe does, and the clip is reported as one that could not
    // be probed.
    const [{ size }, { duration_secs }] = await Promise.all([
      invokeFsStat(path),
      invokeProbeMedia(path),
    ])
    if (size > MOST_BYTES) return unusable('voice.clone.audioTooLarge')
    if (duration_secs < SHORTEST_CLIP_SECS) return unusable('voice.clone.audioTooShort')
    return { status: 'ok', info: { path, sizeBytes: size, durationSeconds: duration_secs } }
  } catch (error) {
    logError(`[voice] looking at a recording failed: ${describeError(error)}`)
    return unusable('voice.clone.audioProbeFailed')
  }
}

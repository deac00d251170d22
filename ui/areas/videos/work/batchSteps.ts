import type { ParseKeys } from 'i18next'
import type { FileProblem } from '../../../../common/media'
import { VIDEOS_DIR } from '../../../../common/projects'
import type { BatchSettings, ClipItem, ClipSet, ComboResult } from '../../../../common/videos'
import {
  invokeCancelBatch,
  invokeFsExists,
  invokeFsReaddir,
  invokeGenerateBatch,
  invokeGenerateComboSpecs,
  joinHostPath,
  onHostEvent,
} from '../../../client/ipcClient'
import { describeError, inBackground, logError, reportError } from '../../../client/logging'
import { taggedErrorClass } from '../../../client/taggedError'
import { tellSavedOnce } from '../../../project/madeFiles'
import { videoNumber } from './batchOutputs'

/** A text that a machine hands on as data; the screen that shows it translates it. */
export interface MessageDescriptor {
  key: ParseKeys
  params?: Record<string, string | number>
  /** What is behind it, where that is known. */
  problem?: FileProblem
}

/** Why a batch came to nothing, in a text for the user. */
class BatchError extends taggedErrorClass('BatchError')<MessageDescriptor> {}

/** Where the videos of a project are made. */
export const videosDir = (projectDir: string): string => joinHostPath(projectDir, VIDEOS_DIR)

/** Lets a request to the host fail with this text. */
const orBatchError = (key: ParseKeys, report: string, what: string) => (cause: unknown) => {
  logError(`[batch] ${what} failed: ${describeError(cause)}`)
  reportError(report, cause)
  throw new BatchError({ key })
}

/** What to tell the user of it. */
export function batchMessageOf(error: unknown): MessageDescriptor {
  if (error instanceof BatchError) {
    const { key, params, problem } = error
    return { key, params, problem }
  }
  logError(`[batch] unknown error: ${describeError(error)}`)
  reportError('batch_unknown_error', error)
  return { key: 'batchError.unknown' }
}

/** The highest number that a finished video in the folder bears; 0 when there is none. */
const lastOutputIndex = (names: string[]): number => Math.max(0, ...names.map(videoNumber))

type RenderOptions = Parameters<typeof invokeGenerateBatch>[4]

/** The settings, as the host takes them for each step. One that no step takes doesn't compile. */
function hostArgs(settings: BatchSettings) {
  const { count, tolerance, sectionDurations, keepAudio, audioVolumes, ...others } = settings
  others satisfies Record<string, never>
  const { source: sourceVolume, voice: voiceVolume } = audioVolumes
  return {
    estimate: [tolerance, sectionDurations] as const,
    plan: (startIndex: number) => [count, tolerance, startIndex, sectionDurations] as const,
    render: { keepAudio, sourceVolume, voiceVolume } satisfies RenderOptions,
  }
}

/** The settings that the number of possible videos depends on, as the host is asked for it. */
export const estimateArgs = (settings: BatchSettings) => hostArgs(settings).estimate

/** With the clips that it uses, as they were measured when it was made. */
export interface VideoPlan extends ComboResult {
  clips: ClipItem[]
  /** Of the first video. */
  firstNumber: number
}

interface PlanRequest {
  projectDir: string
  clips: ClipSet
  settings: BatchSettings
}

/** Has the host plan the videos, and adds the clips that they are made of. */
export async function planWithClips({ input }: { input: PlanRequest }): Promise<VideoPlan> {
  const { projectDir, clips, settings } = input
  // Otherwise each clip would fail for itself.
  if (!(await invokeFsExists(projectDir))) {
    throw new BatchError({ key: 'batchError.batchGenerationFailed', problem: 'PROJECT_GONE' })
  }
  const voices = [clips.aOpen, clips.aBody, clips.aEnd].map(({ length }) => length > 0)
  if (voices.includes(true) && voices.includes(false)) {
    throw new BatchError({ key: 'batchError.missingAudio' })
  }
  const firstNumber = lastOutputIndex(await invokeFsReaddir(videosDir(projectDir))) + 1
  const args = hostArgs(settings).plan(firstNumber)
  const plan = await invokeGenerateComboSpecs(projectDir, clips, ...args).catch(
    orBatchError(
      'batchError.comboGenerationFailed',
      'batch_combo_generation_failed',
      'combo generation',
    ),
  )
  if (plan.specs.length === 0) throw new BatchError({ key: 'batchError.noCombinations' })
  const used = new Set(
    plan.specs.flatMap((spec) => [...spec.video_segments, ...spec.audio_segments]),
  )
  const all = Object.values(clips).flat()
  const played = all.filter(({ normalizedPath }) => used.has(normalizedPath))
  return { ...plan, clips: played, firstNumber }
}

interface Render {
  batchId: string
  plan: ComboResult
  projectDir: string
  settings: BatchSettings
}

export interface RenderedVideos {
  paths: string[]
  failedCount: number
  /** Why some failed. */
  problem?: FileProblem
}

/** Makes the planned videos. It answers when the host has let go of them, also after a cancel. */
export async function renderVideos({
  input,
  signal,
}: {
  input: Render
  signal: AbortSignal
}): Promise<RenderedVideos> {
  const { batchId, plan, projectDir, settings } = input
  signal.addEventListener('abort', () => inBackground(invokeCancelBatch(batchId)))
  const tell = tellSavedOnce()
  const stopFollowing = onHostEvent('ffmpeg:progress', ({ task_id, file_path }) => {
    if (file_path && task_id.includes(batchId)) tell([file_path]) // each video is a task of its own
  })
  const results = await invokeGenerateBatch(
    batchId,
    plan.specs,
    projectDir,
    videosDir(projectDir),
    { ...hostArgs(settings).render, voiceAudio: plan.voice_combo_count > 0 },
  )
    .catch(
      orBatchError('batchError.batchGenerationFailed', 'batch_generation_failed', 'generation'),
    )
    .finally(stopFollowing)
  if (results.length === 0) throw new BatchError({ key: 'batchError.batchGenerationFailed' })
  const paths = results.filter(({ success }) => success).map((result) => result.output_path)
  tell(paths)
  const problem = results.find((result) => result.problem)?.problem
  return { paths, failedCount: results.length - paths.length, problem }
}

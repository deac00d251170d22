import { toast } from 'sonner'
import { fileProblemIn, isFailure } from '../../../../common/errors'
import { cutsWithRoom, hasKeptPart, keptSpans } from '../../../../common/sceneEdits'
import { invokeCancelTask, invokeSceneDetect } from '../../../client/ipcClient'
import { describeError, inBackground, logError, reportError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { extensionOf } from '../../../kit/format'
import { fileProblemText } from '../../../media/fileProblems'
import { discardFlow, trackFlowCheckpoint, trackFlowStart } from '../../../online/trackFlow'
import { withFoundCuts } from './sceneList'
import type { SceneStore } from './sceneStore'
import type { SceneVideo } from './sceneVideo'

/**
 * Cuts what is kept of a video where its picture changes. Until that has succeeded it keeps the cuts that
 * it has.
 */
export async function detectCuts(store: SceneStore, path: string): Promise<void> {
  const { detections, steps, videos } = store
  const latest = () => videos.get().find((video) => video.path === path)
  const video = latest()
  const task = () => detections.get().get(path)
  if (store.run.get() || task() || !video || !hasKeptPart(video)) return
  const taskId = crypto.randomUUID()
  detections.set((all) => new Map(all).set(path, { taskId, isCancelled: false }))
  trackFlowStart('scene', { stage: 'detect', videos: 1 })
  const threshold = store.threshold.get()
  try {
    const input = { input_path: path, threshold, ...keptRange(video) }
    const { cuts } = await invokeSceneDetect(taskId, input)
    const present = latest()
    if (task()?.isCancelled || !present) return
    if (cutsWithRoom(cuts, present).length === 0) {
      toast.info(video.baseName, { description: i18n.t('sceneDetector.noCuts') })
      return // what the user has cut by hand stays
    }
    steps.recordAlone()
    store.change(path, (video) => withFoundCuts(video, cuts))
  } catch (error) {
    if (task()?.isCancelled) return
    logError(`[scene-detector] detect failed (${path}): ${describeError(error)}`)
    reportError('scene_detect_failed', error, { threshold, input_ext: `.${extensionOf(path)}` })
    trackFlowCheckpoint('scene', 'failed', { stage: 'detect' })
    tellFailure(video.baseName, error)
  } finally {
    detections.set((all) => new Map([...all].filter(([detected]) => detected !== path)))
    if (detections.get().size === 0) discardFlow('scene')
  }
}

/** The rest of a long video needn't be looked at. */
function keptRange(video: SceneVideo) {
  const spans = keptSpans(video)
  const { start = 0 } = spans[0] ?? {}
  const { end = 0 } = spans.at(-1) ?? {}
  return {
    ...(start > 0 && { start_secs: start }),
    ...(end < (video.durationSecs ?? end) && { end_secs: end }),
  }
}

/** Ends the search. The video keeps the cuts that it has. */
export function cancelDetection({ detections }: SceneStore, path: string): void {
  const task = detections.get().get(path)
  if (!task || task.isCancelled) return
  detections.set((all) => new Map(all).set(path, { ...task, isCancelled: true }))
  inBackground(invokeCancelTask(task.taskId))
}

/** The user may have gone on with another video, or to another tool. */
function tellFailure(name: string, error: unknown) {
  const loadFailure = isFailure(error, 'OnnxError') && MODEL_FAILURES[error.reason ?? 'unknown']
  const description = loadFailure
    ? `${i18n.t(loadFailure)}. ${i18n.t(`${loadFailure}Help`)}`
    : (fileProblemText(fileProblemIn(error)) ?? i18n.t('sceneDetector.error'))
  toast.error(i18n.t('sceneWorkflow.notDetected', { name }), { description, duration: 20_000 })
}

const MODEL_FAILURES: Partial<
  Record<string, 'sceneDetector.errorVcredist' | 'sceneDetector.errorBinaryCorrupt'>
> = {
  vcredist_missing: 'sceneDetector.errorVcredist',
  binary_corrupt: 'sceneDetector.errorBinaryCorrupt',
  binary_missing: 'sceneDetector.errorBinaryCorrupt',
}

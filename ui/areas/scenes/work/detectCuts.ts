import { toast } from 'sonner'
import { fileProblemIn, isFailure } from '../../../../common/errors'
import { cutsWithRoom } from '../../../../common/sceneEdits'
import { invokeSceneDetect } from '../../../client/ipcClient'
import { describeError, logError, reportError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { extensionOf } from '../../../kit/format'
import { fileProblemText } from '../../../media/fileProblems'
import { discardFlow, trackFlowCheckpoint, trackFlowStart } from '../../../online/trackFlow'
import { withFoundCuts } from './sceneList'
import type { SceneStore } from './sceneStore'

/** Cuts a video where its picture changes. Until that has succeeded it keeps the cuts that it has. */
export async function detectCuts(store: SceneStore, path: string): Promise<void> {
  const { detection, steps } = store
  const before = store.videos.get().find((video) => video.path === path)
  if (store.run.get() || detection.get() || !before) return
  const taskId = crypto.randomUUID()
  detection.set({ taskId, isCancelled: false })
  trackFlowStart('scene', { stage: 'detect', videos: 1 })
  const threshold = store.threshold.get()
  try {
    const found = await invokeSceneDetect(taskId, { input_path: path, threshold })
    if (detection.get()?.isCancelled) return
    const cuts = cutsWithRoom(found.cuts, before)
    if (cuts.length === 0) {
      toast.info(before.baseName, { description: i18n.t('sceneDetector.noCuts') })
      return // what the user has cut by hand stays
    }
    steps.recordAlone()
    store.change(path, (video) => withFoundCuts(video, cuts, before.edits))
  } catch (error) {
    if (detection.get()?.isCancelled) return
    logError(`[scene-detector] detect failed (${path}): ${describeError(error)}`)
    reportError('scene_detect_failed', error, { threshold, input_ext: `.${extensionOf(path)}` })
    trackFlowCheckpoint('scene', 'failed', { stage: 'detect' })
    tellFailure(before.baseName, error)
  } finally {
    detection.set(null)
    discardFlow('scene')
  }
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

import { toast } from 'sonner'
import { fileProblemIn } from '../../../../common/errors'
import type { SceneCut } from '../../../../common/scenes'
import { cutsWithRoom, hasKeptPart, keptParts, keptSpans } from '../../../../common/scenes/edits'
import { invokeCancelTask, invokeSceneDetect } from '../../../client/ipcClient'
import { describeError, inBackground, logError, reportError } from '../../../client/logging'
import { queryClient } from '../../../client/queryClient'
import { i18n } from '../../../i18n/i18n'
import { extensionOf } from '../../../kit/format'
import { fileProblemText } from '../../../media/fileProblems'
import { modelProblem } from '../../../media/modelProblems'
import { publicModelQuery } from '../../../media/publicModels'
import { discardFlow, trackFlowCheckpoint, trackFlowStart } from '../../../online/trackFlow'
import { newsOf } from '../../../project/workNews'
import { withFoundCuts } from './sceneList'
import type { SceneStore } from './sceneStore'
import type { Detection, SceneVideo } from './sceneVideo'

/**
 * Cuts what is kept of these videos where their picture changes, all in one step. Until then each keeps the cuts
 * that it has, and so does one where none are found.
 */
export async function detectCuts(store: SceneStore, paths: string[]): Promise<void> {
  const { detections, steps, videos } = store
  const chosen = videos
    .get()
    .filter((video) => paths.includes(video.path) && !detections.get().has(video.path))
    .filter(hasKeptPart)
    .map(({ path }) => path)
  if (store.run.get() || chosen.length === 0) return
  trackFlowStart('scene', { stage: 'detect', videos: chosen.length })
  const waiting = (): Detection => ({
    taskId: crypto.randomUUID(),
    isCancelled: false,
    stage: 'waiting',
  })
  const begun = new Map(chosen.map((path) => [path, waiting()]))
  /** The user may have taken the video out, and had it searched anew. */
  const isWanted = (path: string) => detections.get().get(path)?.taskId === begun.get(path)?.taskId
  detections.set((all) => new Map([...all, ...begun]))
  const found = new Map<string, SceneCut[]>()
  for (const path of chosen) {
    if (!isWanted(path)) continue
    const cuts = await findCuts(store, path)
    setDetection(store, path, cuts && { stage: 'found' })
    if (cuts) found.set(path, cuts)
  }
  for (const path of found.keys()) if (!isWanted(path)) found.delete(path)
  if (videos.get().some(({ path }) => found.has(path))) {
    steps.recordAlone()
    store.changeEach((video) => {
      const cuts = found.get(video.path)
      return cuts ? withFoundCuts(video, cuts) : video
    })
  }
  const partCount = videos
    .get()
    .filter(({ path }) => found.has(path))
    .reduce((count, video) => count + keptParts(video, video.durationSecs ?? 0).length, 0)
  for (const path of found.keys()) setDetection(store, path, null)
  store.newParts.set((count) => count + partCount)
  if (detections.get().size > 0) return // the user hears of all films once
  const newParts = store.newParts.get()
  if (newParts > 0) store.news.set(newsOf('cut', newParts, 0))
  store.newParts.set(0)
  discardFlow('scene')
}

/** Null ends it. What has ended stays so. */
function setDetection(
  { detections }: SceneStore,
  path: string,
  change: Partial<Detection> | null,
): void {
  const last = detections.get().get(path)
  if (!last) return
  const others = [...detections.get()].filter(([other]) => other !== path)
  detections.set(new Map(change ? [...others, [path, { ...last, ...change }]] : others))
}

/** Null where there are none, or nobody wants them any more. */
async function findCuts(store: SceneStore, path: string): Promise<SceneCut[] | null> {
  const latest = () => store.videos.get().find((video) => video.path === path)
  const task = () => store.detections.get().get(path)
  const video = latest()
  const taskId = task()?.taskId
  if (!video || !taskId) return null
  setDetection(store, path, { stage: 'running' })
  const threshold = store.threshold.get()
  try {
    const soft_changes = store.softChanges.get()
    const input = { input_path: path, threshold, soft_changes, ...keptRange(video) }
    const { cuts, lacks_soft_changes } = await invokeSceneDetect(taskId, input)
    const present = latest()
    if (task()?.isCancelled || !present) return null
    if (lacks_soft_changes) inBackground(tellLack())
    if (cutsWithRoom(cuts, present).length > 0) return cuts
    toast.info(video.baseName, { description: i18n.t('sceneDetector.noCuts') })
  } catch (error) {
    if (task()?.isCancelled) return null
    logError(`[scene-detector] detect failed (${path}): ${describeError(error)}`)
    reportError('scene_detect_failed', error, { threshold, input_ext: `.${extensionOf(path)}` })
    trackFlowCheckpoint('scene', 'failed', { stage: 'detect' })
    tellFailure(video.baseName, error)
  }
  return null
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
export function cancelDetection(store: SceneStore, path: string): void {
  const task = store.detections.get().get(path)
  if (!task || task.isCancelled) return
  const isRunning = task.stage === 'running'
  setDetection(store, path, isRunning ? { isCancelled: true } : null)
  if (isRunning) inBackground(invokeCancelTask(task.taskId))
}

/** Once for all videos that are searched together, and in the settings too. */
async function tellLack() {
  const { status } = await queryClient.fetchQuery(publicModelQuery('softCuts'))
  toast.warning(i18n.t('sceneDetector.softChangesLack'), {
    id: 'soft-changes',
    description: i18n.t(
      `sceneDetector.softChanges${status === 'unusable' ? 'Unusable' : 'Missing'}`,
    ),
    duration: 20_000,
  })
}

/** The user may have gone on with another video, or to another tool. */
function tellFailure(name: string, error: unknown) {
  const problem = modelProblem(error)
  const description = problem
    ? `${problem.title}. ${problem.help}`
    : (fileProblemText(fileProblemIn(error)) ?? i18n.t('sceneDetector.error'))
  toast.error(i18n.t('sceneWorkflow.notDetected', { name }), { description, duration: 20_000 })
}

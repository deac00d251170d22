import { EDITED_VIDEOS_DIR } from '../../../../common/projects'
import { hasKeptPart, type SceneSettings, toSplitEdits } from '../../../../common/scenes/edits'
import { invokeSceneSplit, joinHostPath } from '../../../client/ipcClient'
import { describeError, inBackground, logError, reportError } from '../../../client/logging'
import { extensionOf } from '../../../kit/format'
import {
  discardFlow,
  trackFlowCheckpoint,
  trackFlowStart,
  trackSceneSplit,
} from '../../../online/trackFlow'
import { exportVideos } from '../../../project/exportWorkflow/exportVideos'
import { clipRecipe, countClips } from './sceneList'
import type { SceneStore } from './sceneStore'
import type { SceneVideo } from './sceneVideo'

/** Saves the clips of these videos, each in a folder of its own. */
export async function exportScenes(store: SceneStore, chosen: SceneVideo[]): Promise<void> {
  const detected = store.detections.get()
  const videos = chosen.filter((video) => hasKeptPart(video) && !detected.has(video.path))
  if (store.run.get() || videos.length === 0) return
  const settings = store.settings.get()
  trackFlowStart('scene', { stage: 'split', videos: videos.length })
  await exportVideos(store, videos, {
    make: (video, taskId) => saveClips(store, video, settings, taskId),
    recipeOf: (video) => clipRecipe(video, settings),
    countFiles: countClips,
    reportFailure(video, error) {
      reportFailure(video, error)
      inBackground(store.measure(video.path)) // it may be gone
    },
  })
  discardFlow('scene')
}

async function saveClips(
  store: SceneStore,
  video: SceneVideo,
  { format }: SceneSettings,
  taskId: string,
) {
  const { path, baseName, cuts, edits } = video
  store.names.keep(path, baseName)
  const { clips } = await invokeSceneSplit(taskId, {
    input_path: path,
    output_dir: joinHostPath(store.projectDir, EDITED_VIDEOS_DIR, baseName),
    cuts: cuts ?? [],
    mode: 'reencode',
    edits: toSplitEdits(edits),
    format,
  })
  trackSceneSplit(clips.filter(({ success }) => success).length)
  return clips.map(({ path, ...clip }) => ({ ...clip, output_path: path }))
}

function reportFailure({ path, cuts }: SceneVideo, error: unknown) {
  logError(`[scene-detector] split failed (${path}): ${describeError(error)}`)
  reportError('scene_split_failed', error, {
    mode: 'reencode',
    cuts: cuts?.length ?? 0,
    input_ext: `.${extensionOf(path)}`,
  })
  trackFlowCheckpoint('scene', 'failed', { stage: 'split' })
}

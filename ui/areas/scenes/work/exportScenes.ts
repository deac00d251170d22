/*
 * Turns the kept parts of the chosen videos into clip files, one folder per video inside the
 * project. The run is claimed first, then the user is asked about the folders that would be
 * replaced, and makeFiles gets callbacks that split, describe and report a video. The store
 * carries run, names and summary through these steps, so backing out has to reset them.
 */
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
import { beginExport, endExport, makeFiles } from '../../../project/exportWorkflow/exportVideos'
import { askBeforeReplacing } from '../../tiktok/replaceWaiting'
import { listWaitingAt } from '../../tiktok/waitingVideos'
import { clipRecipe, countClips } from './sceneList'
import type { SceneStore } from './sceneStore'
import type { SceneVideo } from './sceneVideo'

/** Saves the clips of these videos, each in a folder of its own. */
export async function exportScenes(store: SceneStore, chosen: SceneVideo[]): Promise<void> {
  const detected = store.detections.get()
  // A video that is still being searched is left out, as its cuts may change in a moment.
  const videos = chosen.filter((video) => hasKeptPart(video) && !detected.has(video.path))
  // Read before the export begins, so that the same summary can be put back if the user backs out
  // of the question.
  const latest = store.summary.get()
  if (!beginExport(store, videos)) return
  await store.names.lookAgain()
  const replaced = videos.map((video) => folderOf(store, video))
  const earlier = await askBeforeReplacing(store.projectDir, replaced)
  if (!earlier) {
    store.run.set(null)
    return store.summary.set(latest)
  }
  // Read once, so the clips and the recipes of this run share one format even if the setting
  // changes meanwhile.
  const settings = store.settings.get()
  trackFlowStart('scene', { stage: 'split', videos: videos.length })
  const result = await makeFiles(store, videos, {
    async make(video, taskId) {
      const folder = folderOf(store, video)
      const named = earlier.isKept(folder) ? withNewName(store, video) : video
      const clips = await saveClips(store, named, settings, taskId)
      // With two of three clips saved, the earlier folder is not released.
      if (clips.every(({ success }) => success)) earlier.release([folder])
      return clips
    },
    recipeOf: (video) => clipRecipe(video, settings),
    countFiles: countClips,
    reportFailure(video, error) {
      reportFailure(video, error)
      inBackground(store.measure(video.path)) // it may be gone
    },
  })
  earlier.end(result.made.flat())
  endExport(store, videos.length, result)
  discardFlow('scene')
}

const folderOf = ({ projectDir }: SceneStore, { baseName }: SceneVideo) =>
  joinHostPath(projectDir, EDITED_VIDEOS_DIR, baseName)

/** The clips that it has are to stay. */
function withNewName({ names, videos, change }: SceneStore, video: SceneVideo): SceneVideo {
  // The video's own present name is in this list too, so "clip" has to become another name, such
  // as "clip (2)".
  const taken = videos.get().map(({ baseName }) => baseName)
  const baseName = names.nameFor(video.path, { taken, isNew: true })
  change(video.path, (latest) => ({ ...latest, baseName }))
  return { ...video, baseName }
}

async function saveClips(
  store: SceneStore,
  video: SceneVideo,
  { format }: SceneSettings,
  taskId: string,
) {
  const { path, cuts, edits } = video
  const folder = folderOf(store, video)
  store.names.keep(path, video.baseName)
  // Asks about the folder that is written to, which after a renaming is the new one.
  const waiting = await listWaitingAt([folder])
  const { clips } = await invokeSceneSplit(taskId, {
    input_path: path,
    output_dir: folder,
    keep: waiting.map((clip) => clip.path), // there may be fewer clips by now
    cuts: cuts ?? [],
    mode: 'reencode',
    edits: toSplitEdits(edits),
    format,
  })
  trackSceneSplit(clips.filter(({ success }) => success).length)
  // The host's path becomes output_path; inside this callback, path is the clip's and not the
  // video's.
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

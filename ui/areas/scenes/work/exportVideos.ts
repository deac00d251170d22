/*
 * Splits videos into clips strictly in turn and sums up what was saved and what failed. The run
 * atom is at once the lock against a second export, the progress shown and the place where a
 * cancellation is noticed. Failures are gathered rather than thrown, so one bad video does not
 * stop those after it.
 */
import { fileProblemIn } from '../../../../common/errors'
import { EDITED_VIDEOS_DIR } from '../../../../common/projects'
import { hasKeptPart, toSplitEdits } from '../../../../common/sceneEdits'
import type { SceneClip } from '../../../../common/scenes'
import { invokeSceneSplit, joinHostPath } from '../../../client/ipcClient'
import { describeError, inBackground, logError, reportError } from '../../../client/logging'
import { extensionOf } from '../../../kit/format'
import {
  discardFlow,
  trackFlowCheckpoint,
  trackFlowStart,
  trackSceneSplit,
} from '../../../online/trackFlow'
import { autoBackupFiles } from '../../drive/autoBackup'
import type { SceneStore } from './sceneStore'
import type { ExportFailure, SceneVideo } from './sceneVideo'

/** Saves the clips of these videos, each in a folder of its own, one video after the other. */
export async function exportVideos(store: SceneStore, chosen: SceneVideo[]): Promise<void> {
  const { run, summary } = store
  const videos = chosen.filter(hasKeptPart)
  // The run is set in the loop before anything is awaited, so a second call made right after the
  // first already finds it here.
  if (run.get() || videos.length === 0) return
  summary.set(null)
  trackFlowStart('scene', { stage: 'split', videos: videos.length })

  const saved: string[][] = []
  const failures: ExportFailure[] = []
  for (const [done, video] of videos.entries()) {
    // Has to come before the run is set below, which would overwrite the flag with false and lose
    // the cancellation.
    if (run.get()?.isCancelled) break
    const taskId = crypto.randomUUID()
    run.set({ kind: 'splitting', videos, done, taskId, isCancelled: false })
    try {
      const clips = await saveClips(store, video, taskId)
      const paths = clips.flatMap(({ success, path }) => (success ? path : []))
      if (paths.length > 0) saved.push(paths)
      trackSceneSplit(paths.length)
      // A video can count both as saved and as failed: with one of three clips written, its path
      // is kept and the failure says 2 of 3.
      if (paths.length < clips.length) failures.push(failureOf(video, clips))
    } catch (error) {
      // A split that rejects after a cancellation is no failure, so the loop ends before anything
      // is reported.
      if (run.get()?.isCancelled) break
      reportFailure(error, video)
      failures.push({ name: video.baseName, clips: null, problem: fileProblemIn(error) })
      inBackground(store.measure(video.path)) // it may be gone
    }
  }

  const clips = saved.flat()
  if (clips.length > 0 || failures.length > 0) {
    // The flag is read while the run is still there; after the reset to null a cancelled export
    // would look complete.
    const isComplete = failures.length === 0 && !run.get()?.isCancelled
    summary.set({ videos: saved.length, clips: clips.length, failures, isComplete })
  }
  run.set(null)
  discardFlow('scene')
  autoBackupFiles(clips)
}

async function saveClips(store: SceneStore, video: SceneVideo, taskId: string) {
  const { path, baseName, cuts, edits } = video
  store.names.keep(path, baseName)
  const { clips } = await invokeSceneSplit(taskId, {
    input_path: path,
    output_dir: joinHostPath(store.projectDir, EDITED_VIDEOS_DIR, baseName),
    cuts: cuts ?? [],
    mode: 'reencode',
    edits: toSplitEdits(edits),
    format: store.settings.get().format,
  })
  return clips
}

/** Of a video whose clips were not all saved. */
function failureOf({ baseName }: SceneVideo, clips: SceneClip[]): ExportFailure {
  // The problem told is the first that a failed clip names; it stays undefined if none does.
  const failed = clips.filter(({ success }) => !success)
  return {
    name: baseName,
    clips: { failed: failed.length, total: clips.length },
    problem: failed.find(({ problem }) => problem)?.problem,
  }
}

function reportFailure(error: unknown, { path, cuts }: SceneVideo) {
  logError(`[scene-detector] split failed (${path}): ${describeError(error)}`)
  reportError('scene_split_failed', error, {
    mode: 'reencode',
    cuts: cuts?.length ?? 0,
    input_ext: `.${extensionOf(path)}`,
  })
  trackFlowCheckpoint('scene', 'failed', { stage: 'split' })
}

/*
 * Keeps the scene videos, export settings and detection threshold of one project in atoms, loaded
 * from the stored draft and saved again whenever one of them changes. Edits take a snapshot for
 * undo first and then replace the video in the list. Detecting and splitting share a single run
 * atom, which admits one of them at a time and from which phase, the busy flags and the undo state
 * are derived. The hook at the end hands these atoms to components.
 */
import { createAtom, type ReadonlyAtom, useAtom } from '@xstate/store-react'
import { EDITED_VIDEOS_DIR } from '../../../common/projects'
import { hasKeptPart, toSplitEdits, videoEditedTools } from '../../../common/sceneEdits'
import {
  invokeProbeMedia,
  invokeSceneDetect,
  invokeSceneSplit,
  joinHostPath,
} from '../../client/ipcClient'
import { describeError, inBackground, logError } from '../../client/logging'
import { makeUndoHistory } from '../../kit/undoHistory'
import { loadProjectSettings, saveProjectSettings } from '../../project/projectDraft'
import { type ProjectWork, type RunningWork, useWork } from '../../project/work'
import { sceneDraft } from './sceneDraft'
import {
  asAdded,
  changeVideo,
  snapshotOf,
  withCuts,
  withEdits,
  withEditsOf,
  withNewVideos,
  withSnapshot,
} from './sceneList'
import type { SceneActions, SceneHistory, SceneState, SceneVideo } from './sceneVideo'

export interface SceneWork extends RunningWork {
  state: ReadonlyAtom<SceneState>
  history: ReadonlyAtom<SceneHistory>
  actions: SceneActions
}

/** A project's videos that are cut and edited, which goes on whatever screen the user is on. */
export const sceneWork: ProjectWork<SceneWork> = {
  lossKey: 'leaveGuard.message',
  async start({ dir }) {
    const stored = await loadProjectSettings(
      dir,
      'scene',
      sceneDraft,
      `quorvane:scene-draft:${dir}`,
    )
    const videos = createAtom(stored.videos)
    const settings = createAtom(stored.settings)
    const threshold = createAtom(stored.threshold)
    // Null means that nothing runs. It also serves as the lock that detect and split test before
    // they start.
    const run = createAtom<'detecting' | 'splitting' | null>(null)
    const isBusy = () => run.get() !== null

    const change = (path: string, work: (video: SceneVideo) => SceneVideo) =>
      videos.set((all) => changeVideo(all, path, work))
    // A snapshot holds cuts and edits by path and is laid over the present list. So undo doesn't
    // bring back a removed video, and a video added after the snapshot stays as it is.
    const steps = makeUndoHistory(
      () => snapshotOf(videos.get()),
      (snapshot) => videos.set((all) => withSnapshot(all, snapshot)),
    )

    async function probe(path: string) {
      const { duration_secs, width, height, rotation = 0 } = await invokeProbeMedia(path)
      // A quarter turn swaps the sides: 1920 × 1080 with a rotation of 90 or -90 is stored as 1080
      // × 1920, while 180 leaves it alone. If either side is missing or 0, neither is set.
      const isTurned = rotation % 180 !== 0
      change(path, (video) => ({
        ...video,
        durationSecs: duration_secs,
        ...(width && height && (isTurned ? { width: height, height: width } : { width, height })),
      }))
    }

    async function detect(path: string) {
      // A request during another run is dropped, not queued.
      if (isBusy()) return
      run.set('detecting')
      change(path, (video) => ({ ...video, stage: 'detecting' }))
      try {
        const input = { input_path: path, threshold: threshold.get() }
        const { cuts } = await invokeSceneDetect(input)
        // Recorded only once the cuts have arrived, so a failed detection adds no step. It must
        // come before the change below, as the snapshot reads the present videos. Ending the step
        // on both sides keeps it apart from neighbouring edits.
        steps.endStep()
        steps.record()
        steps.endStep()
        // Drop marks and overrides belong to the old parts and would land on the wrong ones after
        // new cuts, so both are emptied. Other edits, such as the trim, stay.
        change(path, (video) => ({
          ...video,
          stage: 'detected',
          cuts,
          edits: { ...video.edits, dropped: [], overrides: [] },
        }))
      } catch (error) {
        logError(`[scene-detector] detect failed (${path}): ${describeError(error)}`)
        change(path, (video) => ({ ...video, stage: 'error' }))
      }
      // Reached after success and failure alike, since the catch above doesn't rethrow. Without
      // it, later runs and undo would stay blocked.
      run.set(null)
    }

    async function split(chosen: SceneVideo[]) {
      // Videos whose parts are all dropped have nothing to export. If none is left, the run
      // doesn't begin.
      const kept = chosen.filter(hasKeptPart)
      if (isBusy() || kept.length === 0) return
      run.set('splitting')
      // Cuts and edits come from the list as it was at the start, so changes made meanwhile don't
      // reach this export. The format, however, is read anew for each video.
      for (const { path, baseName, cuts, edits } of kept) {
        change(path, (video) => ({ ...video, stage: 'splitting' }))
        // A rejection becomes the stage 'error' instead of being thrown, so one failed video
        // doesn't keep the next from being split.
        const stage = await invokeSceneSplit({
          input_path: path,
          output_dir: joinHostPath(dir, EDITED_VIDEOS_DIR, baseName),
          cuts: cuts ?? [],
          mode: 'reencode',
          edits: toSplitEdits(edits),
          format: settings.get().format,
        }).then(
          () => 'split' as const,
          (error) => {
            logError(`[scene-detector] split failed (${path}): ${describeError(error)}`)
            return 'error' as const
          },
        )
        change(path, (video) => ({ ...video, stage }))
      }
      run.set(null)
    }

    const record = () => steps.record()
    const actions: SceneActions = {
      handleAddVideos(paths) {
        videos.set((all) => withNewVideos(all, paths))
        // Probes paths that were already listed too. For a path that found no room, the result
        // changes nothing, because no video matches it.
        for (const path of new Set(paths)) inBackground(probe(path))
      },
      handleRemoveVideo: (path) => videos.set((all) => all.filter((video) => video.path !== path)),
      handleClearVideos: () => videos.set([]),
      handleReset: () => videos.set([]),
      handleThresholdChange: (value) => threshold.set(value),
      handleUpdateCuts(path, cuts) {
        record()
        change(path, (video) => withCuts(video, cuts))
      },
      handleUpdateEdits(path, patch) {
        record()
        change(path, (video) => withEdits(video, patch))
      },
      handleResetVideo(path) {
        record()
        change(path, asAdded)
      },
      handleApplyEditsToAll(path) {
        record()
        videos.set((all) => withEditsOf(all, path))
      },
      handleSettingsChange: (patch) => settings.set((all) => ({ ...all, ...patch })),
      handleDetectOne: (path) => inBackground(detect(path)),
      handleExport: () => inBackground(split(videos.get())),
      handleExportEdited: () =>
        inBackground(split(videos.get().filter((video) => videoEditedTools(video).length > 0))),
    }

    // Reads the three atoms that are worth keeping. The run isn't among them, so a stored draft
    // never says that work is under way.
    const draft = createAtom(() => ({
      version: 1,
      videos: videos.get(),
      settings: settings.get(),
      threshold: threshold.get(),
    }))
    const saving = draft.subscribe((latest) => saveProjectSettings(dir, 'scene', latest))
    return {
      phase: createAtom(() => (isBusy() ? 'busy' : 'idle')),
      state: createAtom(() => ({
        videos: videos.get(),
        threshold: threshold.get(),
        settings: settings.get(),
        detecting: run.get() === 'detecting',
        splitting: run.get() === 'splitting',
        busy: isBusy(),
      })),
      history: createAtom(() => ({
        canUndo: steps.canUndo.get() && !isBusy(),
        canRedo: steps.canRedo.get() && !isBusy(),
        record,
        // The handlers test this themselves, because canUndo only tells the state and doesn't stop
        // a call.
        handleUndo: () => isBusy() || steps.undo(),
        handleRedo: () => isBusy() || steps.redo(),
      })),
      actions,
      // Ends only the saving; a detection or split under way isn't cancelled here.
      stop: () => saving.unsubscribe(),
    }
  },
}

/** The videos of the open project, what can be done with them, and the steps back. */
export function useSceneDetectorStore(): {
  state: SceneState
  actions: SceneActions
  history: SceneHistory
} {
  const { state, history, actions } = useWork(sceneWork)
  return { state: useAtom(state), history: useAtom(history), actions }
}

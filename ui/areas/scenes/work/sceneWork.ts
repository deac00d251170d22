/*
 * Runs a project's cutting and editing work apart from the screens that show it. `start` loads the
 * store, ties draft saving and file watching to it, and returns derived atoms to read along with
 * actions to call. The actions write to the store's atoms, `state` and `history` are worked out
 * from these, and the hook at the end makes a component render again when they change. Measuring,
 * detection and export are started in the background, so their handlers return at once. Adding
 * videos also works for a project whose work isn't running, with a store loaded for that one
 * addition.
 */
import { type Atom, createAtom, type ReadonlyAtom, useAtom } from '@xstate/store-react'
import { toast } from 'sonner'
import { inBackground } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { cancelRun, exportPhase } from '../../../project/exportWorkflow/videoExport'
import { watchVideos } from '../../../project/exportWorkflow/watchVideos'
import { type ProjectWork, type RunningWork, useWork, workIn } from '../../../project/work'
import { cancelDetection, detectCuts } from './detectCuts'
import { exportScenes } from './exportScenes'
import {
  asAdded,
  changedSince,
  clipRecipe,
  MAX_SCENE_VIDEOS,
  snapshotOf,
  withCuts,
  withEdits,
  withEditsOf,
  withNewVideos,
} from './sceneList'
import { keepSceneDraft, loadSceneStore, type SceneStore } from './sceneStore'
import type { SceneActions, SceneHistory, SceneState, SceneVideo } from './sceneVideo'

export interface SceneWork extends RunningWork {
  state: ReadonlyAtom<SceneState>
  history: ReadonlyAtom<SceneHistory>
  actions: SceneActions
  /** The scene splitter shows its steps, in place of the list of clips. */
  isCreating: Atom<boolean>
}

/** A project's videos that are cut and edited, whatever screen the user is on. */
export const sceneWork: ProjectWork<SceneWork> = {
  lossKey: 'sceneWorkflow.runStops',
  async start({ dir }) {
    const store = await loadSceneStore(dir)
    const { videos, threshold, softChanges, settings, run, summary, detections } = store
    const { steps, news } = store
    const stopSaving = keepSceneDraft(store)
    const stopWatching = watchVideos(videos, store)
    const actions = actionsOn(store)
    // While a run is on, the step isn't taken, so the list is compared with an equal one.
    // `canUndo` and `canRedo` are false then too, but a handler called anyway still changes
    // nothing.
    const step = (take: () => void) => {
      const before = snapshotOf(videos.get())
      if (!run.get()) take()
      return changedSince(before, videos.get())
    }
    // A video counts as exported as long as the recipe kept with its export equals the one made
    // from its present edits and the present settings. A change that alters the recipe takes the
    // video out by itself, so no flag has to be cleared.
    const exported = createAtom(() => {
      const isUpToDate = (video: SceneVideo) =>
        video.exported && video.exported.recipe === clipRecipe(video, settings.get())
      return videos.get().filter(isUpToDate)
    })
    return {
      state: createAtom(() => ({
        videos: videos.get(),
        exported: exported.get(),
        threshold: threshold.get(),
        softChanges: softChanges.get(),
        settings: settings.get(),
        detections: detections.get(),
        run: run.get(),
        summary: summary.get(),
      })),
      history: createAtom(() => ({
        canUndo: steps.canUndo.get() && !run.get(),
        canRedo: steps.canRedo.get() && !run.get(),
        handleUndo: () => step(steps.undo),
        handleRedo: () => step(steps.redo),
      })),
      actions,
      phase: createAtom(() => exportPhase(store, detections.get().size > 0)),
      news,
      isCreating: createAtom(false),
      // The jobs are cancelled before saving and watching end, so what the cancels change at once
      // still happens while the draft is being kept.
      stop() {
        actions.handleCancel()
        for (const path of detections.get().keys()) cancelDetection(store, path)
        stopSaving()
        stopWatching()
      },
    }
  },
}

function actionsOn(store: SceneStore): SceneActions {
  const { videos, threshold, softChanges, settings, summary, steps, names, change } = store
  // For changes to which videos there are. The summary told of the list before, so it goes. Unlike
  // `edit`, this records no step.
  const changeList = (next: (all: SceneVideo[]) => SceneVideo[]) => {
    videos.set(next)
    summary.set(null)
  }
  // Recording has to come first: afterwards the list would already hold the change that the step
  // should lead back from.
  const edit = (path: string, next: (video: SceneVideo) => SceneVideo) => {
    steps.record()
    change(path, next)
  }
  return {
    handleAddVideos(paths) {
      // Without this, adding nothing would still clear the summary.
      if (paths.length === 0) return
      const nameFor = (path: string, taken: string[]) => names.nameFor(path, { taken })
      const { all, leftOut } = withNewVideos(videos.get(), paths, nameFor)
      changeList(() => all)
      if (leftOut > 0) tellLeftOut(leftOut)
      // Goes through the resulting list, so a path that found no room in it isn't measured.
      for (const { path } of all) {
        if (paths.includes(path)) inBackground(store.measure(path))
      }
    },
    handleRemoveVideo(path) {
      // Cancelled before the video leaves the list, or the detection would go on for a video that
      // is gone.
      cancelDetection(store, path)
      changeList((all) => all.filter((video) => video.path !== path))
    },
    handleClearVideos() {
      for (const path of store.detections.get().keys()) cancelDetection(store, path)
      changeList(() => [])
    },
    handleThresholdChange: (value) => threshold.set(value),
    handleSoftChangesChange: (isOn) => softChanges.set(isOn),
    handleSettingsChange: (patch) => settings.set((all) => ({ ...all, ...patch })),

    handleUpdateCuts: (path, cuts) => edit(path, (video) => withCuts(video, cuts)),
    handleUpdateEdits: (path, patch) => edit(path, (video) => withEdits(video, patch)),
    handleResetVideo: (path) => edit(path, asAdded),
    // One record for the whole list, so a single undo covers all videos that were changed.
    handleApplyEditsToAll(path) {
      steps.record()
      videos.set((all) => withEditsOf(all, path))
    },

    handleDetectOne: (path) => inBackground(detectCuts(store, [path])),
    handleDetect() {
      const usable = videos.get().filter(({ fault }) => !fault)
      inBackground(
        detectCuts(
          store,
          usable.map(({ path }) => path),
        ),
      )
    },
    handleCancelDetection: (path) => cancelDetection(store, path),
    handleExport: () => inBackground(exportScenes(store, videos.get())),
    // The videos come from the list, in its order. A path that is no longer in it is dropped.
    handleExportOnly(paths) {
      const chosen = videos.get().filter(({ path }) => paths.includes(path))
      inBackground(exportScenes(store, chosen))
    },
    handleCancel: () => cancelRun(store.run),
  }
}

function tellLeftOut(count: number) {
  // With a fixed id, a second warning replaces the first in place of stacking up. It stays for 20
  // seconds.
  toast.warning(i18n.t('sceneWorkflow.leftOut', { count }), {
    id: 'scenes-left-out',
    description: i18n.t('sceneWorkflow.leftOutWhy', { max: MAX_SCENE_VIDEOS }),
    duration: 20_000,
  })
}

/** For files that took long to arrive: their project may be closed by now, or open once more. */
export async function addSceneVideos(projectDir: string, paths: string[]): Promise<void> {
  // Work that is running has its own store, so the videos go through its actions and show up in
  // its list.
  const open = workIn(projectDir, sceneWork)
  if (open) return open.actions.handleAddVideos(paths)
  const store = await loadSceneStore(projectDir)
  // Saving is on before the list changes and ends after, so that the addition falls in between.
  const stopSaving = keepSceneDraft(store)
  actionsOn(store).handleAddVideos(paths)
  stopSaving()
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

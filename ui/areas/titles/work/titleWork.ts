/*
 * Keeps one project's title work going apart from any screen: it loads the store, derives one
 * read-only state from the store's atoms and returns the actions that write to them. Control runs
 * in a circle. A screen gets state and actions from the hook at the end, an action changes the
 * batch, and the derived atoms recompute what the screen shows. Actions that change designs record
 * an undo step before they write, while those that change the list of videos do not. Whoever
 * starts this work must also call its stop.
 */
import { type Atom, createAtom, type ReadonlyAtom, useAtom } from '@xstate/store-react'
import { inBackground } from '../../../client/logging'
import { cancelRun, endSummary, exportPhase } from '../../../project/exportWorkflow/videoExport'
import { watchVideos } from '../../../project/exportWorkflow/watchVideos'
import { type ProjectWork, type RunningWork, useWork, workIn } from '../../../project/work'
import { isCaptionEligible, withClips, withLookOf, withoutCaptions } from '../clips/clipBatch'
import { captionTitles } from './captionTitles'
import { exportTitles } from './exportTitles'
import { withOriginal, withTile } from './tileDesigns'
import { computeTimeLimit, isStartTooLate } from './timeLimit'
import {
  changedSince,
  fixedTemplates,
  isTemplateReady,
  selectedVideoOf,
  sharedConfigOf,
  type TitleBatch,
  videoConfig,
  withContent,
  withContentForAll,
  withNewVideos,
  withoutPicture,
  withoutVideos,
  withSharedConfig,
  withTemplate,
} from './titleBatch'
import { UNTOUCHED_DESIGNS } from './titleDraft'
import { titleRecipes } from './titleRecipes'
import { keepTitleDraft, loadTitleStore, type TitleStore } from './titleStore'
import type { TitleActions, TitleState, TitleVideo } from './titleVideo'

export interface TitleWork extends RunningWork {
  state: ReadonlyAtom<TitleState>
  actions: TitleActions
  /** The older screen shows the videos and their design, in place of the list of finished ones. */
  isCreating: Atom<boolean>
}

/** A project's videos that get titles, whatever screen the user is on. */
export const titleWork: ProjectWork<TitleWork> = {
  lossKey: 'titleWorkflow.runStops',
  start: ({ dir }) => startIn(dir),
}

async function startIn(projectDir: string): Promise<TitleWork> {
  const store = await loadTitleStore(projectDir)
  const { batch, run, summary, captionProgress, captionSummary, steps } = store
  const stopSaving = keepTitleDraft(store)
  const stopWatching = watchVideos(
    createAtom(() => batch.get().videos),
    store,
  )
  // Making captions counts as busy too, so canRender is false during either kind of run.
  const isBusy = () => run.get() !== null || captionProgress.get() !== null
  // The design and the finished exports are atoms of their own, so progress in a run rebuilds only
  // the object below and not the time limit, the recipes or the template checks.
  const design = createAtom(() => designState(batch.get()))
  const exported = createAtom(() => exportedIn(store))
  const state = createAtom(
    (): TitleState => ({
      ...design.get(),
      exported: exported.get(),
      canRender: design.get().isExportable && !isBusy(),
      rendering: run.get() !== null,
      run: run.get(),
      summary: summary.get(),
      captionProgress: captionProgress.get(),
      captionSummary: captionSummary.get(),
      canUndo: steps.canUndo.get(),
      canRedo: steps.canRedo.get(),
    }),
  )
  // The actions get the derived state as well, because rendering and captioning ask it whether
  // they may begin.
  const actions = actionsOn(store, state)
  return {
    state,
    actions,
    phase: createAtom(() => exportPhase(store, captionProgress.get() !== null)),
    news: store.news,
    isCreating: createAtom(false),
    // Both runs are ended first, and only then are the two functions called that undo what startIn
    // set up.
    stop() {
      actions.handleCancel()
      captionProgress.set(null) // which ends it
      stopSaving()
      stopWatching()
    },
  }
}

/** For files that took long to arrive: their project may be closed by now, or open once more. */
export async function addTitleVideos(projectDir: string, paths: string[]): Promise<void> {
  const open = workIn(projectDir, titleWork)
  // A closed project gets work of its own just for this addition, stopped again below. Work that
  // was already open belongs to the screen and has to go on.
  const work = open ?? (await startIn(projectDir))
  work.actions.handleAddVideos(paths)
  if (!open) work.stop()
}

/** The videos that need not be exported again. */
function exportedIn({ batch, pictures }: TitleStore) {
  const videos = batch.get().videos.filter(({ exported }) => exported)
  if (videos.length === 0) return []
  const recipeOf = titleRecipes(batch.get(), pictures)
  // An export counts only while the recipe kept with it equals the one worked out now, so a video
  // drops out once its recipe changes and comes back if the change is undone.
  return videos.filter((video) => video.exported?.recipe === recipeOf(video))
}

/** What follows from the videos and their designs alone. */
function designState(batch: TitleBatch) {
  const { templateId, designs, tiles, changed, saved, videos, format, captionLook } = batch
  const sharedConfig = sharedConfigOf(batch)
  const title = { templateId, sharedConfig }
  const selectedVideo = selectedVideoOf(batch)
  // Videos with a fault stay in the list but have no say in the time limit or the template check.
  // With one faulty video among three, the other two decide; if all three are faulty, nothing is
  // exportable.
  const usable = videos.filter(({ fault }) => !fault)
  const timeLimit = computeTimeLimit(usable)
  const startTooLate = isStartTooLate(sharedConfig, timeLimit)
  const templateReady = isTemplateReady(title, usable)
  const missingPictures = withoutPicture(title)
  return {
    ...title,
    designs,
    tiles,
    changed,
    saved,
    fixedTemplates: fixedTemplates(batch),
    videos,
    selectedVideo,
    format,
    captionLook,
    selectedConfig: videoConfig(sharedConfig, selectedVideo),
    templateReady,
    timeLimit,
    startTooLate,
    missingPictures,
    isExportable:
      usable.length > 0 && templateReady && !startTooLate && missingPictures.length === 0,
  }
}

function actionsOn(store: TitleStore, state: ReadonlyAtom<TitleState>): TitleActions {
  const { batch, summary, captionSummary, steps } = store
  // The step has to be recorded before the batch is set, or undo would return to the state that
  // the edit has just made.
  const edit = (next: (present: TitleBatch) => TitleBatch) => {
    steps.record()
    batch.set(next)
    endSummary(store)
  }
  // Undo and redo both come through here. The batch is read before the step is taken, so that the
  // caller can be told what the step changed.
  const step = (take: () => void) => {
    const before = batch.get()
    take()
    endSummary(store)
    captionSummary.set(null)
    return changedSince(before, batch.get())
  }
  // A choice that gives back the same object changes nothing and must not leave an empty undo
  // step. This relies on withTemplate, withTile and withOriginal returning the present batch
  // itself in that case.
  const choose = (change: (present: TitleBatch) => TitleBatch) => {
    const present = batch.get()
    const next = change(present)
    if (next === present) return
    edit(() => next)
    if (next.templateId !== present.templateId) summary.set(null)
  }
  // For changes to the list of videos: no undo step is recorded, and both summaries go because
  // they may speak of videos that are no longer there.
  const changeList = (next: (present: TitleBatch) => TitleBatch) => {
    batch.set(next)
    summary.set(null)
    captionSummary.set(null)
  }
  // The ids are matched against the current videos, so an id that has been removed meanwhile is
  // dropped. Nothing happens while canRender is false.
  const render = (isChosen: (id: string) => boolean) => {
    const { canRender, videos } = state.get()
    const chosen = videos.filter(({ id }) => isChosen(id))
    if (canRender) inBackground(exportTitles(store, chosen))
  }
  // Captions need neither a ready template nor a fitting start time, only that no export is
  // running.
  const caption = (isChosen: (video: TitleVideo) => boolean) => {
    if (!state.get().rendering) inBackground(captionTitles(store, isChosen))
  }
  return {
    handleAddVideos(paths) {
      // An empty list returns early, as changeList would otherwise clear the summaries for
      // nothing.
      if (paths.length === 0) return
      changeList((present) => withNewVideos(present, paths))
      // The set measures a path that was given twice only once: a, a, b makes two calls. They run
      // in the background, after the videos are in the batch.
      for (const path of new Set(paths)) inBackground(store.measure(path))
    },
    handleRemoveVideo: (removedId) =>
      changeList((present) => {
        // Removing the last video takes the same way as clearing the list, so an empty list comes
        // from withoutVideos alone.
        const videos = present.videos.filter(({ id }) => id !== removedId)
        return videos.length > 0 ? { ...present, videos } : withoutVideos(present)
      }),
    handleClearVideos: () => changeList(withoutVideos),
    // The list is emptied first, so the step that edit records is taken after the videos are gone
    // and covers the reset of the designs.
    handleStartOver() {
      changeList(withoutVideos)
      edit((present) => ({ ...present, ...UNTOUCHED_DESIGNS }))
    },
    // Selecting a video, like changing the format below, is no edit: it records no step and leaves
    // the summaries alone.
    handleSelectVideo: (selectedId) => batch.set((present) => ({ ...present, selectedId })),

    handleTemplate: (templateId) => choose((present) => withTemplate(present, templateId)),
    handleTile: (tile, saved) => choose((present) => withTile(present, tile, saved)),
    handleOriginal: () => choose(withOriginal),
    handleSharedConfigChange: (config) => edit((present) => withSharedConfig(present, config)),
    handleContentChange(content) {
      // Without a selected video there is nobody to give the content to, and calling edit anyway
      // would record a step that changes nothing.
      if (selectedVideoOf(batch.get())) edit((present) => withContent(present, content))
    },
    handleApplyToAll() {
      if (selectedVideoOf(batch.get())) edit(withContentForAll)
    },
    handleClipsChange: (clips) => edit((present) => withClips(present, clips)),
    handleApplyLook: (clip, scope) => edit((present) => withLookOf(present, clip, scope)),
    handleClearCaptions(scope) {
      edit((present) => withoutCaptions(present, scope))
      captionSummary.set(null)
    },
    handleAutoCaption: () => caption(isCaptionEligible),
    handleRecaption: (recaptionedId) => caption(({ id }) => id === recaptionedId),
    handleFormatChange: (format) => batch.set((present) => ({ ...present, format })),

    handleRender: () => render(() => true),
    handleRenderOnly: (ids) => render((id) => ids.includes(id)),
    handleCancel: () => cancelRun(store.run),
    handleUndo: () => step(steps.undo),
    handleRedo: () => step(steps.redo),
  }
}

/** The videos of the open project that get titles, and what can be done with them. */
export function useTitleCardStore(): { state: TitleState; actions: TitleActions } {
  const { state, actions } = useWork(titleWork)
  return { state: useAtom(state), actions }
}

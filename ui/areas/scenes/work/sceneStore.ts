import { type Atom, createAtom } from '@xstate/store-react'
import { EDITED_VIDEOS_DIR } from '../../../../common/projects'
import type { SceneSettings } from '../../../../common/scenes/edits'
import { joinHostPath } from '../../../client/ipcClient'
import { changeEach, withChanges } from '../../../kit/changes'
import { makeUndoHistory, type UndoHistory } from '../../../kit/undoHistory'
import { gatherLooks } from '../../../media/videoFiles'
import {
  endSummary,
  makeVideoExport,
  type VideoExport,
} from '../../../project/exportWorkflow/videoExport'
import { loadOutputNames, type OutputNames } from '../../../project/outputNames'
import { loadProjectDraft, saveProjectDraft } from '../../../project/projectDraft'
import { EMPTY_DRAFT, sceneDraft } from './sceneDraft'
import { snapshotOf, withNames, withSnapshot } from './sceneList'
import type { Detections, SceneVideo } from './sceneVideo'

/** The videos of a project that are cut and edited, and what is done with them. */
export interface SceneStore extends VideoExport<SceneVideo> {
  projectDir: string
  videos: Atom<SceneVideo[]>
  threshold: Atom<number>
  softChanges: Atom<boolean>
  settings: Atom<SceneSettings>
  detections: Atom<Detections>
  /** Into how many parts videos were cut since their cuts began to be looked for. */
  newParts: Atom<number>
  steps: UndoHistory
  /** Of the folders with the clips. */
  names: OutputNames
  /** Does nothing for a video that was removed meanwhile. */
  change(path: string, change: (video: SceneVideo) => SceneVideo): void
  /** Learns anew how long a video is and how large, or why it can't be used. */
  measure(path: string): Promise<void>
}

export async function loadSceneStore(projectDir: string): Promise<SceneStore> {
  const legacyKey = `quorvane:scene-draft:${projectDir}`
  const stored = (await loadProjectDraft(projectDir, 'scene', sceneDraft, legacyKey)) ?? EMPTY_DRAFT
  const known = stored.videos.map(({ baseName, path }) => ({ name: baseName, source: path }))
  const names = await loadOutputNames(projectDir, EDITED_VIDEOS_DIR, known)
  const videos = createAtom(
    withNames(stored.videos, (path, taken) => names.nameFor(path, { taken })),
  )
  const videoExport = makeVideoExport<SceneVideo>(
    (change) => videos.set((all) => changeEach(all, change)),
    joinHostPath(projectDir, EDITED_VIDEOS_DIR),
  )
  videos.subscribe(() => endSummary(videoExport))
  return {
    projectDir,
    videos,
    threshold: createAtom(stored.threshold),
    softChanges: createAtom(stored.softChanges),
    settings: createAtom(stored.settings),
    ...videoExport,
    detections: createAtom<Detections>(new Map()),
    newParts: createAtom(0),
    steps: makeUndoHistory(
      () => snapshotOf(videos.get()),
      (snapshot) => videos.set((all) => withSnapshot(all, snapshot)),
    ),
    names,
    change: (path, change) =>
      videoExport.changeEach((video) => (video.path === path ? change(video) : video)),
    measure: gatherLooks((learned) =>
      videoExport.changeEach((video) => {
        const look = learned.get(video.path)
        return look ? withChanges(video, { fault: undefined, ...look }) : video
      }),
    ),
  }
}

/** Saves every change, until the returned function is called. */
export function keepSceneDraft(store: SceneStore) {
  const { projectDir, videos, threshold, softChanges, settings } = store
  const draft = createAtom(() => ({
    version: 2 as const,
    videos: videos.get(),
    settings: settings.get(),
    threshold: threshold.get(),
    softChanges: softChanges.get(),
  }))
  const saving = draft.subscribe((latest) => saveProjectDraft(projectDir, 'scene', latest))
  return () => saving.unsubscribe()
}

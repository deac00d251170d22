import { type Atom, createAtom } from '@xstate/store-react'
import { EDITED_VIDEOS_DIR } from '../../../../common/projects'
import type { SceneSettings } from '../../../../common/sceneEdits'
import { withChanges } from '../../../kit/changes'
import { makeUndoHistory, type UndoHistory } from '../../../kit/undoHistory'
import { lookAtVideo } from '../../../media/videoFiles'
import {
  endSummary,
  type HostTask,
  makeVideoExport,
  type VideoExport,
} from '../../../project/exportWorkflow/exportVideos'
import { loadOutputNames, type OutputNames } from '../../../project/outputNames'
import { loadProjectDraft, saveProjectDraft } from '../../../project/projectDraft'
import { EMPTY_DRAFT, sceneDraft } from './sceneDraft'
import { changeVideo, snapshotOf, withSnapshot } from './sceneList'
import type { SceneVideo } from './sceneVideo'

/** The videos of a project that are cut and edited, and what is done with them. */
export interface SceneStore extends VideoExport<SceneVideo> {
  projectDir: string
  videos: Atom<SceneVideo[]>
  threshold: Atom<number>
  settings: Atom<SceneSettings>
  /** The search for the cuts of a video. */
  detection: Atom<HostTask | null>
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
  const videos = createAtom(stored.videos)
  const videoExport = makeVideoExport<SceneVideo>()
  videos.subscribe(() => endSummary(videoExport))
  const change: SceneStore['change'] = (path, change) =>
    videos.set((all) => changeVideo(all, path, change))
  return {
    projectDir,
    videos,
    threshold: createAtom(stored.threshold),
    settings: createAtom(stored.settings),
    ...videoExport,
    detection: createAtom<HostTask | null>(null),
    steps: makeUndoHistory(
      () => snapshotOf(videos.get()),
      (snapshot) => videos.set((all) => withSnapshot(all, snapshot)),
    ),
    names,
    change,
    async measure(path) {
      const found = await lookAtVideo(path)
      change(path, (video) => withChanges(video, { fault: undefined, ...found }))
    },
  }
}

/** Saves every change, until the returned function is called. */
export function keepSceneDraft({ projectDir, videos, threshold, settings }: SceneStore) {
  const draft = createAtom(() => ({
    version: 1,
    videos: videos.get(),
    settings: settings.get(),
    threshold: threshold.get(),
  }))
  const saving = draft.subscribe((latest) => saveProjectDraft(projectDir, 'scene', latest))
  return () => saving.unsubscribe()
}

import type { CutVideo, SceneEdits, SceneSettings } from '../../../common/sceneEdits'
import type { SceneCut } from '../../../common/scenes'

/** A video whose scenes are cut out. */
export interface SceneVideo extends CutVideo {
  /** By this it is known. */
  path: string
  /** Its own name among all videos of the list. */
  baseName: string
  stage: 'idle' | 'detecting' | 'detected' | 'splitting' | 'split' | 'error'
  /** Null until they have been looked for, or set by hand. */
  cuts: SceneCut[] | null
  edits: SceneEdits
  /** In pixels, as the video is shown; absent until it is known. */
  width?: number
  height?: number
}

export interface SceneState {
  videos: SceneVideo[]
  /** The probability, 0 to 1, above which a frame counts as a cut. */
  threshold: number
  settings: SceneSettings
  detecting: boolean
  splitting: boolean
  /** Either of both. */
  busy: boolean
}

export interface SceneHistory {
  canUndo: boolean
  canRedo: boolean
  /** Takes the present state, so that the next change can be undone. */
  record(): void
  handleUndo(): void
  handleRedo(): void
}

export interface SceneActions {
  handleAddVideos(paths: string[]): void
  handleRemoveVideo(path: string): void
  handleClearVideos(): void
  handleReset(): void
  handleThresholdChange(threshold: number): void
  handleUpdateCuts(path: string, cuts: SceneCut[]): void
  handleUpdateEdits(path: string, patch: Partial<SceneEdits>): void
  handleResetVideo(path: string): void
  handleApplyEditsToAll(path: string): void
  handleSettingsChange(patch: Partial<SceneSettings>): void
  handleDetectOne(path: string): void
  handleExport(): void
  handleExportEdited(): void
}

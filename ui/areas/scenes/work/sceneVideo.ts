import type { FileProblem } from '../../../../common/media'
import type { CutVideo, SceneEdits, SceneSettings } from '../../../../common/sceneEdits'
import type { SceneCut } from '../../../../common/scenes'
import type { VideoFault } from '../../../media/videoFiles'

/** A video whose scenes are cut out. */
export interface SceneVideo extends CutVideo {
  /** By this it is known. */
  path: string
  /** Its own name among all videos of the list, and that of the folder with its clips. */
  baseName: string
  /** Null until they have been looked for, or set by hand. */
  cuts: SceneCut[] | null
  edits: SceneEdits
  /** In pixels, as the video is shown; absent until it is known. */
  width?: number
  height?: number
  fault?: VideoFault
}

/** Cuts are looked for, or clips are saved, of one video after the other. */
export interface SceneRun {
  kind: 'detecting' | 'splitting'
  /** As they were when it began. */
  videos: SceneVideo[]
  /** How many of them are finished. */
  done: number
  /** The host's name for the work on the next one. */
  taskId: string
  isCancelled: boolean
}

/** What came of an export. */
export interface ExportSummary {
  videos: number
  clips: number
  failures: ExportFailure[]
  /** Everything was saved that the user wanted. */
  isComplete: boolean
}

export interface ExportFailure {
  name: string
  /** How many of its clips could not be saved; null for the whole video. */
  clips: { failed: number; total: number } | null
  problem?: FileProblem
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
  run: SceneRun | null
  /** Of the last export, until the list changes, or a video after all went well. */
  summary: ExportSummary | null
}

export interface SceneHistory {
  canUndo: boolean
  canRedo: boolean
  /** Answers the paths of the videos that are others now, as does `handleRedo`. */
  handleUndo(): string[]
  handleRedo(): string[]
}

export interface SceneActions {
  handleAddVideos(paths: string[]): void
  handleRemoveVideo(path: string): void
  handleClearVideos(): void
  handleThresholdChange(threshold: number): void
  handleUpdateCuts(path: string, cuts: SceneCut[]): void
  handleUpdateEdits(path: string, patch: Partial<SceneEdits>): void
  handleResetVideo(path: string): void
  handleApplyEditsToAll(path: string): void
  handleSettingsChange(patch: Partial<SceneSettings>): void
  handleDetectOne(path: string): void
  handleExport(): void
  handleExportEdited(): void
  /** Ends what runs. What it has saved so far stays. */
  handleCancel(): void
}

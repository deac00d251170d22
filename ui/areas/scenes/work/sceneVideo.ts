import type { SceneCut } from '../../../../common/scenes'
import type { CutVideo, SceneEdits, SceneSettings } from '../../../../common/scenes/edits'
import type { VideoFault } from '../../../media/videoFiles'
import type { LatestExport } from '../../../project/exportWorkflow/latestExport'
import type {
  ExportRun,
  ExportSummary,
  HostTask,
} from '../../../project/exportWorkflow/videoExport'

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
  exported?: LatestExport
}

/** The search for cuts in a video. */
export interface Detection extends HostTask {
  /** `found`: the cuts wait for those of the videos that are searched together with it. */
  stage: 'waiting' | 'running' | 'found'
}

/** By the paths of the videos. */
export type Detections = ReadonlyMap<string, Detection>

export interface SceneState {
  videos: SceneVideo[]
  /** Those whose clips are there as the video is cut and edited now. */
  exported: SceneVideo[]
  /** The probability, 0 to 1, above which a frame counts as a cut. */
  threshold: number
  /** Cuts are looked for in soft changes too, such as fades. */
  softChanges: boolean
  settings: SceneSettings
  detections: Detections
  run: ExportRun<SceneVideo> | null
  /** Of the last export, until the list changes, or a video after all went well. */
  summary: ExportSummary | null
}

/** Whether a video can't be edited now. */
export const isLocked = ({ run, detections }: SceneState, path: string): boolean =>
  run !== null || detections.has(path)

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
  handleSoftChangesChange(isOn: boolean): void
  handleUpdateCuts(path: string, cuts: SceneCut[]): void
  handleUpdateEdits(path: string, patch: Partial<SceneEdits>): void
  handleResetVideo(path: string): void
  handleApplyEditsToAll(path: string): void
  handleSettingsChange(patch: Partial<SceneSettings>): void
  handleDetectOne(path: string): void
  /** Of all videos, as one step. */
  handleDetect(): void
  handleCancelDetection(path: string): void
  handleExport(): void
  handleExportOnly(paths: string[]): void
  /** Ends the export. What it has saved so far stays. */
  handleCancel(): void
}

import type { CropRect, FileProblem } from './media'

export interface SceneDetectInput {
  input_path: string
  /** The probability, 0 to 1, above which a frame counts as a cut. */
  threshold: number
  /** Soft changes count too, such as fades. That takes a model of its own, and longer. */
  soft_changes?: boolean
  /** Nothing before or after these seconds is looked at; absent for the ends of the video. */
  start_secs?: number
  end_secs?: number
}

export interface SceneCut {
  /** Counted from 0 in the order of decoding. */
  frame: number
  /** In seconds. */
  pts_time: number
  /** The probability, 0 to 1. */
  score: number
}

export interface SceneDetectResult {
  input_path: string
  cuts: SceneCut[]
  /** Soft changes were to count, but their model is missing or doesn't work: these are hard cuts alone. */
  lacks_soft_changes?: boolean
}

/** How a part of the video is to look and sound. */
export interface PartEdits {
  crop: CropRect | null
  rotate: 0 | 90 | 180 | 270
  flip_h: boolean
  flip_v: boolean
  /** In pixels; null keeps the source's height. */
  height: number | null
  /** A gain; 1 leaves the sound as it is. */
  volume: number
  speed: number
  /** How often the part plays. */
  loop: number
}

/** The edits of the one part that contains `mark`; absent fields keep the video's value. */
export interface SplitOverride extends Partial<PartEdits> {
  /** In seconds. */
  mark: number
}

export interface SplitEdits extends PartEdits {
  /** In seconds; null for the start of the video. */
  trim_start: number | null
  /** In seconds; null for the end of the video. */
  trim_end: number | null
  /** Seconds; the part around each mark is left out. */
  dropped: number[]
  overrides?: SplitOverride[]
}

export interface SceneSplitInput {
  input_path: string
  output_dir: string
  cuts: SceneCut[]
  mode: 'copy' | 'reencode'
  /** A file extension without its dot, or "auto". */
  format?: string
  edits?: SplitEdits
  /** Clips of an earlier split that stay where no new one takes their place. */
  keep?: string[]
}

export interface SceneClip {
  /** Empty when the clip failed. */
  path: string
  /** In seconds of the source, as is `end_secs`. */
  start_secs: number
  end_secs: number
  success: boolean
  error: string | null
  /** The same where it is a usual one, to be told in the user's words. */
  problem?: FileProblem
}

export interface SceneSplitResult {
  clips: SceneClip[]
}

import { z } from 'zod'
import { flag, numberWithin, settings } from './checks'
import type { TaskResult } from './media'

/** The pools of each section, in the order of every walk over them: `v…` video, `a…` voice-over. */
export const POOL_KEYS = ['vOpen', 'vBody', 'vEnd', 'aOpen', 'aBody', 'aEnd'] as const
export type PoolKey = (typeof POOL_KEYS)[number]

export const isVideoPoolKey = (key: PoolKey): boolean => key.startsWith('v')

/** One of the user's files in a pool. */
export interface PoolItem {
  /** Also names the normalised copy. */
  id: string
  originalPath: string
  /** Where the file was when it was added; absent while it is still there. */
  firstPath?: string
  fileName: string
  previewUrl: string
  isSelected: boolean
  normalizeStatus: 'pending' | 'normalizing' | 'done' | 'error'
  /** In seconds; absent until the file was probed. */
  duration?: number
  /** What the file was like when it was measured; absent while that is to be done. */
  fileState?: string
  normalizedPath?: string
  /** How much of the clip's beginning its copy has, in seconds; absent when that is all of it. */
  normalizedSecs?: number
  /** One of the codes that the page knows, or the host's own text. */
  normalizeError?: string
}

export type MediaPools = Record<PoolKey, PoolItem[]>

/** The record of a project's last batch run. */
export interface WorkflowState {
  id: string
  stage: 'idle' | 'processing' | 'complete' | 'error'
  timestamp: number
  /** In seconds. */
  tolerance: number
  totalRequestedCount: number
  completedCount: number
  lastError?: string
}

/** How many distinct videos the pools allow. */
export interface MaxVideosEstimate {
  /** The number of distinct voice-overs. */
  max_audio: number
  max_video: number
  /** How many of them the project has not made yet. */
  new_video: number
  /** Null when the planner found as many videos as it looks for. */
  stop_reason: StopReason | null
}

export interface NormalizeVideoInput {
  input_path: string
  output_path: string
  width?: number
  height?: number
  fps?: number
}

export interface NormalizeAudioInput {
  input_path: string
  output_path: string
  sample_rate?: number
  channels?: number
}

export interface NormalizeItem {
  id: string
  input_path: string
  output_path: string
  media_type: 'video' | 'audio'
  /** How much of its beginning is needed, in seconds; absent for all of it. */
  needed_secs?: number
}

export interface NormalizeResult extends TaskResult {
  /** Of the copy: less than was needed only where the file ends before. Null on failure. */
  duration_secs: number | null
}

/** Sent after each item. */
export interface NormalizeBatchProgress {
  /** Includes the failed items. */
  completed: number
  total: number
  /** Items so far that already had the wanted format and were only copied. */
  skipped: number
  result: NormalizeResult
}

export interface ConcatInput {
  segments: string[]
  output_path: string
}

export interface MuxInput {
  video_path: string
  audio_path: string
  output_path: string
  /** In FFmpeg's notation, such as "192k". */
  audio_bitrate?: string
}

export interface ClipItem {
  id: string
  /** The user's file, by which the same clip is known in other pools and batches. */
  originalPath: string
  /** By which it is known instead, once it has moved. */
  firstPath?: string
  fileName: string
  /** In seconds. */
  duration: number
  normalizedPath: string
}

/** The clips that the pools offer for new videos. */
export type ClipSet = Record<PoolKey, ClipItem[]>

export const SECTION_SECONDS = { min: 1, max: 300 }
export const TOLERANCE_SECONDS = { min: 0, max: 30 }
export const VOLUME = { min: 0, max: 2 }

/** The length of each section of a video without voice-over, in seconds. */
const sectionDurations = settings({
  open: numberWithin(SECTION_SECONDS, 3),
  body: numberWithin(SECTION_SECONDS, 15),
  end: numberWithin(SECTION_SECONDS, 3),
})
export type SectionDurations = z.infer<typeof sectionDurations>
export const DEFAULT_SECTION_DURATIONS = sectionDurations.parse(null)

/** How loud the clips' own sound and the voice-over are. */
const audioVolumes = settings({ source: numberWithin(VOLUME, 1), voice: numberWithin(VOLUME, 1) })
export type AudioVolumes = z.infer<typeof audioVolumes>

/** What the user chooses for a batch of videos. */
export const batchSettings = settings({
  /** How many videos there are to be. */
  count: z.int().positive().catch(10),
  /** Seconds by which a video may differ from its voice-over. */
  tolerance: numberWithin(TOLERANCE_SECONDS, 2),
  /** Of a video without voice-over. */
  sectionDurations,
  /** Whether the clips' own sound is heard. */
  keepAudio: flag.catch(false),
  audioVolumes,
})
export type BatchSettings = z.infer<typeof batchSettings>
export const DEFAULT_BATCH_SETTINGS = batchSettings.parse(null)

/** The clips of one video to be rendered. */
export interface ComboSpec {
  id: string
  /** The voice-overs in playing order; empty without voice-over. */
  audio_segments: string[]
  video_segments: string[]
  /** For each video segment the second at which to leave it; null plays it whole. */
  video_outpoints?: (number | null)[]
  output_name: string
  /** The same for videos that play the same clips in the same order. */
  signature: string
}

/** How many times a project has made each video, by its signature. */
export type MadeVideos = Record<string, number>

export interface ShortSection {
  section: keyof SectionDurations
  /** Seconds that the section's usable clips add up to. */
  have: number
  /** Seconds the section must last. */
  need: number
  clip_count: number
}

/** Why fewer videos were planned than asked for. */
export type StopReason =
  | { kind: 'usage_cap' }
  | { kind: 'short'; sections: ShortSection[] }
  | { kind: 'exhausted'; clip_counts: Record<keyof SectionDurations, number> }

export interface ComboResult {
  /** The number of specs. */
  pair_count: number
  /** 0 without voice-over. */
  voice_combo_count: number
  video_combo_count: number
  /** How many of the videos were made before, since no others are left. */
  repeated_count: number
  /** Null when all videos asked for were planned. */
  stop_reason: StopReason | null
  specs: ComboSpec[]
  /** By path: the most that any video plays of a clip, in seconds; null for all of it. */
  played_secs: Record<string, number | null>
}

/** Sent after each video. */
export interface BatchRenderProgress {
  batch_id: string
  /** Includes the failed videos. */
  completed: number
  total: number
  /** The video that has just ended. */
  current_task_id: string
}

import type { PoolKey } from './pools'

/** What every generated file is brought to, unless a request asks for something else. */
export const DEFAULT_WIDTH = 1080
export const DEFAULT_HEIGHT = 1920
export const DEFAULT_FPS = 30
export const DEFAULT_SAMPLE_RATE = 48_000
export const DEFAULT_CHANNELS = 2
/** In FFmpeg's notation. */
export const DEFAULT_AUDIO_BITRATE = '192k'

/** A part of the frame, in fractions of its width and height. */
export interface CropRect {
  x: number
  y: number
  width: number
  height: number
}

export interface FfmpegStatus {
  available: boolean
  /** Empty when the program was not found, as is `ffprobe_path`. */
  ffmpeg_path: string
  ffprobe_path: string
  ffmpeg_version: string | null
  ffprobe_version: string | null
  error: string | null
}

export interface HwInfo {
  hw_encoder: 'VideoToolbox' | 'Nvenc' | 'Qsv' | 'None'
  /** FFmpeg's name of the encoder. */
  encoder_name: string
  recommended_concurrency: number
}

export interface MediaInfo {
  path: string
  video_codec: string | null
  audio_codec: string | null
  width: number | null
  height: number | null
  fps: number | null
  sample_rate: number | null
  channels: number | null
  /** 0 when unknown. */
  duration_secs: number
  pixel_format: string | null
  /** 0, 90, 180 or 270 degrees; absent when the file could not be probed. */
  rotation?: number
}

export interface MediaDuration {
  path: string
  /** 0 when unknown. */
  duration_secs: number
}

/** What is wrong with a file of the user, or with the disk that it is on. */
export type FileProblem =
  | 'DISK_FULL'
  | 'FILE_GONE'
  | 'NOT_READABLE'
  | 'NOT_WRITABLE'
  | 'NO_ANSWER'
  | 'DAMAGED'
  | 'NO_PICTURE'
  | 'NO_SOUND'

/** The answer of a command that writes one file. */
export interface TaskResult {
  task_id: string
  output_path: string
  success: boolean
  error: string | null
  /** The same where it is a usual one, to be told in the user's words. */
  problem?: FileProblem
}

export interface FfmpegProgress {
  task_id: string
  /** 0 to 100; stays 0 when the length of the output is unknown. */
  percent: number
  fps: number
  /** FFmpeg's own text, such as "1.52x". */
  speed: string
  /** The position reached in the output, in FFmpeg's own notation. */
  time_elapsed: string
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
}

export interface NormalizeResult extends TaskResult {
  /** Null on failure. */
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

export interface TrimAudioInput {
  input_path: string
  output_path: string
  start_seconds?: number
  duration_seconds: number
  /** The length of the fade at either end. */
  fade_seconds?: number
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
  fileName: string
  /** In seconds. */
  duration: number
  normalizedPath: string
}

/** The clips that the pools offer for new videos. */
export type ClipSet = Record<PoolKey, ClipItem[]>

/** The length of each section of a video without voice-over, in seconds. */
export interface SectionDurations {
  open: number
  body: number
  end: number
}

export const DEFAULT_SECTION_DURATIONS: SectionDurations = { open: 3, body: 15, end: 3 }

/** How loud the clips' own sound and the voice-over are, from 0 to 2. */
export interface AudioVolumes {
  source: number
  voice: number
}

export const DEFAULT_AUDIO_VOLUMES: AudioVolumes = { source: 1, voice: 1 }

/** What the user chooses for a batch of videos. */
export interface BatchSettings {
  /** How many videos there are to be. */
  count: number
  /** Seconds by which a video may differ from its voice-over. */
  tolerance: number
  /** Of a video without voice-over. */
  sectionDurations: SectionDurations
  /** Whether the clips' own sound is heard. */
  keepAudio: boolean
  audioVolumes: AudioVolumes
}

export const DEFAULT_BATCH_SETTINGS: BatchSettings = {
  count: 10,
  tolerance: 2,
  sectionDurations: DEFAULT_SECTION_DURATIONS,
  keepAudio: false,
  audioVolumes: DEFAULT_AUDIO_VOLUMES,
}

/** The clips of one video to be rendered. */
export interface ComboSpec {
  id: string
  /** The voice-overs in playing order; empty without voice-over. */
  audio_segments: string[]
  video_segments: string[]
  /** For each video segment the second at which to leave it; null plays it whole. */
  video_outpoints?: (number | null)[]
  output_name: string
}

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
  /** Null when all videos asked for were planned. */
  stop_reason: StopReason | null
  specs: ComboSpec[]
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

/** What every generated file is brought to, unless a request asks for something else. */
export const DEFAULT_WIDTH = 1080
export const DEFAULT_HEIGHT = 1920
export const DEFAULT_FPS = 30
export const DEFAULT_SAMPLE_RATE = 48_000
export const DEFAULT_CHANNELS = 2
/** In FFmpeg's notation. */
export const DEFAULT_AUDIO_BITRATE = '192k'

/** The videos that all tools take and list, by their endings, with the names that servers have for them. */
export const VIDEO_TYPES = {
  '.mp4': 'video/mp4',
  '.mkv': 'video/x-matroska',
  '.avi': 'video/x-msvideo',
  '.mov': 'video/quicktime',
  '.webm': 'video/webm',
  '.m4v': 'video/x-m4v',
  '.3gp': 'video/3gpp',
  '.3g2': 'video/3gpp2',
  '.ts': 'video/mp2t',
  '.mts': 'video/mp2t',
  '.m2ts': 'video/mp2t',
  '.mpg': 'video/mpeg',
  '.mpeg': 'video/mpeg',
  '.wmv': 'video/x-ms-wmv',
  '.flv': 'video/x-flv',
  '.ogv': 'video/ogg',
}

/** The same for sounds. */
export const AUDIO_TYPES = {
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
  '.aac': 'audio/aac',
  '.m4a': 'audio/mp4',
  '.ogg': 'audio/ogg',
  '.flac': 'audio/flac',
  '.opus': 'audio/ogg',
  '.oga': 'audio/ogg',
  '.weba': 'audio/webm',
  '.wma': 'audio/x-ms-wma',
  '.aiff': 'audio/aiff',
  '.aif': 'audio/aiff',
  '.m4b': 'audio/mp4',
  '.amr': 'audio/amr',
  '.caf': 'audio/x-caf',
}

/** Of photos, in the video editor. */
export const PHOTO_EXTENSIONS = [
  ...['.png', '.apng', '.jpg', '.jpeg', '.jpe', '.jfif', '.webp', '.avif', '.gif', '.bmp', '.svg'],
  ...['.heic', '.heif', '.hif', '.tif', '.tiff'],
]

export const VIDEO_EXTENSIONS = Object.keys(VIDEO_TYPES)
export const AUDIO_EXTENSIONS = Object.keys(AUDIO_TYPES)

/** Players take the colours of smaller pictures without a mark for those of old television. */
export const SMALLEST_HD_HEIGHT = 720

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
  /** In square pixels, before the `rotation`, as is `height`. */
  width: number | null
  height: number | null
  fps: number | null
  sample_rate: number | null
  channels: number | null
  /** 0 when unknown. */
  duration_secs: number
  /** The length of the picture, where the file tells it: many sounds last longer. */
  picture_secs?: number
  pixel_format: string | null
  /** 0, 90, 180 or 270 degrees; absent when the file could not be probed. */
  rotation?: number
  /** See `AI_SPEECH`; absent when the file could not be probed. */
  has_ai_speech?: boolean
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
  | 'PROJECT_GONE'
  | 'FILE_IN_USE'
  | 'NOT_READABLE'
  | 'NOT_WRITABLE'
  | 'NO_ANSWER'
  | 'DAMAGED'
  | 'NO_PICTURE'
  | 'NO_SOUND'
  | 'REPLACES_SOURCE'
  | 'FFMPEG_ENDED'
  | 'NO_BROWSER'

/** The answer of a command that writes one file. */
export interface TaskResult {
  task_id: string
  output_path: string
  success: boolean
  error: string | null
  /** The same where it is a usual one, to be told in the user's words. */
  problem?: FileProblem
  /** The one of many sources that it is about. */
  file?: string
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
  /** How many files are finished, where a task makes several. */
  files_done?: number
  /** Where the one is that has just been finished. */
  file_path?: string
}

export interface TrimAudioInput {
  input_path: string
  output_path: string
  start_seconds?: number
  duration_seconds: number
  /** The length of the fade at either end. */
  fade_seconds?: number
}

/** A copy of a film, sound or photo that the page can't show, by the page's id for it. */
export interface ViewingCopy {
  id: string
  /** How much of it is made, from 0 to 100. */
  percent: number
  /** Where it is, once it is whole. */
  file?: string
}

import { tellsOfAiSpeech } from '../../../common/aiSpeech'
import type { MediaInfo } from '../../../common/media'
import type { Tracks } from './tracks'

export interface ProbedStream {
  index?: number
  codec_type?: string
  codec_name?: string
  width?: number
  height?: number
  r_frame_rate?: string
  avg_frame_rate?: string
  nb_frames?: string
  time_base?: string
  sample_aspect_ratio?: string
  start_time?: string
  duration?: string
  sample_rate?: string
  channels?: number
  pix_fmt?: string
  color_range?: string
  color_space?: string
  color_transfer?: string
  disposition?: { attached_pic?: number }
  side_data_list?: { rotation?: number }[]
  tags?: { rotate?: string; alpha_mode?: string }
}

/** What `ffprobe` prints as JSON, as far as it is used. */
export interface ProbeOutput {
  streams?: ProbedStream[]
  format?: {
    format_name?: string
    start_time?: string
    duration?: string
    tags?: { comment?: string; copyright?: string }
  }
  /** The file doesn't tell its length, and only FFmpeg can read it, which took it from the size. */
  lengthIsGuessed?: boolean
}

/** The picture and the sound that are used. */
export const mainTracks = ({ streams = [] }: ProbeOutput) => ({
  // Neither a cover nor a sound that FFmpeg can't read, such as the spatial one of newer iPhones.
  video: streams.find(
    ({ codec_type, disposition }) => codec_type === 'video' && !disposition?.attached_pic,
  ),
  audio: streams.find(({ codec_type, codec_name }) => codec_type === 'audio' && codec_name),
})

/**
 * Whether a film tells no rate, and so no length of any picture: each stays until the next, and the last one until
 * the file ends. Browsers record in that way.
 */
export const hasNoRate = ({ streams, format }: ProbeOutput) =>
  format?.format_name?.startsWith('matroska') === true &&
  mainTracks({ streams }).video?.avg_frame_rate === '0/0'

/** The same with the lengths that were found in a file, where it told none itself or FFmpeg guessed them. */
export function withLengths(probed: ProbeOutput, { pictureSecs, soundSecs }: Tracks): ProbeOutput {
  const { video } = mainTracks(probed)
  const end = Math.max(pictureSecs ?? 0, soundSecs ?? 0)
  const pictureEnd = hasNoRate(probed) ? end : pictureSecs
  const lengthOf = (track: ProbedStream) =>
    track === video && pictureEnd !== null
      ? String(pictureEnd - (Number(track.start_time) || 0))
      : undefined
  return {
    streams: probed.streams?.map((track) => ({ ...track, duration: lengthOf(track) })),
    format: { ...probed.format, duration: String(end) },
  }
}

/**
 * Whether a part of a film can't be read without its first picture. In H.264 with full colours, that
 * alone names the version of the encoder, and older ones stored such pictures in their own way.
 */
export const needsFirstPicture = ({ codec_name, pix_fmt = '' }: ProbedStream = {}) =>
  codec_name === 'h264' && /444|gbr/.test(pix_fmt)

/**
 * The last tick of a track's clock up to a second. After a jump FFmpeg counts in whole ticks, and some
 * clocks tick only once a picture.
 */
export function tickBefore(second: number, timeBase?: string) {
  const tick = parseFps(timeBase) || 1e-6
  return Math.max(0, Math.floor(second / tick + 1e-3) * tick)
}

/** When a track begins, in seconds of its file. */
export const startInFile = (track: ProbedStream | undefined, format: ProbeOutput['format']) =>
  (Number(track?.start_time) || 0) - (Number(format?.start_time) || 0)

/** How much earlier than its clock a file begins, as some sounds do; FFmpeg counts from there. */
export const secsBeforeClock = ({ start_time }: ProbeOutput['format'] = {}) =>
  Math.max(0, -(Number(start_time) || 0))

/**
 * When a file begins on its own clock, if it tells by that clock when it ends, and not how long it
 * lasts. Parts of recordings often begin late.
 */
export const clockStart = ({ format_name = '', start_time }: ProbeOutput['format'] = {}) =>
  /^(mov|matroska|asf)/.test(format_name) ? Math.max(0, Number(start_time) || 0) : 0

/** Reads FFmpeg's fractions, such as "30000/1001" and "64:45". */
export function parseFps(text = '') {
  const parts = text.split(/[/:]/)
  const [numerator = Number.NaN, denominator = Number.NaN] = parts.map(Number.parseFloat)
  const fps = numerator / denominator
  return parts.length === 2 && Number.isFinite(fps) ? fps : null
}

/** With square pixels, as players show it, but not turned. Like them, it enlarges one side. */
function squareSize({ width, height, sample_aspect_ratio = '' }: ProbedStream) {
  const ratio = parseFps(sample_aspect_ratio) || 1
  const enlarged = (side: number | undefined, factor: number) =>
    side === undefined ? null : Math.round(side * Math.max(1, factor))
  return { width: enlarged(width, ratio), height: enlarged(height, 1 / ratio) }
}

/** The size in which players show a video; 0 where that isn't known. */
export function shownSize(video: ProbedStream = {}) {
  const { width, height } = squareSize(video)
  const [across, down] = [width ?? 0, height ?? 0]
  return parseRotation(video) % 180 === 0
    ? { width: across, height: down }
    : { width: down, height: across }
}

export function parseRotation({ side_data_list = [], tags }: ProbedStream) {
  const sideData = side_data_list.find(({ rotation }) => rotation !== undefined)
  const degrees = Number(sideData?.rotation ?? tags?.rotate ?? 0)
  if (!Number.isFinite(degrees)) return 0
  return (((Math.round(degrees / 90) * 90) % 360) + 360) % 360
}

export function parseProbeResult(path: string, { streams = [], format }: ProbeOutput): MediaInfo {
  const video = streams.find(({ codec_type }) => codec_type === 'video')
  const audio = streams.find(({ codec_type }) => codec_type === 'audio')
  const end = Number.parseFloat(format?.duration ?? '') || 0
  const start = clockStart(format)
  const pictureSecs = Number(video?.duration) || 0
  return {
    path,
    video_codec: video?.codec_name ?? null,
    audio_codec: audio?.codec_name ?? null,
    ...squareSize(video ?? {}),
    fps: parseFps(video?.r_frame_rate),
    sample_rate: Number.parseInt(audio?.sample_rate ?? '', 10) || null,
    channels: audio?.channels ?? null,
    duration_secs: end > start ? end - start : end,
    picture_secs: pictureSecs ? startInFile(video, format) + pictureSecs : undefined,
    pixel_format: video?.pix_fmt ?? null,
    rotation: video ? parseRotation(video) : 0,
    has_ai_speech: tellsOfAiSpeech(format?.tags),
  }
}

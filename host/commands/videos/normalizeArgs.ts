import { resolve } from 'node:path'
import {
  DEFAULT_CHANNELS,
  DEFAULT_FPS,
  DEFAULT_HEIGHT,
  DEFAULT_SAMPLE_RATE,
  DEFAULT_WIDTH,
  type HwInfo,
  type MediaInfo,
} from '../../../common/media'
import { type Colours, coloursOf, hasUsualColours } from '../../lib/media/colours'
import { HOLD_LAST } from '../../lib/media/filters'
import {
  hasNoRate,
  mainTracks,
  parseFps,
  parseProbeResult,
  startInFile,
} from '../../lib/media/probeResult'
import type { UsualVideo } from '../../lib/media/quickLook'
import { type Inspection, WHOLE } from '../../lib/media/readThrough'
import { AAC, FROM_START, MONO_TO_STEREO } from '../../lib/media/sound'
import { hwaccelDecodeArgs } from '../../services/HardwareAccel'
import { pictureArgs, pictureFilter, type VideoFormat } from './pictureArgs'

/** A clip or voice-over as it was probed, with what only its normalisation needs to know. */
export interface Source extends MediaInfo {
  /** Which of all tracks the sound is, in FFmpeg's notation. */
  soundIndex: number | 'a:0' | null
  /** When the last picture that is wanted ends, in seconds; null when unknown. */
  pictureSecs: number | null
  hasNoRate: boolean
  colours: Colours
  /** The pictures begin with the file, all have the same length, square pixels and usual colours. */
  isRegular: boolean
  /** It comes from here, and no other program has trimmed it since. */
  isJoinable: boolean
}

export function describeSource(
  path: string,
  { streams, format, read }: Inspection,
  wantedSecs = WHOLE.end,
): Source {
  const { video, audio } = mainTracks({ streams })
  const tracks = [video, audio].filter((track) => track !== undefined)
  const info = parseProbeResult(resolve(path), { streams: tracks, format })

  const startSecs = startInFile(video, format)
  const averageFps = parseFps(video?.avg_frame_rate) ?? 0
  const colours = coloursOf(video)
  return {
    ...info,
    soundIndex: audio?.index ?? null,
    pictureSecs: read.pictureSecs ? Math.min(read.pictureSecs, wantedSecs) : null,
    hasNoRate: hasNoRate({ streams, format }),
    colours,
    isRegular:
      hasUsualColours(colours) &&
      startSecs < LATEST_START_SECS &&
      Math.abs(averageFps - (info.fps ?? 0)) < 0.5 &&
      [undefined, '1:1', '0:1'].includes(video?.sample_aspect_ratio),
    isJoinable: format?.tags?.comment === JOINABLE && !read.hidesPictures,
  }
}

/** The same for a video that needs no closer look, but null for one that may be joinable. */
export const describeUsual = (
  { info, pictureSecs, colours, comment }: UsualVideo,
  wantedSecs: number,
): Source | null =>
  comment === JOINABLE
    ? null
    : {
        ...info,
        path: resolve(info.path),
        soundIndex: info.audio_codec === null ? null : 'a:0',
        pictureSecs: Math.min(pictureSecs, wantedSecs),
        hasNoRate: false,
        colours,
        isRegular: false,
        isJoinable: false,
      }

/** The mark of clips that can be joined without encoding them again. */
const JOINABLE = 'joinable'

/** Many clips begin with some milliseconds of sound alone, which nobody notices. */
const LATEST_START_SECS = 0.05

export const COMMON_FORMAT: VideoFormat = {
  width: DEFAULT_WIDTH,
  height: DEFAULT_HEIGHT,
  fps: DEFAULT_FPS,
}

/** Whether a clip's picture has the format that it is to get. */
export const checkVideoMatchesTarget = (source: Source, { width, height, fps } = COMMON_FORMAT) =>
  source.video_codec === 'h264' &&
  source.width === width &&
  source.height === height &&
  source.pixel_format === 'yuv420p' &&
  source.fps !== null &&
  Math.abs(source.fps - fps) < 0.5 &&
  source.rotation === 0 &&
  source.isRegular

export interface SoundFormat {
  sample_rate: number
  channels: number
}

export const COMMON_SOUND: SoundFormat = {
  sample_rate: DEFAULT_SAMPLE_RATE,
  channels: DEFAULT_CHANNELS,
}

export const checkAudioMatchesTarget = (source: Source, format = COMMON_SOUND) =>
  source.audio_codec === 'pcm_s16le' &&
  source.sample_rate === format.sample_rate &&
  source.channels === format.channels

const CLIP_SOUND = [...AAC, '-ar', String(DEFAULT_SAMPLE_RATE), '-ac', String(DEFAULT_CHANNELS)]
const SILENCE = `anullsrc=r=${DEFAULT_SAMPLE_RATE}:cl=stereo`

/**
 * Clips are joined packet by packet, which needs one unit of time in all of them, and one that tells
 * their length exactly: in milliseconds, long videos would end some pictures late.
 */
const CLIP_FILE = [
  ...['-video_track_timescale', '15360', '-movie_timescale', String(DEFAULT_SAMPLE_RATE)],
  ...['-movflags', '+faststart'],
]

interface ClipOptions {
  /** The filter that brings the sound to the common loudness. */
  levelling: string | null
  /** When the output ends, in seconds; null to end with the picture. */
  endSecs: number | null
}

/** The sound lasts exactly as long as the picture; else the sections of a joined video drift apart. */
const soundArgs = ({ soundIndex }: Source, { levelling, endSecs }: ClipOptions) => [
  ...['-map', '0:V:0', '-map', soundIndex === null ? '1:a' : `0:${soundIndex}`],
  ...['-af', [FROM_START, ...(levelling ? [levelling] : []), 'apad'].join()],
  ...CLIP_SOUND,
  ...(endSecs === null ? ['-shortest'] : ['-t', endArg(endSecs)]),
]

const inputArgs = ({ path, soundIndex }: Source) => [
  ...['-i', path],
  ...(soundIndex === null ? ['-f', 'lavfi', '-i', SILENCE] : []),
]

/** Rounded down: the picture that starts at the end must stay out. */
const endArg = (seconds: number) => String(Math.floor(seconds * 1e6) / 1e6)

/**
 * Keeps the picture of a joinable clip as it is, with its marks, and brings the sound to the common format.
 * That was levelled when the clip was made.
 */
export const buildVideoCopyArgs = (source: Source) => [
  ...inputArgs(source),
  ...['-c:v', 'copy'],
  ...soundArgs(source, { levelling: null, endSecs: source.pictureSecs }),
  ...CLIP_FILE,
]

export interface Encoding {
  encoder: HwInfo
  hwDecode: boolean
  toneMap: boolean
  levelling: ClipOptions['levelling']
  format: VideoFormat
}

/** Fits a clip into the frame, on black bars, and gives every picture the same length. */
export function buildVideoNormalizeArgs(
  source: Source,
  { encoder, hwDecode, toneMap, levelling, format }: Encoding,
) {
  const { fps } = format
  const picture = pictureFilter(source.colours, format, toneMap)
  const isHeld = source.hasNoRate && source.pictureSecs !== null
  return [
    ...(hwDecode ? hwaccelDecodeArgs(encoder) : []),
    ...inputArgs(source),
    ...['-vf', isHeld ? `${picture},${HOLD_LAST}` : picture],
    ...pictureArgs(encoder, fps),
    ...soundArgs(source, { levelling, endSecs: wholeFrames(source.pictureSecs, fps) }),
    ...[...CLIP_FILE, '-metadata', `comment=${JOINABLE}`],
  ]
}

const wholeFrames = (seconds: number | null, fps: number) =>
  seconds === null ? null : Math.max(1, Math.round(seconds * fps)) / fps

const soundOnly = ({ path, soundIndex }: Source) => ['-i', path, '-map', `0:${soundIndex ?? 'a'}`]

export const buildAudioNormalizeArgs = (source: Source, { sample_rate, channels }: SoundFormat) => [
  ...soundOnly(source),
  ...(source.channels === 1 && channels === 2 ? ['-af', MONO_TO_STEREO] : []),
  ...['-ac', String(channels), '-ar', String(sample_rate)],
  ...['-c:a', 'pcm_s16le'],
]

export const buildAudioCopyArgs = (source: Source) => [...soundOnly(source), '-c:a', 'copy']

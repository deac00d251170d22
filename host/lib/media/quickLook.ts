import { stat } from 'node:fs/promises'
import { tellsOfAiSpeech } from '../../../common/aiSpeech'
import type { MediaInfo } from '../../../common/media'
import { type Colours, coloursOf } from './colours'
import { readMovieSecs } from './movieSecs'
import { withFile } from './tracks'

/** FFmpeg's names for what phones, cameras and editing programs write, by codec and profile. */
const USUAL_PICTURES: Record<string, { codec: string; pixels: string }> = {
  'avc1.42': { codec: 'h264', pixels: 'yuv420p' },
  'avc1.4d': { codec: 'h264', pixels: 'yuv420p' },
  'avc1.64': { codec: 'h264', pixels: 'yuv420p' },
  'hvc1.1.': { codec: 'hevc', pixels: 'yuv420p' },
  'hvc1.2.': { codec: 'hevc', pixels: 'yuv420p10le' },
}

const PACKETS_FOR_RATE = 50

/** How colours are stored where nothing special has to be done for them. */
const USUAL_MATRICES: unknown[] = [undefined, 'bt709', 'bt470bg', 'smpte170m']

/** What else must be known of a video before it is encoded. */
export interface UsualVideo {
  info: MediaInfo
  /** When the last picture ends. */
  pictureSecs: number
  colours: Colours
  comment: string | undefined
}

/**
 * Reads a usual video by its own index, in a few milliseconds. A start of `ffprobe` takes up to a
 * sixth of a second, which adds up where the user brings hundreds of clips. Null for anything else.
 */
export const quickLook = (path: string): Promise<MediaInfo | null> =>
  look(path).then(
    (video) => video?.info ?? null,
    () => null,
  )

/** Seconds by which the header of a whole file may differ from its index. */
const TOLERANCE_SECS = 0.1

/**
 * Tells also what otherwise only reading the file to its end does. Null for a video that is not all
 * there, was trimmed without encoding it again, or needs a closer look for another reason.
 */
export async function fullLook(path: string): Promise<UsualVideo | null> {
  try {
    const video = await look(path)
    if (!video?.isPlain) return null
    const playedSecs = (await readMovieSecs(path)) ?? Number.NaN
    return Math.abs(video.endSecs - playedSecs) < TOLERANCE_SECS ? video : null
  } catch {
    return null
  }
}

async function look(path: string) {
  if (!(await stat(path)).isFile()) return null // a pipe may never end
  return withFile(path, async (file) => {
    const [picture] = await file.getVideoTracks() // the one that players show
    const sound = await file.getPrimaryAudioTrack()
    const usual = USUAL_PICTURES[(await picture?.getCodecParameterString())?.slice(0, 7) ?? '']
    if (!picture || !usual || (sound && sound.codec !== 'aac')) return null
    const [{ averagePacketRate }, { fullRange, matrix }, start, endSecs] = await Promise.all([
      picture.computePacketStats(PACKETS_FOR_RATE),
      picture.getColorSpace(),
      file.getFirstTimestamp(),
      file.computeDuration(),
    ])
    const startSecs = Math.max(0, start)
    const pictureSecs = (await picture.computeDuration()) - startSecs
    const { comment, raw } = await file.getMetadataTags()
    const info = {
      path,
      video_codec: usual.codec,
      audio_codec: sound && 'aac',
      width: picture.squarePixelWidth,
      height: picture.squarePixelHeight,
      fps: averagePacketRate,
      sample_rate: sound?.sampleRate ?? null,
      channels: sound?.numberOfChannels ?? null,
      duration_secs: endSecs - startSecs,
      picture_secs: pictureSecs,
      pixel_format: fullRange ? usual.pixels.replace('yuv', 'yuvj') : usual.pixels,
      rotation: (360 - picture.rotation) % 360,
      has_ai_speech: tellsOfAiSpeech(raw),
    }
    const tracks = await file.getTracks()
    return {
      info,
      endSecs,
      pictureSecs,
      colours: coloursOf({
        color_space: matrix ?? undefined,
        pix_fmt: info.pixel_format,
        height: picture.codedHeight,
      }),
      comment,
      /** Two tracks at most, in usual colours, and no pictures that are hidden. */
      isPlain:
        tracks.length === (sound ? 2 : 1) &&
        USUAL_MATRICES.includes(matrix) &&
        !(await picture.hasHighDynamicRange()) &&
        (await picture.getFirstTimestamp()) >= 0,
    }
  })
}

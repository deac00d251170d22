import { stat } from 'node:fs/promises'
import type { MediaInfo } from '../../../common/media'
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

/**
 * Reads a usual video by its own index, in a few milliseconds. A start of `ffprobe` takes up to a
 * sixth of a second, which adds up where the user brings hundreds of clips. Null for anything else.
 */
export const quickLook = (path: string) => look(path).catch(() => null)

async function look(path: string): Promise<MediaInfo | null> {
  if (!(await stat(path)).isFile()) return null // a pipe may never end
  return withFile(path, async (file) => {
    const picture = await file.getPrimaryVideoTrack()
    const sound = await file.getPrimaryAudioTrack()
    const usual = USUAL_PICTURES[(await picture?.getCodecParameterString())?.slice(0, 7) ?? '']
    if (!picture || !usual || (sound && sound.codec !== 'aac')) return null
    const [{ averagePacketRate }, { fullRange }, start, end] = await Promise.all([
      picture.computePacketStats(PACKETS_FOR_RATE),
      picture.getColorSpace(),
      file.getFirstTimestamp(),
      file.computeDuration(),
    ])
    return {
      path,
      video_codec: usual.codec,
      audio_codec: sound && 'aac',
      width: picture.codedWidth,
      height: picture.codedHeight,
      fps: averagePacketRate,
      sample_rate: sound?.sampleRate ?? null,
      channels: sound?.numberOfChannels ?? null,
      duration_secs: end - Math.max(0, start),
      pixel_format: fullRange ? usual.pixels.replace('yuv', 'yuvj') : usual.pixels,
      rotation: (360 - picture.rotation) % 360,
    }
  })
}

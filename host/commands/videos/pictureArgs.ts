import type { HwInfo } from '../../../common/media'
import { COMMON_MARKS, type Colours, TONE_MAP } from '../../lib/media/colours'
import { videoEncoderArgs } from '../../services/HardwareAccel'

export interface VideoFormat {
  width: number
  height: number
  fps: number
}

/** Fits a picture into the frame, on black bars, in the colours of usual screens. */
export function pictureFilter(
  { matrix }: Colours,
  { width, height, fps }: VideoFormat,
  toneMap: boolean,
) {
  const fit = `scale=${width}:${height}:force_original_aspect_ratio=decrease`
  return [
    `fps=${fps}:start_time=0`,
    'scale=iw*sar:ih', // makes the pixels square
    toneMap
      ? `${fit},${TONE_MAP}`
      : `${fit}:in_color_matrix=${matrix}:out_color_matrix=bt709:out_range=tv`,
    `pad=${width}:${height}:(ow-iw)/2:(oh-ih)/2`,
    COMMON_MARKS,
  ].join()
}

/**
 * Clips are joined without encoding them again. So they have no B-frames, which lets a clip be left
 * at any picture, and one header: some players read only that of the first clip.
 */
export const pictureArgs = (encoder: HwInfo, fps: number) => [
  ...videoEncoderArgs(encoder, fps),
  ...['-bf', '0', '-pix_fmt', 'yuv420p'],
  ...(encoder.hw_encoder === 'None' ? ['-x264-params', 'stitchable=1'] : []),
]

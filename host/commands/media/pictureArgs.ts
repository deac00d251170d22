import type { HwInfo } from '../../../common/media'
import type { ProbedStream } from '../../lib/media/probeResult'
import { videoEncoderArgs } from '../../services/HardwareAccel'

export interface Colours {
  /** FFmpeg's name for how they are stored. */
  matrix: string
  isFullRange: boolean
  /** Brighter and richer than usual screens show, as newer phones record them. */
  isHdr: boolean
}

/** Players take the colours of small pictures without a mark for those of old television. */
const SMALLEST_HD_HEIGHT = 720

export function coloursOf(video: ProbedStream = {}): Colours {
  const { color_space, color_transfer, color_range, pix_fmt, height = 0 } = video
  return {
    matrix: MATRICES[color_space ?? ''] ?? (height < SMALLEST_HD_HEIGHT ? 'bt601' : 'bt709'),
    isFullRange: color_range === 'pc' || pix_fmt?.startsWith('yuvj') === true,
    isHdr: color_transfer === 'arib-std-b67' || color_transfer === 'smpte2084',
  }
}

const MATRICES: Record<string, string | undefined> = {
  bt709: 'bt709',
  bt470bg: 'bt601',
  smpte170m: 'bt601',
  bt2020nc: 'bt2020',
}

export const hasUsualColours = ({ matrix, isFullRange, isHdr }: Colours) =>
  matrix === 'bt709' && !isFullRange && !isHdr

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

const TONE_MAP = [
  'zscale=t=linear:npl=203',
  'format=gbrpf32le',
  'zscale=p=bt709',
  'tonemap=mobius:desat=0',
  'zscale=t=bt709:m=bt709:r=tv',
  'format=yuv420p',
].join()

/** What the encoder writes into the header of every clip. */
export const COMMON_MARKS =
  'setsar=1,setparams=range=tv:colorspace=bt709:color_primaries=bt709:color_trc=bt709'

/**
 * Clips are joined without encoding them again. So they have no B-frames, which lets a clip be left
 * at any picture, and one header: some players read only that of the first clip.
 */
export const pictureArgs = (encoder: HwInfo, fps: number) => [
  ...videoEncoderArgs(encoder, fps),
  ...['-bf', '0', '-pix_fmt', 'yuv420p'],
  ...(encoder.hw_encoder === 'None' ? ['-x264-params', 'stitchable=1'] : []),
]

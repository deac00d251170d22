import { SMALLEST_HD_HEIGHT } from '../../../common/media'
import type { ProbedStream } from './probeResult'

export interface Colours {
  /** FFmpeg's name for how they are stored. */
  matrix: string
  isFullRange: boolean
  /** Brighter and richer than usual screens show, as newer phones record them. */
  isHdr: boolean
}

export function coloursOf(video: ProbedStream = {}): Colours {
  const { color_space, color_transfer, color_range, pix_fmt, height = 0 } = video
  return {
    matrix: MATRICES[color_space ?? ''] ?? (height < SMALLEST_HD_HEIGHT ? 'bt601' : 'bt709'),
    isFullRange: color_range === 'pc' || /^yuvj|rgb|bgr|gbr|pal8/.test(pix_fmt ?? ''),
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

/** What the encoder writes into the header of every clip. */
export const COMMON_MARKS =
  'setsar=1,setparams=range=tv:colorspace=bt709:color_primaries=bt709:color_trc=bt709'

/** Brings HDR to what usual screens show. Not every FFmpeg can do it. */
export const TONE_MAP = [
  'zscale=t=linear:npl=203',
  'format=gbrpf32le',
  'zscale=p=bt709',
  'tonemap=mobius:desat=0',
  'zscale=t=bt709:m=bt709:r=tv',
  'format=yuv420p',
].join()

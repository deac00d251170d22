import { DEFAULT_AUDIO_BITRATE } from '../../../common/media'

/** Fills the time before a sound that begins late, and gaps in it, with silence. */
export const FROM_START = 'aresample=async=1:first_pts=0'

/** One channel becomes two by itself too, but 3 dB quieter. */
export const MONO_TO_STEREO = 'pan=stereo|c0=c0|c1=c0'

export const AAC = ['-c:a', 'aac', '-b:a', DEFAULT_AUDIO_BITRATE]

import { Layer } from 'effect'
import { FfmpegSidecar } from '../../host/services/FfmpegSidecar'

/** The FFmpeg of the search path. */
export const installedFfmpeg = Layer.succeed(FfmpegSidecar, {
  ffmpegPath: 'ffmpeg',
  ffprobePath: 'ffprobe',
})

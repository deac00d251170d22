import { availableParallelism } from 'node:os'
import { Context, Effect, Fiber, Layer } from 'effect'
import { DEFAULT_FPS, type HwInfo } from '../../common/media'
import { runProgram } from '../lib/programs/runProgram'
import { FfmpegSidecar } from './FfmpegSidecar'

/** How many encodes run at once: half the processors at most, so that the machine stays usable. */
export const recommendedConcurrency = () =>
  Math.max(1, Math.min(4, Math.floor(availableParallelism() / 2)))

const recommended_concurrency = recommendedConcurrency()

const hwInfo = (hw_encoder: HwInfo['hw_encoder'], encoder_name: string): HwInfo => ({
  hw_encoder,
  encoder_name,
  recommended_concurrency,
})

export const SOFTWARE = hwInfo('None', 'libx264')

const candidates = () =>
  process.platform === 'darwin'
    ? [hwInfo('VideoToolbox', 'h264_videotoolbox')]
    : [hwInfo('Nvenc', 'h264_nvenc'), hwInfo('Qsv', 'h264_qsv')]

const DECODER = { VideoToolbox: 'videotoolbox', Nvenc: 'cuda', Qsv: 'qsv', None: null }

/** Input options. */
export function hwaccelDecodeArgs({ hw_encoder }: HwInfo) {
  const decoder = DECODER[hw_encoder]
  return decoder === null ? [] : ['-hwaccel', decoder]
}

const QUALITY = {
  VideoToolbox: ['-q:v', '65'],
  Nvenc: ['-cq', '22', '-preset', 'fast'],
  Qsv: ['-global_quality', '22', '-preset', 'fast'],
  None: ['-crf', '22', '-preset', 'fast'],
}

/** Output options, with a key frame every second. */
export const videoEncoderArgs = ({ hw_encoder, encoder_name }: HwInfo, fps = DEFAULT_FPS) => [
  ...['-c:v', encoder_name],
  ...QUALITY[hw_encoder],
  ...['-profile:v', 'high', hw_encoder === 'None' ? '-level' : '-level:v', '4.1'],
  ...['-g', String(fps), '-keyint_min', String(fps)],
]

/** The encoder if it works here, found out by a short encode that is thrown away; else null. */
const testEncoder = (ffmpeg: string, encoder: HwInfo) =>
  runProgram(ffmpeg, [
    ...['-hide_banner', '-loglevel', 'error'],
    ...['-f', 'lavfi', '-i', 'nullsrc=s=256x256:d=0.1'], // NVENC refuses much smaller pictures
    // With its options, since some encoders work but refuse them, such as those of older Macs.
    ...videoEncoderArgs(encoder),
    ...['-f', 'null', '-'],
  ]).pipe(
    Effect.map(({ code }) => (code === 0 ? encoder : null)),
    Effect.timeout('10 seconds'),
    Effect.catch(() => Effect.succeed(null)),
  )

const makeHardwareAccel = Effect.gen(function* () {
  const programs = yield* FfmpegSidecar

  const detect = Effect.gen(function* () {
    const ffmpeg = programs.ffmpegPath
    if (ffmpeg === null) return SOFTWARE
    // Side by side, since a batch of clips waits for the answer.
    const tests = yield* Effect.forEach(candidates(), (encoder) =>
      Effect.forkChild(testEncoder(ffmpeg, encoder)),
    )
    for (const test of tests) {
      const encoder = yield* Fiber.join(test)
      if (encoder) return encoder
    }
    return SOFTWARE
  })

  return {
    /**
     * The encoder to use. Callers at the same time share an answer, later ones don't: a driver may
     * fail or recover at any time.
     */
    detectHwEncoder: yield* Effect.cachedWithTTL(detect, 0),
  }
})

/** Finds the H.264 encoder to use on this machine. */
export class HardwareAccel extends Context.Service<
  HardwareAccel,
  Effect.Success<typeof makeHardwareAccel>
>()('desktop/HardwareAccel') {
  static layer = Layer.effect(HardwareAccel, makeHardwareAccel)
}

import { resolve } from 'node:path'
import { Effect } from 'effect'
import { coverConformVf } from '../../lib/media/filters'
import { orFallback } from '../../lib/tryIo'
import { FfmpegRunner } from '../../services/FfmpegRunner'

const SOURCE_FRAME_WIDTH = 540
const SOURCE_FRAME_HEIGHT = 960

/** The first picture of a video as an address that the page can show; empty when there is none. */
export const extractSourceFrame = Effect.fnUntraced(
  function* (path: string) {
    const parts: Buffer[] = []
    const args = [
      ...['-v', 'error', '-i', resolve(path)],
      ...['-vf', coverConformVf(SOURCE_FRAME_WIDTH, SOURCE_FRAME_HEIGHT)],
      ...['-frames:v', '1', '-q:v', '4', '-f', 'mjpeg', '-'],
    ]
    const runner = yield* FfmpegRunner
    yield* runner.readOutput(args, { onOutput: (bytes) => parts.push(bytes) })
    return parts.length === 0
      ? ''
      : `data:image/jpeg;base64,${Buffer.concat(parts).toString('base64')}`
  },
  orFallback('extract_source_frame', ''),
)

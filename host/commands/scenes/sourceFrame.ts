import { resolve } from 'node:path'
import { Effect } from 'effect'
import { orFallback } from '../../lib/tryIo'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { fillFrame } from '../../services/fillFrame'

const SOURCE_FRAME_WIDTH = 540
const SOURCE_FRAME_HEIGHT = 960

/** Without a mark, all colours of a JPEG are taken for these. */
const JPEG_COLOURS = 'scale=out_color_matrix=bt601:out_range=pc'

/** The first picture of a video as an address that the page can show; empty when there is none. */
export const extractSourceFrame = Effect.fnUntraced(
  function* (path: string) {
    const runner = yield* FfmpegRunner
    const source = yield* runner.inspect(path, { start: 0, end: 0.1 })
    const fill = yield* fillFrame(path, source, SOURCE_FRAME_WIDTH, SOURCE_FRAME_HEIGHT)
    const parts: Buffer[] = []
    const args = [
      ...['-v', 'error', '-i', resolve(path)],
      ...['-vf', `${fill},${JPEG_COLOURS}`],
      ...['-frames:v', '1', '-q:v', '4', '-f', 'mjpeg', '-'],
    ]
    yield* runner.readOutput(args, { onOutput: (bytes) => parts.push(bytes) })
    return parts.length === 0
      ? ''
      : `data:image/jpeg;base64,${Buffer.concat(parts).toString('base64')}`
  },
  orFallback('extract_source_frame', ''),
)

import { resolve } from 'node:path'
import { Effect } from 'effect'
import type { PixelSize } from '../../common/scenes/crop'
import { mainTracks, type ProbeOutput } from '../lib/media/probeResult'
import { FfmpegRunner } from './FfmpegRunner'
import { fillFrame } from './fillFrame'
import { hasClearFormat } from './transparency'

/** Without a mark, all colours of a JPEG are taken for these. */
const JPEG_COLOURS = 'scale=out_color_matrix=bt601:out_range=pc'

/** The picture that a video shows at a second, as a JPEG of this size; empty when there is none. */
export const drawPicture = Effect.fnUntraced(function* (
  path: string,
  source: ProbeOutput,
  { width, height }: PixelSize,
  sec = 0,
) {
  const runner = yield* FfmpegRunner
  const fill = yield* fillFrame(path, source, width, height)
  const onBlack = hasClearFormat(mainTracks(source).video) ? 'premultiply=inplace=1,' : ''
  const parts: Buffer[] = []
  const args = [
    ...['-v', 'error', ...(sec > 0 ? ['-ss', String(sec)] : []), '-i', resolve(path)],
    ...['-vf', `${onBlack}${fill},${JPEG_COLOURS}`],
    ...['-frames:v', '1', '-q:v', '4', '-f', 'mjpeg', '-'],
  ]
  yield* runner.readOutput(args, { onOutput: (bytes) => parts.push(bytes) })
  return Buffer.concat(parts)
})

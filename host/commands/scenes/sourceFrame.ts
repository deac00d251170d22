import { Effect } from 'effect'
import { orFallback } from '../../lib/tryIo'
import { drawPicture } from '../../services/drawPicture'
import { FfmpegRunner } from '../../services/FfmpegRunner'

const SOURCE_FRAME = { width: 540, height: 960 }

/** The first picture of a video as an address that the page can show; empty when there is none. */
export const extractSourceFrame = Effect.fnUntraced(
  function* (path: string) {
    const runner = yield* FfmpegRunner
    const source = yield* runner.inspect(path, { start: 0, end: 0.1 })
    const picture = yield* drawPicture(path, source, SOURCE_FRAME)
    return picture.length === 0 ? '' : `data:image/jpeg;base64,${picture.toString('base64')}`
  },
  orFallback('extract_source_frame', ''),
)

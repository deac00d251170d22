import { Effect } from 'effect'
import { FfmpegError } from '../../lib/errors'
import { mainTracks, shownSize } from '../../lib/media/probeResult'
import { having } from '../../lib/media/readThrough'
import { drawPicture } from '../../services/drawPicture'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { sizeWithin } from './sizeWithin'

const EDGE = 256

/** Before its end, a video still has a picture. */
const END_MARGIN_SECS = 0.05

/** A small picture of a film that the page can't decode, as a JPEG. */
export const drawThumbnail = Effect.fnUntraced(function* (path: string, moment: number) {
  const runner = yield* FfmpegRunner
  const source = yield* runner.look(path).pipe(having('video'))
  const size = sizeWithin(EDGE, shownSize(mainTracks(source).video))
  const last = (Number(source.format?.duration) || 0) - END_MARGIN_SECS
  const picture = yield* drawPicture(path, source, size, Math.min(moment, Math.max(0, last)))
  if (picture.length > 0) return new Uint8Array(picture)
  return yield* new FfmpegError({ message: `${path} has no picture there`, problem: 'NO_PICTURE' })
})

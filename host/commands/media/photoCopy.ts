import { readFile, stat, writeFile } from 'node:fs/promises'
import { resolve } from 'node:path'
import { Effect } from 'effect'
import { FfmpegError, IoError } from '../../lib/errors'
import { removeQuietly } from '../../lib/files'
import { isHeic } from '../../lib/media/photoHead'
import { readTiff, type TiffFacts } from '../../lib/media/readTiff'
import { tryIo } from '../../lib/tryIo'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { WorkerThread } from '../../services/WorkerThread'

/** In pixels. A quarter of such a photo still fills the width of a video. */
const LONGEST_EDGE = 4096

/** What the pixels of the largest photos take until the copy is made. */
const MOST_BYTES = 2 ** 28

/** Newer versions of FFmpeg would pass on how a photo was held, but the copy is upright. */
const SIZE = `sidedata=delete,scale='min(iw,iw*${LONGEST_EDGE}/max(iw,ih))':-1:flags=bicubic+accurate_rnd`
const JPEG = {
  filters: `${SIZE}:out_color_matrix=bt601:out_range=pc`,
  codec: ['-c:v', 'mjpeg', '-q:v', '2'],
}
const PNG = { filters: SIZE, codec: ['-c:v', 'png'] }

/** Says how a copy is made of a photo that browsers don't show. `head` is how its file begins. */
export const planPhotoCopy = (path: string, head: string) => ({
  name: 'photo',
  recipe: [JPEG, PNG],
  bytes: MOST_BYTES,
  isLight: true,
  make: Effect.fnUntraced(function* (file: string) {
    const pixels = `${file}.pixels`
    const copy = isHeic(head) ? copyHeic(path, pixels, file) : copyTiff(path, file)
    yield* Effect.ensuring(copy, removeQuietly(pixels))
  }),
  check: (file: string) => tryIo(() => stat(file)),
})

const copyHeic = Effect.fnUntraced(function* (path: string, output: string, file: string) {
  const thread = yield* WorkerThread
  const photo = yield* thread
    .run('decodeHeic', { path, output })
    .pipe(Effect.catchDefect((cause) => Effect.fail(new IoError({ cause }))))
  if (!photo) {
    return yield* new FfmpegError({ message: `${path} could not be read`, problem: 'DAMAGED' })
  }
  const form = [
    '-pix_fmt',
    photo.isClear ? 'rgba' : 'rgb24',
    '-s',
    `${photo.width}x${photo.height}`,
  ]
  yield* encode(['-f', 'rawvideo', ...form, '-i', output], photo, file)
})

/** By the number of how a photo was held. */
const TURNS = [
  ...['null', 'null', 'hflip', 'hflip,vflip', 'vflip'],
  ...['transpose=0', 'transpose=1', 'transpose=3', 'transpose=2'],
]

const copyTiff = Effect.fnUntraced(function* (path: string, file: string) {
  const photo = yield* tryIo(() => readTiff(path))
  // By its name, FFmpeg would take "50%d.tif" for those of many photos.
  const input = ['-noautorotate', '-f', 'tiff_pipe', '-i', resolve(path)]
  yield* encode(input, photo, file, TURNS[photo.orientation])
})

const encode = Effect.fnUntraced(function* (
  input: string[],
  { isClear, profile }: Pick<TiffFacts, 'isClear' | 'profile'>,
  file: string,
  turn = 'null',
) {
  const runner = yield* FfmpegRunner
  const { filters, codec } = isClear ? PNG : JPEG
  const output = ['-frames:v', '1', ...codec, '-f', 'image2pipe', file]
  yield* runner.runSimple([...input, '-vf', `${turn},${filters}`, ...output])
  const isShort = profile.length < 2 ** 16 - 20 // else it would have to be cut into parts
  if (!isClear && profile.length > 0 && isShort) yield* tryIo(() => addProfile(file, profile))
})

/** Says in a JPEG what its colours mean. */
async function addProfile(file: string, profile: Uint8Array) {
  const jpeg = await readFile(file)
  const mark = Buffer.from('\xff\xe2__ICC_PROFILE\0\x01\x01', 'latin1')
  mark.writeUInt16BE(mark.length - 2 + profile.length, 2)
  await writeFile(file, [jpeg.subarray(0, 2), mark, profile, jpeg.subarray(2)])
}

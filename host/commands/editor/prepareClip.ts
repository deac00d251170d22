import { copyFile, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { Effect } from 'effect'
import type { ExportClip } from '../../../common/editor'
import { FfmpegError } from '../../lib/errors'
import { coloursOf } from '../../lib/media/colours'
import { rounded } from '../../lib/media/filters'
import { mainTracks } from '../../lib/media/probeResult'
import { having } from '../../lib/media/readThrough'
import { tryIo } from '../../lib/tryIo'
import { inFolder } from '../../lib/whileAnswering'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import type { Sound } from './audioChain'
import { type Layer, type Pictures, readFrames, sizeFilters } from './videoChain'

/** What a clip adds to the picture and to the sound. */
interface Prepared {
  layer?: Layer
  sound?: Sound
}

/** Looks at a clip's file, and makes what can't be read as it is; `scratch` begins the new paths. */
export const prepareClip = Effect.fnUntraced(function* (
  clip: ExportClip,
  scratch: string,
  fps: number,
) {
  const { kind, visual, audio, input_path } = clip
  if (kind === 'image') {
    if (!visual) return {}
    return { layer: { clip: { ...clip, visual }, pictures: yield* stillPicture(clip, scratch) } }
  }
  if (!visual && !audio) return {}

  const source = yield* inspectPart(clip).pipe(having(kind))
  const tracks = mainTracks(source)
  const prepared: Prepared = {}
  if (audio && tracks.audio?.index !== undefined) {
    const { index, channels = 2 } = tracks.audio
    prepared.sound = { clip: { ...clip, audio }, track: index, channels }
  }
  if (visual && tracks.video?.index !== undefined) {
    const pictures: Pictures = {
      input: (second) =>
        picturesFrom(input_path, clip.freeze?.source_sec ?? clip.in_sec + second * clip.speed),
      track: tracks.video.index,
      matrix: coloursOf(tracks.video).matrix,
      speed: clip.speed,
      isStill: clip.freeze !== undefined,
    }
    const layer = { clip: { ...clip, visual }, pictures }
    prepared.layer = clip.reverse ? yield* turnedRound(layer, scratch, fps) : layer
  }
  return prepared
})

/**
 * The pictures of a video from a second on, and those before it that are needed to read them: the
 * last of them may still be seen.
 */
const picturesFrom = (path: string, second: number) => [
  ...['-noaccurate_seek', '-ss', rounded(second, 6)],
  ...['-i', path],
]

function inspectPart({ input_path, in_sec, duration_sec, speed, freeze }: ExportClip) {
  const start = freeze ? Math.max(0, freeze.source_sec - 1) : in_sec
  const end = freeze?.source_sec ?? in_sec + duration_sec * speed
  return FfmpegRunner.use((runner) =>
    runner.inspect(input_path, { start, end }).pipe(
      // Where sound and picture pause, a part may look as if the file ended there.
      Effect.catch(() => runner.inspect(input_path)),
    ),
  )
}

const stillPicture = Effect.fnUntraced(function* (
  { input_path, png_b64 }: ExportClip,
  scratch: string,
) {
  const path = `${scratch}-picture`
  const pictures: Pictures = {
    input: () => ['-threads', '1', '-i', path],
    track: null,
    matrix: 'auto',
    speed: 1,
    isStill: true,
  }
  if (png_b64) yield* tryIo(() => writeFile(path, png_b64, 'base64'))
  else yield* copyPhoto(input_path, path)
  return pictures
})

/** FFmpeg takes a name such as "50%d.png" for those of many pictures. */
const copyPhoto = Effect.fnUntraced(function* (from: string, to: string) {
  yield* inFolder(dirname(from), () => copyFile(from, to)).pipe(
    Effect.mapError(({ message }) => new FfmpegError({ message })),
  )
  const runner = yield* FfmpegRunner
  yield* runner
    .runSimple(['-i', to, '-frames:v', '1', '-f', 'null', '-'])
    .pipe(
      Effect.mapError(
        () => new FfmpegError({ message: `${from} could not be read`, problem: 'DAMAGED' }),
      ),
    )
})

/** Pictures wait in memory while they are turned round: 60 large ones take 200 MB. */
const TURNED_AT_ONCE = 60

/** The same pictures, from the last to the first. */
const turnedRound = Effect.fnUntraced(function* (layer: Layer, scratch: string, fps: number) {
  const { clip, pictures } = layer
  const runner = yield* FfmpegRunner
  const frames = Math.ceil(clip.duration_sec * fps)
  const pieces: string[] = []
  for (let end = frames; end > 0; end -= TURNED_AT_ONCE) {
    const start = Math.max(0, end - TURNED_AT_ONCE)
    const piece = `${scratch}-${start}.mp4`
    const filters = [...readFrames(pictures, fps, end - start), ...sizeFilters(layer), 'reverse']
    const encode = runner.runSimple([
      ...[...pictures.input(start / fps), '-map', `0:${pictures.track}`],
      ...['-vf', filters.join(), '-c:v', 'libx264', '-preset', 'ultrafast', '-crf', '10', piece],
    ])
    yield* runner.inTurn(encode)
    pieces.push(piece)
  }
  const list = `${scratch}.txt`
  yield* runner.writeConcatList(pieces, list)
  const turned: Layer = {
    clip: { ...clip, visual: { ...clip.visual, crop: undefined } },
    pictures: {
      ...pictures,
      input: (second) => ['-f', 'concat', '-safe', '0', ...picturesFrom(list, second)],
      track: null,
      matrix: 'bt709',
      speed: 1,
    },
  }
  return turned
})

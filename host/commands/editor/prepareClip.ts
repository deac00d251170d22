import { copyFile, stat, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { Effect } from 'effect'
import type { ExportClip } from '../../../common/editor'
import { FfmpegError } from '../../lib/errors'
import { FIRST_JUMP_SECS, hasNoIndex, KEY_PICTURE_SECS } from '../../lib/media/beforePicture'
import { coloursOf, hasUsualColours } from '../../lib/media/colours'
import { KEEP_FILTERS, secondsArg } from '../../lib/media/filters'
import {
  mainTracks,
  needsFirstPicture,
  type ProbedStream,
  parseRotation,
  tickBefore,
} from '../../lib/media/probeResult'
import { having } from '../../lib/media/readThrough'
import { tryIo } from '../../lib/tryIo'
import { inFolder } from '../../lib/whileAnswering'
import { canToneMap, FfmpegRunner } from '../../services/FfmpegRunner'
import { transparencyOf } from '../../services/transparency'
import type { Sound } from './audioChain'
import { sizeFilters, timingFilters } from './clipFilters'
import { clipFrames, type Layer, type Pictures } from './layers'

/** What a clip adds to the picture and to the sound. */
interface Prepared {
  layer?: Layer
  /** One for each time that it is heard. */
  sounds?: Sound[]
}

/** Whether the pictures of a clip are encoded before the video, so that they play backwards. */
export const isReversed = ({ kind, visual, reverse, freeze }: ExportClip) =>
  kind === 'video' && visual && reverse && !freeze

/** Is told of pictures that were encoded for this. */
type OnReversed = (frames: number) => void

/** Looks at a clip's file, and makes what can't be read as it is; `scratch` begins the new paths. */
export const prepareClip = Effect.fnUntraced(function* (
  clip: ExportClip,
  scratch: string,
  fps: number,
  onReversed: OnReversed,
) {
  const { kind, visual, audio, input_path } = clip
  if (kind === 'image') {
    if (!visual) return {}
    return { layer: { clip: { ...clip, visual }, pictures: yield* stillPicture(clip, scratch) } }
  }
  if (!visual && !audio) return {}

  const source = yield* inspectPart(clip).pipe(
    having(kind),
    Effect.catchTag('FfmpegError', naming(input_path)),
  )
  const { audio: soundTrack, video: pictureTrack } = mainTracks(source)
  const prepared: Prepared = {}
  if (audio && soundTrack?.index !== undefined) {
    const { index, channels = 2 } = soundTrack
    const parts = audio.heard?.map(({ start_sec, end_sec }) => ({
      from: start_sec - clip.start_sec,
      to: end_sec - clip.start_sec,
    }))
    prepared.sounds = (parts ?? [undefined]).map((part) => {
      return { clip: { ...clip, audio }, track: index, channels, part }
    })
  }
  if (visual && pictureTrack) {
    const find = hasNoIndex(source) ? picturesWithoutIndex : filmPictures
    const layer = { clip: { ...clip, visual }, pictures: yield* find(clip, pictureTrack) }
    prepared.layer = isReversed(clip) ? yield* reversed(layer, scratch, fps, onReversed) : layer
  }
  return prepared
})

/** Tells which of many files a failure is about. */
const naming =
  (file: string) =>
  ({ message, problem }: FfmpegError) =>
    Effect.fail(new FfmpegError({ message: `${message}: ${file}`, problem, file }))

const filmPictures = Effect.fnUntraced(function* (
  { input_path, in_sec, speed, freeze }: ExportClip,
  track: ProbedStream,
) {
  const { index = 0, pix_fmt = '', width = 0, height = 0 } = track
  const colours = coloursOf(track)
  const sourceSec = (second: number) => freeze?.source_sec ?? in_sec + second * speed
  const begin = (second: number) => tickBefore(sourceSec(second), track.time_base)
  const { mayBeClear, decoder } = yield* transparencyOf(input_path, track)
  // What is transparent has key pictures of its own, which needn't be where the film has them.
  const read = needsFirstPicture(track) || decoder.length > 0 ? allPictures : picturesFrom
  const input = (second: number) => [...decoder, ...read(input_path, begin(second))]
  const isHdr = colours.isHdr && (yield* canToneMap([...input(0), '-map', `0:${index}`]))
  const isPlain = pix_fmt === 'yuv420p' && hasUsualColours(colours) && parseRotation(track) === 0
  const pictures: Pictures = {
    input,
    ahead: (second) => sourceSec(second) - begin(second),
    track: index,
    speed,
    colours: { ...colours, isHdr },
    plainSize: isPlain ? { width, height } : undefined,
    mayBeClear,
    isStill: freeze !== undefined,
  }
  return pictures
})

/** The same, but read from earlier on, so that their key picture is among them. */
const picturesWithoutIndex = Effect.fnUntraced(function* (clip: ExportClip, track: ProbedStream) {
  const earlier = (second: number) => second - KEY_PICTURE_SECS
  const { in_sec, freeze } = clip
  const film = yield* filmPictures(
    {
      ...clip,
      in_sec: earlier(in_sec),
      freeze: freeze && { source_sec: earlier(freeze.source_sec) },
    },
    track,
  )
  const ahead = (second: number) => KEY_PICTURE_SECS + (film.ahead?.(second) ?? 0)
  const pictures: Pictures = { ...film, ahead }
  return pictures
})

/**
 * The pictures of a video from a second on, and those before it that are needed to read them: the
 * last of them may still be seen.
 */
const picturesFrom = (path: string, second: number) =>
  second < FIRST_JUMP_SECS
    ? allPictures(path, second)
    : [...KEEP_FILTERS, '-noaccurate_seek', '-ss', secondsArg(second), '-i', path]

/** The same, but with all pictures before it. */
const allPictures = (path: string, second: number) => [
  ...KEEP_FILTERS,
  ...['-itsoffset', secondsArg(-second)],
  ...['-i', path],
]

function inspectPart({ input_path, in_sec, duration_sec, speed, freeze }: ExportClip) {
  const start = freeze ? Math.max(0, freeze.source_sec - 1) : in_sec
  const end = freeze?.source_sec ?? in_sec + duration_sec * speed
  return FfmpegRunner.use((runner) => runner.inspect(input_path, { start, end }))
}

const stillPicture = Effect.fnUntraced(function* (
  { input_path, png_b64 }: ExportClip,
  scratch: string,
) {
  const path = `${scratch}-picture`
  const pictures: Pictures = {
    input: () => [...KEEP_FILTERS, '-threads', '1', '-i', path],
    track: null,
    mayBeClear: true,
    speed: 1,
    isStill: true,
  }
  if (png_b64) yield* tryIo(() => writeFile(path, png_b64, 'base64'))
  else yield* copyPhoto(input_path, path)
  return pictures
})

/** FFmpeg takes a name such as "50%d.png" for those of many pictures. */
const copyPhoto = Effect.fnUntraced(function* (from: string, to: string) {
  const copy = async () => {
    if ((await stat(from)).isFile()) await copyFile(from, to) // a pipe may never end
  }
  yield* inFolder(dirname(from), copy).pipe(
    Effect.catchTag('IoError', ({ message }) => Effect.fail(new FfmpegError({ message }))),
  )
  const runner = yield* FfmpegRunner
  yield* runner.runSimple(['-i', to, '-frames:v', '1', '-f', 'null', '-']).pipe(
    Effect.mapError(
      () =>
        new FfmpegError({
          message: `${from} could not be read`,
          problem: 'DAMAGED',
          file: from,
        }),
    ),
  )
})

/** Pictures wait in memory until the last is read: 60 large ones take 200 MB. */
const REVERSED_AT_ONCE = 60

/** For pictures that are read once more. */
const SOLID_CODEC = ['-c:v', 'libx264', '-preset', 'ultrafast', '-crf', '10']
const CLEAR_CODEC = ['-c:v', 'ffv1', '-g', '1']

/** The same pictures, from the last to the first. */
const reversed = Effect.fnUntraced(function* (
  layer: Layer,
  scratch: string,
  fps: number,
  onReversed: OnReversed,
) {
  const { clip, pictures } = layer
  const runner = yield* FfmpegRunner
  const { first, end: last } = clipFrames(clip, fps)
  const frameCount = last - first
  const pieces: string[] = []
  for (let end = frameCount; end > 0; end -= REVERSED_AT_ONCE) {
    const start = Math.max(0, end - REVERSED_AT_ONCE)
    const piece = `${scratch}-${start}.mov`
    const filters = [
      ...timingFilters(pictures, start / fps, fps, end - start),
      ...sizeFilters(layer),
      'reverse',
    ]
    const encode = runner.runSimple([
      ...[...pictures.input(start / fps), '-map', `0:${pictures.track}`],
      ...['-vf', filters.join(), ...(pictures.mayBeClear ? CLEAR_CODEC : SOLID_CODEC), piece],
    ])
    yield* runner.inTurn(encode)
    onReversed(end - start)
    pieces.push(piece)
  }
  const list = `${scratch}.txt`
  yield* runner.writeConcatList(pieces, list)
  const result: Layer = {
    clip: { ...clip, visual: { ...clip.visual, crop: undefined } },
    pictures: {
      ...pictures,
      input: (second) => ['-f', 'concat', '-safe', '0', ...picturesFrom(list, second)],
      ahead: undefined,
      track: null,
      plainSize: undefined,
      colours: coloursOf({ color_space: 'bt709' }),
      speed: 1,
    },
  }
  return result
})

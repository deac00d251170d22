/*
 * Turns the clips of a timeline into one file with FFmpeg. Clips are first prepared in a scratch
 * folder, where reversed ones are rendered ahead, and yield layers for the picture and sounds for
 * the mix. With a picture, its parts and the sound are encoded side by side and then joined
 * without encoding again; without one, the sound goes straight to the output. Frame counts tie it
 * together: they set the length of both tracks and the percentages that are reported.
 */
import { randomUUID } from 'node:crypto'
import { writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { Effect } from 'effect'
import type { EditorExportInput, EditorExportProgress, ExportFormat } from '../../../common/editor'
import type { FrameSpan } from '../../../common/editor/frames'
import {
  DEFAULT_AUDIO_BITRATE,
  DEFAULT_FPS,
  DEFAULT_HEIGHT,
  DEFAULT_SAMPLE_RATE,
  DEFAULT_WIDTH,
  type TaskResult,
} from '../../../common/media'
import { AAC } from '../../lib/media/sound'
import { writeWhole } from '../../lib/media/wholeFile'
import { inScratchFolder } from '../../lib/scratch'
import { tryIo } from '../../lib/tryIo'
import { readyFolder } from '../../lib/whileAnswering'
import { aiSpeechArgs } from '../../services/aiSpeech'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { finishedTracks, type Planned } from '../../services/finishedTracks'
import { recommendedConcurrency } from '../../services/HardwareAccel'
import { asFileTask } from '../../services/TaskState'
import { buildAudioChain, type Sound } from './audioChain'
import { type DrawPhoto, withDrawnPhotos } from './drawnPhotos'
import { type Canvas, clipFrames, type Layer, type Placed, partsOf, placeLayers } from './layers'
import { isReversed, prepareClip } from './prepareClip'
import { groupSounds, type SoundGroup } from './soundGroups'
import { buildVideoChain } from './videoChain'

const NO_CLIPS = 'No clips to export'

/** Seconds by which a finished file may differ from its timeline. */
const TOLERANCE_SECS = 0.1

/** Renders the timeline of the video editor to one file; the answer says how it ended. */
export function exportTimeline(
  taskId: string,
  input: EditorExportInput,
  onProgress: (progress: EditorExportProgress) => void,
  drawPhoto: DrawPhoto,
) {
  const { clips, output_path } = input
  // Answered here because the length below is a maximum over the clips, which for none would be
  // minus infinity.
  if (clips.length === 0) {
    const failed: TaskResult = { task_id: taskId, output_path, success: false, error: NO_CLIPS }
    return Effect.succeed(failed)
  }
  // One percentage covers the whole export, so stage and clip index stay the same throughout.
  const tell = (percent: number) =>
    onProgress({
      task_id: taskId,
      stage: 'encoding',
      clip_index: 0,
      clip_count: clips.length,
      percent,
    })
  return asFileTask(
    taskId,
    output_path,
    clips.map(({ input_path }) => input_path),
    inScratchFolder('editor', (scratch) =>
      render(input, scratch, encoder(taskId, scratch), tell, drawPhoto),
    ),
  )
}

type Tell = (percent: number) => void

const isAudioOnly = (format?: ExportFormat) => format === 'mp3' || format === 'wav'

const render = Effect.fnUntraced(function* (
  { clips, output_path, format, ...wanted }: EditorExportInput,
  scratch: string,
  encode: Encode,
  tell: Tell,
  drawPhoto: DrawPhoto,
) {
  tell(0)
  yield* readyFolder(dirname(output_path))

  const { width = DEFAULT_WIDTH, height = DEFAULT_HEIGHT, fps = DEFAULT_FPS } = wanted
  const hasPicture = !isAudioOnly(format)
  // Without their visuals the clips aren't taken for photos to draw.
  const used = hasPicture ? clips : clips.map((clip) => ({ ...clip, visual: undefined }))
  const secs = Math.max(...clips.map((clip) => clip.start_sec + clip.duration_sec))
  // Rounded to whole frames, and never none: 2.51 seconds with 30 in a second become 75.
  const frameCount = Math.max(1, Math.round(secs * fps))

  // A frame takes about as long to be reversed as to be encoded for the video.
  const toReverse = used.filter(isReversed).map((clip) => clipFrames(clip, fps))
  const reversedCount = toReverse.reduce((sum, { first, end }) => sum + end - first, 0)
  // With 75 frames to reverse and 75 to encode, 60 reversed ones are 40 percent.
  const tellFrames = (frames: number) => tell((100 * frames) / (reversedCount + frameCount))
  // Shared by the clips that are prepared at once. Each reports how many frames it has added, not
  // its total, so the sum is right in whatever order they come.
  let reversed = 0
  const onReversed = (frames: number) => {
    reversed += frames
    tellFrames(reversed)
  }
  // The index gives each clip paths of its own in the scratch folder, as several are prepared at
  // the same time.
  const prepared = yield* Effect.forEach(
    yield* withDrawnPhotos(used, scratch, drawPhoto),
    (clip, index) => prepareClip(clip, join(scratch, `${index}`), fps, onReversed),
    { concurrency: recommendedConcurrency() },
  )
  const layers = prepared.flatMap(({ layer }) => layer ?? [])
  const sounds = prepared.flatMap(({ sounds }) => sounds ?? [])
  const heard = sounds.map(({ clip }) => clip.input_path)

  // There are no frames here, so the length isn't rounded to them, and this one encoding reports
  // the progress itself.
  if (!hasPicture) {
    const output = [...soundCodec(format), ...(yield* aiSpeechArgs(heard, heard[0]))]
    return yield* writeChecked(output_path, { soundSecs: secs }, (partial) =>
      renderSound(sounds, secs, [...output, partial], scratch, encode, tell),
    )
  }
  // The sound is made as long as the whole frames, not as the clips, so both tracks end together.
  const pictureSecs = frameCount / fps
  const soundFile = join(scratch, 'sound.m4a')
  // Only the picture reports, counting on from the reversed frames. A second source of percentages
  // would make them jump back and forth.
  const [parts] = yield* Effect.all(
    [
      renderPicture(layers, { width, height, fps }, frameCount, scratch, encode, (frames) =>
        tellFrames(reversedCount + frames),
      ),
      renderSound(sounds, pictureSecs, [...AAC, soundFile], scratch, encode),
    ],
    { concurrency: 'unbounded' },
  )
  const tag = yield* aiSpeechArgs(heard)
  yield* writeChecked(output_path, { pictureSecs, soundSecs: pictureSecs }, (partial) =>
    joinTracks(parts, soundFile, join(scratch, 'parts.txt'), [...tag, partial]),
  )
})

/**
 * The check belongs to the write: it reads the partial file, and when it fails, the write as a
 * whole fails.
 */
const writeChecked = <E, R>(
  path: string,
  planned: Planned,
  write: (partial: string) => Effect.Effect<void, E, R>,
) =>
  writeWhole(path, (partial) =>
    Effect.andThen(write(partial), finishedTracks(partial, planned, TOLERANCE_SECS)),
  )

/** Makes the picture in parts that can be joined, and answers their files. */
const renderPicture = Effect.fnUntraced(function* (
  layers: Layer[],
  canvas: Canvas,
  frameCount: number,
  scratch: string,
  encode: Encode,
  tellFrames: (frames: number) => void,
) {
  const placed = placeLayers(layers, canvas.fps)
  const files: string[] = []
  // One part after another, so the count only grows: halfway through frames 30 to 60 it stands at
  // 45. The order of the files is the order in which they are joined.
  for (const part of partsOf(placed, frameCount)) {
    const file = join(scratch, `part-${part.first}.mp4`)
    yield* encode(pictureEncoding(placed, canvas, part, file), (percent) =>
      tellFrames(part.first + (percent / 100) * (part.end - part.first)),
    )
    files.push(file)
  }
  return files
})

/** What one run of FFmpeg makes. */
interface Encoding {
  /**
   * One list of arguments for each input. Their order matters, since filters refer to inputs by
   * number.
   */
  inputs: string[][]
  /** They end in `[out]`. */
  filters: string[]
  /** The codec and the file. */
  output: string[]
  /**
   * How long the output is, against which FFmpeg's progress is measured.
   */
  secs: number
}

function pictureEncoding(
  placed: Placed[],
  canvas: Canvas,
  part: FrameSpan,
  file: string,
): Encoding {
  return {
    ...buildVideoChain(placed, canvas, part),
    output: [...PICTURE_CODEC, file],
    secs: (part.end - part.first) / canvas.fps,
  }
}

/** Makes the sound, of many clips by way of some groups of them. `output` has its codec and its file. */
const renderSound = Effect.fnUntraced(function* (
  sounds: Sound[],
  secs: number,
  output: string[],
  scratch: string,
  encode: Encode,
  tell?: Tell,
) {
  // When there are no groups, the sounds are mixed directly. Otherwise each group becomes a file
  // that takes the place of its sounds in the last mix.
  const groups = groupSounds(sounds)
  const mixGroup = Effect.fnUntraced(function* (group: SoundGroup, index: number) {
    const file = join(scratch, `sounds-${index}.wav`)
    // Float samples can go beyond full scale, so a loud group isn't clipped before the last mix.
    // No progress is passed on from here.
    yield* encode(soundEncoding(group.sounds, group.secs, ['-c:a', 'pcm_f32le', file]))
    return group.asSound(file)
  })
  const mixed = yield* Effect.forEach(groups, mixGroup, { concurrency: 'unbounded' })
  yield* encode(soundEncoding(groups.length > 0 ? mixed : sounds, secs, output), tell)
})

const soundEncoding = (sounds: Sound[], secs: number, output: string[]): Encoding => ({
  ...buildAudioChain(sounds, secs),
  output,
  secs,
})

const joinTracks = Effect.fnUntraced(function* (
  parts: string[],
  sound: string,
  list: string,
  output: string[],
) {
  const runner = yield* FfmpegRunner
  yield* runner.writeConcatList(parts, list)
  // Copies both tracks as they are, which works only because the parts share one encoding. `-safe
  // 0` admits absolute paths in the list, and `faststart` puts the index at the front of the file.
  yield* runner.runSimple([
    ...['-f', 'concat', '-safe', '0', '-i', list, '-i', sound],
    ...['-c', 'copy', '-movflags', '+faststart', ...output],
  ])
})

type Encode = ReturnType<typeof encoder>

/** Has FFmpeg read its graph from a file, since many clips make it too long for a command. */
const encoder = (taskId: string, scratch: string) =>
  Effect.fnUntraced(function* ({ inputs, filters, output, secs }: Encoding, tell?: Tell) {
    const runner = yield* FfmpegRunner
    // Picture and sound are encoded at once in the same folder, so each run needs a name of its
    // own.
    const graph = join(scratch, `${randomUUID()}.txt`)
    yield* tryIo(() => writeFile(graph, filters.join(';\n')))
    // Takes the option's name because the same command may have to run twice. The length is given
    // in microseconds: 2.5 seconds are 2500000.
    const run = (option: string) =>
      runner.run(
        taskId,
        [...inputs.flat(), option, graph, '-map', '[out]', ...output],
        Math.trunc(secs * 1e6),
        ({ percent }) => tell?.(percent),
      )
    // The second attempt is part of the same turn. Other failures, a cancellation among them, are
    // passed on and not tried again.
    yield* runner.inTurn(
      run('-filter_complex_script').pipe(
        // FFmpeg 7 brought a new name for the option, and is to lose the old one.
        Effect.catchIf(
          ({ message }) => message.includes('Option not found'),
          () => run('-/filter_complex'),
        ),
      ),
    )
  })

/** With the same header in every part, as some players read only the first. */
const PICTURE_CODEC = [
  ...['-c:v', 'libx264', '-preset', 'veryfast', '-crf', '20'],
  ...['-x264-params', 'stitchable=1', '-movie_timescale', String(DEFAULT_SAMPLE_RATE)],
]

/**
 * WAV holds plain samples of 16 bits, so a bitrate is set for MP3 alone.
 */
const soundCodec = (format?: ExportFormat) => {
  if (format === 'wav') return ['-c:a', 'pcm_s16le']
  if (format === 'mp3') return ['-c:a', 'libmp3lame', '-b:a', DEFAULT_AUDIO_BITRATE]
  return AAC
}

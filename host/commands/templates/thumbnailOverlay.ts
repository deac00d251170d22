/*
 * Renders a video into the usual frame with a template's pictures and subtitles over it. The
 * layers are drawn and the subtitles written into a temporary folder while the source is
 * inspected; then one FFmpeg run joins them all. The folder is removed however the task ends, and
 * the outcome, failure and cancel included, comes back as a task result. The numbers in the filter
 * graph rest on the order of the inputs: video, pictures, subtitles.
 */
import { mkdtemp, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { Effect } from 'effect'
import {
  DEFAULT_AUDIO_BITRATE,
  DEFAULT_HEIGHT,
  DEFAULT_WIDTH,
  type FfmpegProgress,
} from '../../../common/media'
import type { OverlayRenderInput } from '../../../common/overlays'
import { IoError } from '../../lib/errors'
import { COMMON_MARKS, coloursOf } from '../../lib/media/colours'
import { coverConformVf } from '../../lib/media/filters'
import { mainTracks } from '../../lib/media/probeResult'
import { having, type Inspection, SOURCE_TOLERANCE_SECS } from '../../lib/media/readThrough'
import { intoTaskResult } from '../../lib/media/taskResult'
import { finishedTracks, removeQuietly, writeWhole } from '../../lib/media/wholeFile'
import { tryIo } from '../../lib/tryIo'
import { readyFolder } from '../../lib/whileAnswering'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { asTask } from '../../services/TaskState'
import { getEffect } from './effects'
import { withSubtitles, writeSubtitles } from './subtitles'
import { decodeCfg } from './templateEffect'

/** Draws a part of a template as a picture; `blank` says that nothing is on it. */
export type Capture = (
  overlay: { cfg: string; state: string; width: number; height: number; template: string },
  signal: AbortSignal,
) => Promise<{ png: Uint8Array; blank: boolean }>

/** Each takes a page of its own. */
const CAPTURES_AT_ONCE = 3

/**
 * The size of the drawn layers and of the finished video alike, so that the layers fit without
 * scaling.
 */
const width = DEFAULT_WIDTH
const height = DEFAULT_HEIGHT

type OnProgress = (progress: FfmpegProgress) => void

/** Renders a video with a title and subtitles over it; the answer says how it ended. */
export const renderThumbnailOverlay = (
  taskId: string,
  input: OverlayRenderInput,
  onProgress: OnProgress,
  capture: Capture,
) =>
  asTask(taskId, [input.output_path], (task) =>
    task.untilCancelled(
      Effect.acquireUseRelease(
        tryIo(() => mkdtemp(join(tmpdir(), 'quorvane-title-'))),
        (folder) => render(taskId, input, onProgress, capture, folder),
        removeQuietly,
      ),
    ),
  ).pipe(
    Effect.exit,
    Effect.map((exit) => intoTaskResult(taskId, input.output_path, exit)),
  )

/**
 * Needs a `folder` that exists, and leaves its removal to the caller.
 */
const render = Effect.fnUntraced(function* (
  taskId: string,
  input: OverlayRenderInput,
  onProgress: OnProgress,
  capture: Capture,
  folder: string,
) {
  const { input_path, output_path, template_id, config_b64, subtitles = [] } = input
  yield* readyFolder(dirname(output_path))
  const runner = yield* FfmpegRunner
  const effect = getEffect(template_id)
  const config = decodeCfg(config_b64)

  // Draws one layer and stores it under its own name, so the names that an effect gives must
  // differ.
  const draw = Effect.fnUntraced(function* (state: string) {
    const request = { cfg: config_b64, state, width, height, template: template_id }
    // The signal is aborted when the effect is interrupted, which lets the drawing stop as well.
    const { png, blank } = yield* Effect.tryPromise({
      try: (signal) => capture(request, signal),
      catch: (cause) => new IoError({ cause }),
    })
    const path = join(folder, `${state}.png`)
    yield* tryIo(() => writeFile(path, png))
    return { state, path, blank }
  })
  // None of the three needs another's result. If one fails, the others are stopped.
  const [source, pictures, tracks] = yield* Effect.all(
    [
      runner.inspect(input_path).pipe(having('video')),
      Effect.forEach(effect.resolveLayers(config), draw, { concurrency: CAPTURES_AT_ONCE }),
      writeSubtitles(subtitles, folder),
    ],
    { concurrency: 'unbounded' },
  )
  // With nothing to lay over the video this is an error rather than a plain copy. One layer with
  // content, or one subtitle track, is enough to go on.
  if (tracks.length === 0 && pictures.every(({ blank }) => blank)) {
    const layers = pictures.map(({ state }) => state)
    const cause = `overlay capture came back empty (template ${template_id}, layers ${layers})`
    return yield* new IoError({ cause })
  }

  const title = `${backgroundFilter(source)}[bg];${effect.buildFilter(width, height, config)}`
  // Subtitles come after the video and the pictures: with two pictures, their first input is
  // number 3.
  const { graph, picture } = withSubtitles(title, tracks, 1 + pictures.length)
  const args = [
    ...['-i', input_path],
    ...pictures.flatMap(({ path }) => ['-i', path]),
    ...tracks.flatMap(({ path }) => ['-f', 'apng', '-i', path]),
    ...['-filter_complex', `${graph};${picture}${endWith(source)}[video]`, '-map', '[video]'],
    ...soundArgs(source),
    ...['-c:v', 'libx264', '-preset', 'fast', '-crf', '20', '-pix_fmt', 'yuv420p'],
    ...['-movflags', '+faststart'],
  ]
  const { pictureSecs, soundSecs } = source.read
  // In microseconds, as FFmpeg counts its progress: 1.5 s gives 1500000. An unknown length stays
  // null.
  const totalUs = pictureSecs && Math.trunc(pictureSecs * 1e6)
  const planned = { pictureSecs, soundSecs: soundSecs ?? undefined }
  // The tracks are compared with the source while the file is still partial, so a render that fell
  // short fails the write.
  yield* writeWhole(output_path, (partial) =>
    runner
      .inTurn(runner.run(taskId, [...args, partial], totalUs, onProgress))
      .pipe(Effect.andThen(finishedTracks(partial, planned, SOURCE_TOLERANCE_SECS))),
  )
})

/** Fills the frame, in the colours of the title. Those of HDR videos stay, since players map them. */
function backgroundFilter(source: Inspection) {
  const { matrix, isFullRange, isHdr } = coloursOf(mainTracks(source).video)
  const fitted = coverConformVf(width, height)
  // Returns before the marks of usual colours are added, which would be wrong for HDR.
  if (isHdr) return fitted
  // Copies each frame even where it changes nothing.
  const converted = `,scale=in_color_matrix=${matrix}:out_color_matrix=bt709:out_range=tv`
  // The conversion is left out only for bt709 in the limited range, which is already what the
  // title uses.
  return `${fitted}${matrix === 'bt709' && !isFullRange ? '' : converted},${COMMON_MARKS}`
}

/** Without it, the last picture of a short video would stay until the title has gone. */
const endWith = ({ read }: Inspection) =>
  read.pictureSecs === null ? 'null' : `trim=end=${read.pictureSecs}`

/** Only the sound that players choose: newer phones add one that FFmpeg can't read. */
function soundArgs(source: Inspection) {
  // Mapped by its index in the source. Without a sound track nothing is mapped, and the video
  // stays silent.
  const { audio } = mainTracks(source)
  return audio ? ['-map', `0:${audio.index}`, '-c:a', 'aac', '-b:a', DEFAULT_AUDIO_BITRATE] : []
}

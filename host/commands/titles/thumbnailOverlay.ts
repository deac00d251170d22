import { writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { Effect } from 'effect'
import { DEFAULT_HEIGHT, DEFAULT_WIDTH, type FfmpegProgress } from '../../../common/media'
import { knownTemplate, type OverlayRenderInput } from '../../../common/titles'
import { IoError } from '../../lib/errors'
import { mainTracks } from '../../lib/media/probeResult'
import { having, type Inspection, SOURCE_TOLERANCE_SECS } from '../../lib/media/readThrough'
import { AAC } from '../../lib/media/sound'
import { writeWhole } from '../../lib/media/wholeFile'
import { inScratchFolder } from '../../lib/scratch'
import { tryIo } from '../../lib/tryIo'
import { readyFolder } from '../../lib/whileAnswering'
import type { OverlayCapture } from '../../overlay/captureOverlayPng'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { fillFrame } from '../../services/fillFrame'
import { finishedTracks } from '../../services/finishedTracks'
import { asFileTask } from '../../services/TaskState'
import { effects } from './effects'
import { withSubtitles, writeSubtitles } from './subtitles'
import { decodeCfg } from './templateEffect'

/** Draws a part of a template as a picture; `blank` says that nothing is on it. */
export type Capture = (
  overlay: OverlayCapture,
  signal: AbortSignal,
) => Promise<{ png: Uint8Array; blank: boolean }>

/** Each takes a page of its own. */
const CAPTURES_AT_ONCE = 3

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
  asFileTask(
    taskId,
    input.output_path,
    [input.input_path],
    inScratchFolder('title', (folder) => render(taskId, input, onProgress, capture, folder)),
  )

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
  const effect = effects[knownTemplate(template_id)]
  const config = decodeCfg(config_b64)

  const [source, pictures, tracks] = yield* Effect.all(
    [
      runner.inspect(input_path).pipe(having('video')),
      drawLayers(effect.resolveLayers(config), input, capture, folder),
      writeSubtitles(subtitles, folder),
    ],
    { concurrency: 'unbounded' },
  )
  if (tracks.length === 0 && pictures.every(({ blank }) => blank)) {
    const layers = pictures.map(({ state }) => state)
    const cause = `overlay capture came back empty (template ${template_id}, layers ${layers})`
    return yield* new IoError({ cause })
  }

  const background = yield* fillFrame(input_path, source, width, height)
  const title = `${background}[bg];${effect.buildFilter(width, height, config)}`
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
  const totalUs = pictureSecs && Math.trunc(pictureSecs * 1e6)
  const planned = { pictureSecs, soundSecs: soundSecs ?? undefined }
  yield* writeWhole(output_path, (partial) =>
    runner
      .inTurn(runner.run(taskId, [...args, partial], totalUs, onProgress))
      .pipe(Effect.andThen(finishedTracks(partial, planned, SOURCE_TOLERANCE_SECS))),
  )
})

const drawLayers = (
  states: string[],
  { config_b64, template_id }: OverlayRenderInput,
  capture: Capture,
  folder: string,
) => {
  const draw = Effect.fnUntraced(function* (state: string) {
    const request = { cfg: config_b64, state, width, height, template: template_id }
    const { png, blank } = yield* Effect.tryPromise({
      try: (signal) => capture(request, signal),
      catch: (cause) => new IoError({ cause }),
    })
    const path = join(folder, `${state}.png`)
    yield* tryIo(() => writeFile(path, png))
    return { state, path, blank }
  })
  return Effect.forEach(states, draw, { concurrency: CAPTURES_AT_ONCE })
}

/** Without it, the last picture of a short video would stay until the title has gone. */
const endWith = ({ read }: Inspection) =>
  read.pictureSecs === null ? 'null' : `trim=end=${read.pictureSecs}`

/** Only the sound that players choose: newer phones add one that FFmpeg can't read. */
function soundArgs(source: Inspection) {
  const { audio } = mainTracks(source)
  return audio ? ['-map', `0:${audio.index}`, ...AAC] : []
}

import { writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { Effect } from 'effect'
import {
  DEFAULT_FPS,
  DEFAULT_HEIGHT,
  DEFAULT_WIDTH,
  type FfmpegProgress,
} from '../../../common/media'
import { knownTemplate, type OverlayRenderInput } from '../../../common/titles'
import { IoError } from '../../lib/errors'
import { log } from '../../lib/log'
import { HOLD_LAST, KEEP_FILTERS } from '../../lib/media/filters'
import { hasNoRate, mainTracks, parseFps } from '../../lib/media/probeResult'
import { having, type Inspection, SOURCE_TOLERANCE_SECS } from '../../lib/media/readThrough'
import { AAC } from '../../lib/media/sound'
import { writeWhole } from '../../lib/media/wholeFile'
import { inScratchFolder } from '../../lib/scratch'
import { tryIo } from '../../lib/tryIo'
import { readyFolder } from '../../lib/whileAnswering'
import type { Area } from '../../overlay/cutOut'
import type { Capture } from '../../overlay/rememberPictures'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { fillFrame } from '../../services/fillFrame'
import { finishedTracks } from '../../services/finishedTracks'
import { asFileTask } from '../../services/TaskState'
import { effects } from './effects'
import { withSubtitles, writeSubtitles } from './subtitles'
import { type Drawing, decodeCfg, encodeCfg } from './templateEffect'

/** Each takes a page of its own. */
const CAPTURES_AT_ONCE = 3

const width = DEFAULT_WIDTH
const height = DEFAULT_HEIGHT

/** What a title needs of the rest of the host. */
interface Helpers {
  capture: Capture
  trash: (path: string) => Promise<void>
  onProgress: (progress: FfmpegProgress) => void
}

/**
 * Renders a video with a title and subtitles over it; the answer says how it ended. An earlier one of the
 * same name goes to the trash when the new one is there.
 */
export const renderThumbnailOverlay = (
  taskId: string,
  input: OverlayRenderInput,
  helpers: Helpers,
) =>
  asFileTask(
    taskId,
    input.output_path,
    [input.input_path],
    inScratchFolder('title', (folder) => render(taskId, input, helpers, folder)),
  )

const render = Effect.fnUntraced(function* (
  taskId: string,
  input: OverlayRenderInput,
  { capture, trash, onProgress }: Helpers,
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
      drawLayers(effect.resolveLayers(config), template_id, capture, folder),
      writeSubtitles(subtitles, folder),
    ],
    { concurrency: 'unbounded' },
  )
  // A design without anything to show leaves the video as it is, in its new frame.
  if (tracks.length === 0 && pictures.length > 0 && pictures.every(({ blank }) => blank)) {
    const layers = pictures.map(({ state }) => state)
    const cause = `overlay capture came back empty (template ${template_id}, layers ${layers})`
    return yield* new IoError({ cause })
  }

  const background = yield* fillFrame(input_path, source, width, height)
  const areaOf = (input: number) => pictures[input - 1] as Area
  const video = { width, height, fps: smoothRate(source) }
  // Titles move with the pictures, of which such films may have few.
  const steady = hasNoRate(source) ? `fps=${video.fps},${HOLD_LAST},` : ''
  const title = `${steady}${background}[bg];${effect.buildFilter(video, config, areaOf)}`
  const { graph, picture } = withSubtitles(title, tracks, 1 + pictures.length)
  const args = [
    ...KEEP_FILTERS,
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
  const write = (partial: string) =>
    runner
      .inTurn(runner.run(taskId, [...args, partial], totalUs, onProgress))
      .pipe(Effect.andThen(finishedTracks(partial, planned, SOURCE_TOLERANCE_SECS)))
  yield* writeWhole(output_path, write, (old) =>
    // Some drives have no trash. The user wanted the new video in this place all the same.
    trash(old).catch((error) => log.warn('[title] not in the trash', old, error)),
  )
})

const drawLayers = (drawings: Drawing[], template: string, capture: Capture, folder: string) => {
  const draw = Effect.fnUntraced(function* ({ state, config }: Drawing, index: number) {
    const request = { cfg: encodeCfg(config), state, width, height, template }
    const { png, ...drawn } = yield* Effect.tryPromise({
      try: (signal) => capture(request, signal),
      catch: (cause) => new IoError({ cause }),
    })
    const path = join(folder, `layer-${index}.png`)
    yield* tryIo(() => writeFile(path, png))
    return { ...drawn, state, path }
  })
  return Effect.forEach(drawings, draw, { concurrency: CAPTURES_AT_ONCE })
}

/** Of what is faster than usual, half the rate or less is enough. */
function smoothRate(source: Inspection) {
  const fps = parseFps(mainTracks(source).video?.avg_frame_rate) || DEFAULT_FPS
  return fps / Math.max(1, Math.round(fps / 60))
}

/** Without it, the last picture of a short video would stay until the title has gone. */
const endWith = ({ read }: Inspection) =>
  read.pictureSecs === null ? 'null' : `trim=end=${read.pictureSecs}`

/** Only the sound that players choose: newer phones add one that FFmpeg can't read. */
function soundArgs(source: Inspection) {
  const { audio } = mainTracks(source)
  return audio ? ['-map', `0:${audio.index}`, ...AAC] : []
}

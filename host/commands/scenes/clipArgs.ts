import { resolve } from 'node:path'
import { DEFAULT_FPS } from '../../../common/media'
import type { PartEdits } from '../../../common/scenes'
import { croppedFrameSize, outputSize, type PixelSize } from '../../../common/scenes/crop'
import { FIRST_JUMP_SECS, hasNoIndex, KEY_PICTURE_SECS } from '../../lib/media/beforePicture'
import { coloursOf, TONE_MAP } from '../../lib/media/colours'
import { atempoChain, HOLD_LAST, rounded, secondsArg } from '../../lib/media/filters'
import {
  hasNoRate,
  mainTracks,
  needsFirstPicture,
  type ProbeOutput,
  parseFps,
  secsBeforeClock,
  shownSize,
  tickBefore,
} from '../../lib/media/probeResult'
import { type Inspection, SOURCE_TOLERANCE_SECS, type Span } from '../../lib/media/readThrough'
import { AAC, FROM_START } from '../../lib/media/sound'

/** A video as it was inspected, as far as its clips depend on it. */
export interface Source {
  path: string
  /** The place of the sound among all tracks. */
  soundIndex: number | null
  /** All times are counted as players count them; FFmpeg's are later by this much. */
  ffmpegAhead: number
  secs: number
  /** When each picture begins. */
  pictureTimes: number[]
  /** In pixels, as players show it. */
  size: PixelSize
  fps: number
  /** The ticks of the picture's clock, in FFmpeg's notation. */
  timeBase?: string
  /** FFmpeg starts to read it so much before a part. */
  leadInSecs: number
  /** Whether its colours are to be brought to what usual screens show. */
  isHdr: boolean
  /** How players take its colours, where it doesn't say so itself; in FFmpeg's notation. */
  colourMark?: string
}

const COLOUR_MARKS: Record<string, string | undefined> = { bt709: 'bt709', bt601: 'smpte170m' }

/** Some files name a thousand pictures a second, to place each freely. */
const HIGHEST_FPS = 120

export function describeSource(path: string, inspection: Inspection, secs: number): Source {
  const { video, audio } = mainTracks(inspection)
  const { isHdr, matrix } = coloursOf(video)
  const ffmpegAhead = secsBeforeClock(inspection.format)
  const told = hasNoRate(inspection) ? [] : [video?.r_frame_rate, video?.avg_frame_rate]
  const rates = told.map((rate) => parseFps(rate) ?? 0)
  return {
    path: resolve(path),
    soundIndex: audio?.index ?? null,
    ffmpegAhead,
    secs: secs - ffmpegAhead,
    pictureTimes: inspection.read.pictureTimes.map((time) => time - ffmpegAhead),
    size: shownSize(video),
    fps: rates.find((fps) => fps > 0 && fps <= HIGHEST_FPS) ?? DEFAULT_FPS,
    timeBase: video?.time_base,
    leadInSecs: leadInSecs(inspection),
    isHdr,
    colourMark: isHdr || video?.color_space ? undefined : COLOUR_MARKS[matrix],
  }
}

/** Whether FFmpeg can start to read a video anywhere. */
export const canJump = (probed: ProbeOutput) =>
  !hasNoIndex(probed) && !needsFirstPicture(mainTracks(probed).video)

/** A sound needs some time until it is decoded cleanly. */
const SOUND_LEAD_IN_SECS = 0.5

function leadInSecs(inspection: Inspection) {
  if (canJump(inspection)) return SOUND_LEAD_IN_SECS
  // Where broadcasts were joined their clock starts anew, and a jump may lead to the wrong one.
  const { format, read } = inspection
  const hasOneClock = Math.abs(Number(format?.duration) - read.fileSecs) < SOURCE_TOLERANCE_SECS
  const needsAll = !hasOneClock || needsFirstPicture(mainTracks(inspection).video)
  return needsAll ? Number.POSITIVE_INFINITY : KEY_PICTURE_SECS
}

const mapArgs = ({ soundIndex }: Source) => [
  ...['-map', '0:V:0'],
  ...(soundIndex === null ? [] : ['-map', `0:${soundIndex}`]),
]

/** Copies a part without encoding it again; it begins with the key frame before its start. */
export const buildCopyArgs = (source: Source, { start, end }: Span) => [
  ...['-ss', secondsArg(start), '-i', source.path, '-t', secondsArg(end - start)],
  ...[...mapArgs(source), '-c', 'copy', '-avoid_negative_ts', 'make_zero'],
]

/** In seconds: players tell times in microseconds. */
const TINY = 1e-5

/** Where a cut really is: the picture that is seen there begins the new part. */
function cutAt({ pictureTimes, fps, secs }: Source, second: number) {
  const index = pictureTimes.findLastIndex((time) => time <= second + TINY)
  const seen = pictureTimes[index]
  if (seen === undefined || second >= secs - TINY) return second
  // One that stays for long is repeated, and can be cut between two of these.
  const times = Math.max(1, Math.round(((pictureTimes[index + 1] ?? secs) - seen) * fps))
  return seen + Math.min(times - 1, Math.floor((second - seen + TINY) * fps)) / fps
}

export const alongPictures = (source: Source, { start, end }: Span): Span => ({
  start: cutAt(source, start),
  end: cutAt(source, end),
})

/** How long a part plays once: whole pictures, so that sound and picture end together. */
export function playedSecs({ fps }: Source, { start, end }: Span, speed: number) {
  const pictures = Math.round((end - start) * fps)
  return Math.max(1, Math.round(pictures / speed)) / fps
}

/** Begins with the picture at the part's start, and ends before that at its end. */
export function buildReencodeArgs(source: Source, part: Span, edits: PartEdits) {
  const { speed } = edits
  // Before the input, so that FFmpeg seeks instead of decoding from the start.
  const seek = part.start + source.ffmpegAhead - source.leadInSecs
  const readFrom = seek < FIRST_JUMP_SECS ? 0 : tickBefore(seek, source.timeBase)
  const later = source.ffmpegAhead - readFrom
  const inInput = { start: part.start + later, end: part.end + later }
  return [
    ...(readFrom > 0 ? ['-noaccurate_seek', '-ss', secondsArg(readFrom)] : []),
    ...['-i', source.path, ...mapArgs(source)],
    ...['-vf', pictureFilters(source, inInput, edits).join()],
    ...(source.soundIndex === null ? [] : ['-af', soundFilters(inInput, edits).join()]),
    ...['-t', secondsArg(playedSecs(source, part, speed))],
    ...['-c:v', 'libx264', '-preset', 'fast', '-crf', '22', '-pix_fmt', 'yuv420p'],
  ]
}

/** Repeats a clip without encoding its picture again. */
export const buildLoopArgs = (path: string, plays: number) => [
  ...['-stream_loop', String(plays - 1), '-i', path, '-c:v', 'copy', ...AAC],
]

const TURNS = { 0: [], 90: ['transpose=1'], 180: ['hflip', 'vflip'], 270: ['transpose=2'] }

function pictureFilters(source: Source, { start, end }: Span, edits: PartEdits) {
  const { fps, size, isHdr, colourMark } = source
  const picture = 1 / fps
  const { width, height } = size
  const { x, y } = edits.crop ?? { x: 0, y: 0 }
  const cropped = croppedFrameSize({ ...edits, rotate: 0 }, width, height)
  const output = outputSize(edits, width, height)
  return [
    'settb=AVTB', // what follows would be rounded where the clock ticks once a picture
    `trim=end=${secondsArg(end - 0.49 * picture)}`,
    HOLD_LAST,
    `setpts=(PTS-${secondsArg(start + 0.01 * picture)}/TB)/${edits.speed}`,
    `fps=${fps}:start_time=0`, // begins with the picture that is still shown at the start
    `scale=${width}:${height}`, // for pixels that are not square
    `crop=${cropped.width}:${cropped.height}:iw*${x}:ih*${y}`,
    ...TURNS[edits.rotate],
    ...(edits.flip_h ? ['hflip'] : []),
    ...(edits.flip_v ? ['vflip'] : []),
    `scale=${output.width}:${output.height}`,
    'setsar=1',
    ...(isHdr ? [TONE_MAP] : []),
    // Players guess the colours by the height, which may be another one now.
    ...(colourMark
      ? [`setparams=colorspace=${colourMark}:color_primaries=${colourMark}:color_trc=${colourMark}`]
      : []),
  ]
}

const soundFilters = ({ start, end }: Span, { speed, volume }: PartEdits) => [
  `atrim=${secondsArg(start)}:${secondsArg(end)}`,
  `asetpts=PTS-${secondsArg(start)}/TB`,
  FROM_START,
  ...(speed === 1 ? [] : [atempoChain(speed)]),
  ...(volume === 1 ? [] : [`volume=${rounded(volume, 4)}`]),
  'apad',
]

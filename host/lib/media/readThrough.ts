import { Effect } from 'effect'
import { FfmpegError } from '../errors'
import {
  clockStart,
  hasNoRate,
  mainTracks,
  type ProbedStream,
  type ProbeOutput,
  parseFps,
} from './probeResult'
import { seconds, type Tracks } from './tracks'

/** A part of a file, in seconds. */
export interface Span {
  start: number
  end: number
}

export const WHOLE: Span = { start: 0, end: Number.POSITIVE_INFINITY }

/** When the tracks of a file end, in seconds; null for one that it doesn't have. */
export interface Ends extends Tracks {
  /** When the last of all tracks ends, such as subtitles or a second sound. */
  fileSecs: number
  /** When each picture begins, in seconds; ascending. */
  pictureTimes: number[]
  /** It was trimmed without encoding it again, and still holds pictures that were cut off. */
  hidesPictures: boolean
}

export const UNKNOWN_ENDS: Ends = {
  pictureSecs: null,
  soundSecs: null,
  fileSecs: 0,
  pictureTimes: [],
  hidesPictures: false,
}

/** What a file tells of itself, and what is really in it. */
export interface Inspection extends ProbeOutput {
  read: Ends
}

/** Without covers, and without what FFmpeg can't read. */
const playedTracks = ({ streams = [] }: ProbeOutput) =>
  streams.filter(
    ({ codec_type = '', codec_name, disposition }) =>
      ['video', 'audio', 'subtitle'].includes(codec_type) &&
      codec_name &&
      !disposition?.attached_pic,
  )

/** Has FFmpeg list the packets of a file, with the times at which it would encode them. */
export const packetListArgs = (path: string, probed: ProbeOutput, { start, end }: Span) => [
  ...(start > 0 ? ['-ss', String(start)] : []),
  ...(end < Number.POSITIVE_INFINITY ? ['-t', String(end - start)] : []),
  ...['-i', path, ...playedTracks(probed).flatMap(({ index }) => ['-map', `0:${index}`])],
  ...['-c', 'copy', '-f', 'framecrc', '-'],
]

/** The mark of packets outside the part to which a clip was trimmed. */
const NOT_SHOWN = /, F=0x[4-7]\b/

/** Finds in such a list when the tracks end. */
export class PacketList {
  private units: number[] = []
  private ends: number[] = []
  /** When the pictures of a track begin. */
  private pictures: number[][] = []
  private trimmed = new Set<number>()

  feedLine(line: string) {
    if (line.startsWith('#')) return this.feedHeader(line)

    const [index = 0, decoded = 0, shown = 0, length = 0] = line.split(',', 4).map(Number)
    if (NOT_SHOWN.test(line)) {
      this.trimmed.add(index)
      return
    }
    const unit = this.units[index] ?? 0
    // Some formats tell only when a packet is to be decoded.
    const start = Math.max(decoded, shown)
    this.pictures[index]?.push(start * unit)
    this.ends[index] = Math.max(this.ends[index] ?? 0, (start + length) * unit)
  }

  private feedHeader(line: string) {
    const [, key, track, value] = /^#(\w+) (\d+): (.+)/.exec(line) ?? []
    if (key === 'tb') this.units[Number(track)] = parseFps(value) ?? 0
    if (key === 'media_type' && value === 'video') this.pictures[Number(track)] = []
  }

  endsOf(probed: ProbeOutput, { start }: Span): Ends {
    const tracks = playedTracks(probed)
    const { video, audio } = mainTracks(probed)
    const endOf = (track?: ProbedStream) => {
      const end = track && this.ends[tracks.indexOf(track)]
      return end === undefined ? null : start + end
    }
    const fileSecs = Math.max(0, ...tracks.map((track) => endOf(track) ?? 0))
    const picture = video ? tracks.indexOf(video) : -1
    return {
      pictureSecs: video && hasNoRate(probed) ? fileSecs : endOf(video),
      soundSecs: endOf(audio),
      fileSecs,
      pictureTimes: (this.pictures[picture] ?? [])
        .map((time) => start + time)
        .sort((one, other) => one - other),
      hidesPictures: this.trimmed.has(picture),
    }
  }
}

/** Fails without the track, since FFmpeg itself would only say that a map matches nothing. */
export const having = <Source extends ProbeOutput>(kind: 'video' | 'audio') =>
  Effect.flatMap((source: Source) => {
    const lack = lackOf(source, kind)
    const problem = kind === 'video' ? 'NO_PICTURE' : 'NO_SOUND'
    return lack === null
      ? Effect.succeed(source)
      : Effect.fail(new FfmpegError({ message: lack, problem }))
  })

function lackOf(source: ProbeOutput, kind: 'video' | 'audio') {
  const isThere = mainTracks(source)[kind]?.codec_name !== undefined
  if (kind === 'audio') return isThere ? null : 'The file has no sound'
  // FFmpeg's names for photos, such as "jpeg_pipe"; it would make a video of one picture.
  if (source.format?.format_name?.endsWith('_pipe')) return 'The file is a photo, not a video'
  return isThere ? null : 'The file has no picture'
}

/** Seconds by which a file may be wrong about its own length. */
export const SOURCE_TOLERANCE_SECS = 0.5

/** What is wrong with a file that ends before it should; null when it is whole. */
export function findBreak(probed: ProbeOutput, read: Ends, { end }: Span) {
  for (const [got, told] of toldEnds(probed, read)) {
    const wanted = Math.min(told, end)
    if (got >= wanted - SOURCE_TOLERANCE_SECS) continue
    return `The file ends after ${seconds(got)} instead of ${seconds(wanted)}; it is damaged or incomplete`
  }
  return null
}

/** When something really ends, and when it does by what the file tells. */
function toldEnds(probed: ProbeOutput, read: Ends): [got: number, told: number][] {
  const { format, lengthIsGuessed } = probed
  const name = format?.format_name ?? ''
  // Broadcasts may be cut anywhere, and their clock starts anew where two are joined.
  if (lengthIsGuessed || name.startsWith('mpeg')) return []

  const { video, audio } = mainTracks(probed)
  const told = (track?: ProbedStream) => (track && Number(track.duration ?? format?.duration)) || 0
  if (name.startsWith('mov')) {
    return [
      [read.pictureSecs ?? 0, told(video)],
      [read.soundSecs ?? 0, told(audio)],
    ]
  }
  // FFmpeg corrects the length of an AVI file by its size, but not the number of its pictures.
  const pictures = name === 'avi' && Number(video?.nb_frames) / (parseFps(video?.r_frame_rate) ?? 0)
  const end = Math.max(pictures || 0, told(video), told(audio))
  return [[read.fileSecs, end - clockStart(format)]]
}

import { resolve } from 'node:path'
import { Effect } from 'effect'
import { secondsArg } from '../../lib/media/filters'
import {
  mainTracks,
  type ProbeOutput,
  parseProbeResult,
  secsBeforeClock,
} from '../../lib/media/probeResult'
import { having } from '../../lib/media/readThrough'
import { FROM_START } from '../../lib/media/sound'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { finishedTracks } from '../../services/finishedTracks'

/** Larger than others, but the user hears the first of an hour after two seconds. */
const UNCOMPRESSED = ['-c:a', 'pcm_s16le']
const USUAL_BYTES_PER_SEC = 192_000

/** A file as it is cut: its times are counted from where it begins. */
export const fromStart = (path: string, { format }: ProbeOutput) => [
  ...['-itsoffset', secondsArg(-secsBeforeClock(format)), '-i', resolve(path)],
]

/** Looks at a sound, and says how a copy of it is made. */
export const planSoundCopy = Effect.fnUntraced(function* (path: string) {
  const runner = yield* FfmpegRunner
  const source = yield* runner.look(path).pipe(having('audio'))
  const track = ['-map', `0:${mainTracks(source).audio?.index}`, '-af', FROM_START, ...UNCOMPRESSED]
  const args = [...fromStart(path, source), ...track]
  const { duration_secs } = parseProbeResult(path, source)
  return {
    name: 'copy.wav',
    recipe: args,
    bytes: duration_secs * USUAL_BYTES_PER_SEC,
    isLight: true,
    make: (file: string, taskId: string, tell: (percent: number) => void) =>
      runner.run(taskId, [...args, file], duration_secs * 1e6, ({ percent }) => tell(percent)),
    check: (file: string) => finishedTracks(file, { soundSecs: null }, 0),
  }
})

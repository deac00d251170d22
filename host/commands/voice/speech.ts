import { join } from 'node:path'
import { Effect } from 'effect'
import type { CaptionSegment, SpeechSpan, SttLanguage } from '../../../common/speech'
import { mainTracks, startInFile } from '../../lib/media/probeResult'
import { having, type Span } from '../../lib/media/readThrough'
import { FROM_START } from '../../lib/media/sound'
import { inScratchFolder } from '../../lib/scratch'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { SttSession } from '../../services/SttSession'

const ANALYSED: Span = { start: 0, end: 40 }

/** What is heard at the start of a recording that is to serve as a voice's sample. */
export const analyzeRefAudio = (input: { filePath: string; language: SttLanguage }) =>
  withWav({ name: 'ref', filePath: input.filePath, part: ANALYSED }, (wavPath) =>
    SttSession.use((stt) => stt.analyze(wavPath, input.language)),
  )

interface Listening {
  filePath: string
  part?: SpeechSpan
}

/** The speech of a recording or a video, or of a part of it, as lines of subtitles. */
export const transcribeCaptionSegments = ({ filePath, part }: Listening) =>
  withWav(
    { name: 'cap', filePath, part: part && { start: part.startSec, end: part.endSec } },
    (wavPath) => SttSession.use((stt) => stt.transcribeSegments(wavPath)),
  ).pipe(
    Effect.map(({ segments, ...heard }) => ({
      segments: part ? segments.map(inFile(part)) : segments,
      ...heard,
    })),
  )

/** A line that was heard in a part of a file, with its times in the whole of it. */
const inFile =
  ({ startSec: offset, endSec: last }: SpeechSpan) =>
  (segment: CaptionSegment): CaptionSegment => {
    const later = <Said extends SpeechSpan>(said: Said): Said => ({
      ...said,
      startSec: offset + said.startSec,
      endSec: Math.min(offset + said.endSec, last),
    })
    return { ...later(segment), ...(segment.words && { words: segment.words.map(later) }) }
  }

/** Lends the sound of a file, or of its start, in the form that the recognisers read. */
const withWav = <A, E, R>(
  { name, filePath, part }: { name: string; filePath: string; part?: Span },
  use: (wavPath: string) => Effect.Effect<A, E, R>,
) =>
  inScratchFolder(
    name,
    Effect.fnUntraced(function* (folder) {
      const runner = yield* FfmpegRunner
      const source = yield* runner.inspect(filePath, part).pipe(having('audio'))
      const { audio } = mainTracks(source)
      // Of a broadcast, FFmpeg would let the sound begin at once, since it doesn't read the picture.
      const lateSecs = Math.max(0, startInFile(audio, source.format) - (part?.start ?? 0))
      const atItsTime = `asetpts=PTS-STARTPTS+${lateSecs}/TB`
      const wavPath = join(folder, 'sound.wav')
      const args = [
        ...(part?.start ? ['-ss', String(part.start)] : []),
        ...['-i', filePath, '-map', `0:${audio?.index}`],
        ...(part ? ['-t', String(part.end - part.start)] : []),
        ...['-af', `${atItsTime},${FROM_START}`],
        ...['-ar', '16000', '-ac', '1', wavPath],
      ]
      yield* runner.runSimple(args)
      return yield* use(wavPath)
    }),
  )

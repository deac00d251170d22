import { stat, writeFile } from 'node:fs/promises'
import { dirname, isAbsolute, resolve, toNamespacedPath } from 'node:path'
import { Cache, Context, Effect, Exit, Layer, Semaphore } from 'effect'
import type { FfmpegProgress } from '../../common/media'
import { FfmpegError, problemOf } from '../lib/errors'
import { log } from '../lib/log'
import { TONE_MAP } from '../lib/media/colours'
import { lastStderrLine, tellsOfFilter } from '../lib/media/errorOutput'
import { type ProbeOutput, parseProbeResult, withLengths } from '../lib/media/probeResult'
import { ProgressParser } from '../lib/media/progressParser'
import { quickLook } from '../lib/media/quickLook'
import {
  findBreak,
  PacketList,
  packetListArgs,
  type Span,
  UNKNOWN_ENDS,
  WHOLE,
} from '../lib/media/readThrough'
import { readTracks } from '../lib/media/tracks'
import { type ProgramEnd, type ProgramOptions, runProgram } from '../lib/programs/runProgram'
import { tryIo } from '../lib/tryIo'
import { inFolder, isThere } from '../lib/whileAnswering'
import { FfmpegSidecar } from './FfmpegSidecar'
import { recommendedConcurrency } from './HardwareAccel'

export const FFMPEG_MISSING = 'FFmpeg is not installed yet - finish first-run setup, then retry.'

/**
 * FFmpeg tells only what went wrong, and writes over what a failed attempt has left: it makes its
 * file before it fails.
 */
const COMMON_ARGS = ['-v', 'error', '-y']

/** A whole file of this size is read as fast as FFmpeg starts, and is then known for its other parts. */
const SMALL_BYTES = 100e6

/** Longer ones Windows opens only in a form of their own, such as `\\?\C:\clips`. */
const LONGEST_PLAIN_PATH = 259

/** FFmpeg gives long paths that form itself since version 5.1, but the user may have an older one. */
const openable = (argument: string) =>
  argument.length > LONGEST_PLAIN_PATH && isAbsolute(argument)
    ? toNamespacedPath(argument)
    : argument

const runWithPaths: typeof runProgram = (program, args, options) =>
  runProgram(program, args.map(openable), options)

const fail = (message: string) => Effect.fail(new FfmpegError({ message }))

/**
 * What ended FFmpeg halfway; null when it ended by itself. Windows has no signals: a crash gives a code
 * such as 0xc0000005 there, and a kill the code 1, as a failure does, but of those FFmpeg tells.
 */
function endedBy({ code, signal, stderr }: ProgramEnd) {
  if (process.platform !== 'win32' || code === null) return signal
  if (code >>> 16 === 0xc000) return `0x${code.toString(16)}`
  return code === 1 && stderr === '' ? 'SIGKILL' : null
}

/** FFmpeg may take it for a success when the last of a file finds no room on the disk. */
const hasFailed = ({ code, stderr }: ProgramEnd) =>
  code !== 0 || stderr.includes('No space left on device')

/**
 * FFmpeg for Windows also says "No such file" of one that another program holds, if its name has Vietnamese letters.
 * So whoever is told that looks whether the files are there.
 */
const heldElsewhere = Effect.fnUntraced(function* (message: string, files: string[]) {
  if (files.length === 0 || problemOf({ message }) !== 'FILE_GONE') return undefined
  const areThere = yield* Effect.forEach(files, isThere)
  return areThere.includes(false) ? undefined : 'FILE_IN_USE'
})

/** The files that a run reads, and the folder that it writes to. Those in a list are not known. */
function filesOf(args: string[]) {
  const sources = args.filter((arg, index) => args[index - 1] === '-i' && isAbsolute(arg))
  const isKnown = sources.length > 0 && !args.includes('concat')
  return isKnown ? [...sources, dirname(resolve(args.at(-1) ?? ''))] : []
}

/** Why a run failed. One that was killed, as when the memory is full, has not told it. */
const failWith = Effect.fnUntraced(function* (end: ProgramEnd, args: string[], told = '') {
  const killer = endedBy(end)
  const message = killer ? `FFmpeg was ended by ${killer}` : told + lastStderrLine(end.stderr)
  return yield* new FfmpegError({
    message,
    problem: killer ? 'FFMPEG_ENDED' : yield* heldElsewhere(message, filesOf(args)),
    isOfFilter: killer === null && tellsOfFilter(end.stderr),
  })
})

const installed = (path: string | null) =>
  path === null ? fail(FFMPEG_MISSING) : Effect.succeed(path)

const makeFfmpegRunner = Effect.gen(function* () {
  const programs = yield* FfmpegSidecar

  const encodes = yield* Semaphore.make(recommendedConcurrency())

  /** A hundred clips may be added at once; as many starts in a row hold up the host for seconds. */
  const probes = yield* Semaphore.make(recommendedConcurrency())

  const runFfmpeg = Effect.fnUntraced(function* (args: string[], options?: ProgramOptions) {
    const ffmpeg = yield* installed(programs.ffmpegPath)
    return yield* runWithPaths(ffmpeg, args, options).pipe(
      Effect.catch(({ message }) => fail(`Failed to spawn ffmpeg: ${message}`)),
    )
  })

  /**
   * Remembers what a file told. A clip may be looked at when it is added, and read again for every
   * batch; unless it has changed, the first time counts.
   */
  const once = <A, E>(read: (path: string) => Effect.Effect<A, E>) =>
    Cache.makeWith(({ path }: { path: string; version: string }) => read(path), {
      capacity: 5000,
      timeToLive: (exit) => (Exit.isSuccess(exit) ? Number.POSITIVE_INFINITY : 0),
    }).pipe(
      Effect.map((known) =>
        Effect.fnUntraced(function* (path: string) {
          const file = yield* inFolder(dirname(path), () => stat(path).catch(() => null))
          if (file?.isFile() === false) return yield* fail(`${path} is no file`) // a pipe may never end
          return yield* Cache.get(known, { path, version: `${file?.size} ${file?.mtimeMs}` })
        }),
      ),
    )

  /** All that `ffprobe` tells of a file. Where that isn't its length, or only a guess, the packets tell it. */
  const look = yield* once(
    Effect.fnUntraced(function* (path) {
      const ffprobe = yield* installed(programs.ffprobePath)
      const args = ['-v', 'warning', '-print_format', 'json', '-show_format', '-show_streams']
      // Whole, since a bare name may look like an option or, as in "concat:a|b", like an address.
      const run = runWithPaths(ffprobe, [...args, resolve(path)])
      const { code, stdout, stderr } = yield* probes
        .withPermit(run)
        .pipe(Effect.catch(({ message }) => fail(`Failed to spawn ffprobe: ${message}`)))
      if (code !== 0) {
        log.warn('[ffprobe] failed', path, stderr.trimEnd())
        const message = lastStderrLine(stderr)
        return yield* new FfmpegError({ message, problem: yield* heldElsewhere(message, [path]) })
      }
      const lengthIsGuessed = stderr.includes('Estimating duration from bitrate')
      const probed = yield* Effect.try({
        try: (): ProbeOutput => ({ ...JSON.parse(stdout), lengthIsGuessed }),
        catch: () => new FfmpegError({ message: `Failed to parse ffprobe output for ${path}` }),
      })
      if (probed.format?.duration && !lengthIsGuessed) return probed
      const findTracks = inFolder(dirname(path), () => readTracks(path).catch(() => null))
      const tracks = yield* probes.withPermit(findTracks)
      return tracks ? withLengths(probed, tracks) : probed
    }),
  )

  const readThrough = Effect.fnUntraced(function* (path: string, span: Span) {
    const probed = yield* look(path)
    const packets = new PacketList()
    const args = [...COMMON_ARGS, ...packetListArgs(resolve(path), probed, span)]
    const end = yield* runFfmpeg(args, { onLine: (line) => packets.feedLine(line) })
    if (endedBy(end)) return yield* fail(`FFmpeg was ended while it read ${path}`)
    // FFmpeg can encode some files that it can't copy, such as a broadcast without its first picture.
    if (end.code !== 0) return { ...probed, read: UNKNOWN_ENDS }
    const read = packets.endsOf(probed, span)
    const fault = findBreak(probed, read, span)
    if (fault === null) return { ...probed, read }
    return yield* new FfmpegError({ message: fault, problem: 'DAMAGED' })
  })
  const readWhole = yield* once((path) => readThrough(path, WHOLE))

  return {
    /** Runs `ffmpeg` and tells how far it is, under a task's id; interrupting the effect kills it. */
    run: Effect.fnUntraced(function* (
      taskId: string,
      args: string[],
      totalUs: number | null,
      onProgress: (progress: FfmpegProgress) => void,
    ) {
      log.info('[ffmpeg:run] spawn', taskId, args.join(' '))
      const start = performance.now()
      const parser = new ProgressParser()
      const progressArgs = ['-progress', 'pipe:1', '-nostats']
      const end = yield* runFfmpeg([...COMMON_ARGS, ...progressArgs, ...args], {
        onLine(line) {
          const progress = parser.feedLine(line, taskId, totalUs)
          if (progress) onProgress(progress)
        },
        onStderr: (chunk) => log.info('[ffmpeg:run] stderr', taskId, chunk.trimEnd()),
      })
      const elapsedMs = Math.round(performance.now() - start)
      log.info('[ffmpeg:run] close', taskId, { code: end.code, signal: end.signal, elapsedMs })
      if (hasFailed(end)) return yield* failWith(end, args, `ffmpeg exited with code ${end.code}: `)
    }),

    /** Runs `ffmpeg` without telling how far it is. */
    runSimple: Effect.fnUntraced(function* (args: string[]) {
      const ffmpeg = yield* installed(programs.ffmpegPath)
      const end = yield* runWithPaths(ffmpeg, [...COMMON_ARGS, ...args]).pipe(
        Effect.catch(() => fail(lastStderrLine(''))),
      )
      if (!hasFailed(end)) return
      log.warn('[ffmpeg] failed', args.join(' '), end.signal ?? end.code, end.stderr.trimEnd())
      return yield* failWith(end, args)
    }),

    /** Runs `ffmpeg` for what it writes to its output, and for what it tells. */
    readOutput: Effect.fnUntraced(function* (
      args: string[],
      options: Pick<ProgramOptions, 'onOutput' | 'onStderr'>,
    ) {
      const end = yield* runFfmpeg(args, options)
      if (end.code !== 0) return yield* failWith(end, args)
    }),

    /** Long runs take turns, so that few go on at once in the whole application. */
    inTurn: encodes.withPermit,

    /**
     * Reads a file, or a part of it, to the end: only that tells how long picture and sound last.
     * Fails when the file breaks off, which FFmpeg takes for a usual end.
     */
    inspect: Effect.fnUntraced(function* (path: string, part?: Span) {
      if (!part) return yield* readWhole(path)
      const file = yield* inFolder(dirname(path), () => stat(path).catch(() => null))
      const isSmall = file !== null && file.size < SMALL_BYTES
      const readPart = readThrough(path, part)
      // Where sound and picture pause, a part may look as if the file ended there.
      const [first, other] = isSmall ? [readWhole(path), readPart] : [readPart, readWhole(path)]
      return yield* first.pipe(Effect.catch(() => other))
    }),

    /** All that a file tells of itself, which may be wrong. */
    look,

    /** The same in short, and quickly for usual videos. */
    probe: Effect.fnUntraced(function* (path: string) {
      const known = yield* probes.withPermit(inFolder(dirname(path), () => quickLook(path)))
      return known ?? parseProbeResult(path, yield* look(path))
    }),

    /** The list for `-f concat -safe 0`; an outpoint is the second at which to leave the file. */
    writeConcatList: (paths: string[], listFile: string, outpoints: (number | null)[] = []) =>
      tryIo(() => writeFile(listFile, concatList(paths, outpoints))),
  }
})

function concatList(paths: string[], outpoints: (number | null)[]) {
  return paths
    .map((path, index) => {
      // Only Windows separates with backslashes; elsewhere one belongs to a file's name.
      const slashed = path.startsWith('/') ? path : path.replaceAll('\\', '/')
      const file = `file '${openable(slashed).replaceAll("'", "'\\''")}'`
      const outpoint = outpoints[index]
      return outpoint == null ? file : `${file}\noutpoint ${outpoint.toFixed(3)}`
    })
    .join('\n')
}

/** Starts `ffmpeg` and `ffprobe`; the runs end with the services at the latest. */
export class FfmpegRunner extends Context.Service<
  FfmpegRunner,
  Effect.Success<typeof makeFfmpegRunner>
>()('desktop/FfmpegRunner') {
  static layer = Layer.effect(FfmpegRunner, makeFfmpegRunner)
}

/**
 * Whether the HDR of an input can be brought to what usual screens show. Neither can every FFmpeg do
 * it, nor does every file tell enough of its colours.
 */
export const canToneMap = (input: string[]) =>
  FfmpegRunner.use((runner) =>
    runner.runSimple([...input, '-vf', TONE_MAP, '-frames:v', '1', '-f', 'null', '-']),
  ).pipe(
    Effect.as(true),
    Effect.catch(({ isOfFilter }) => Effect.succeed(!isOfFilter)),
  )

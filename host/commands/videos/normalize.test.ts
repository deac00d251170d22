import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect, Layer } from 'effect'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { NormalizeItem } from '../../../common/videos'
import { standIn } from '../../lib/programs/standIn'
import { EncodedClips } from '../../services/EncodedClips'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { FfmpegSidecar } from '../../services/FfmpegSidecar'
import { HardwareAccel } from '../../services/HardwareAccel'
import { TaskState } from '../../services/TaskState'
import { normalizeBatch } from './normalize'

let dir: string
beforeEach(() => {
  dir = mkdtempSync(join(tmpdir(), 'normalize-'))
  // The expectations name NVENC and CUDA, so macOS is made to pass for Linux, where these can be
  // chosen.
  if (process.platform === 'darwin') vi.spyOn(process, 'platform', 'get').mockReturnValue('linux')
})
afterEach(() => {
  vi.restoreAllMocks()
  rmSync(dir, { recursive: true })
})

type Fault = 'no filters' | 'killed' | 'full disk'

/** Stands in for FFmpeg, but where that only reads a file or listens to it. It notes what it encodes. */
const program = (fault?: Fault) =>
  standIn(
    join(dir, 'ffmpeg'),
    (args, fault) => {
      // The function runs as a program of its own, out of reach of this module's imports, so it
      // fetches its modules itself.
      const { appendFileSync, copyFileSync } = process.getBuiltinModule('node:fs')
      const { spawnSync } = process.getBuiltinModule('node:child_process')
      const run = (program: string, ...args: string[]) =>
        process.exit(spawnSync(program, args, { stdio: 'inherit' }).status ?? 1)
      const has = (option: string) => args.join(' ').includes(option)

      // Reading and listening come before the note below, so only encodes are counted.
      if (has('framecrc') || has('ebur128')) run('ffmpeg', ...args)
      // Success here makes a hardware encoder appear to exist; in the other cases the probe fails.
      if (has('nullsrc')) process.exit(fault === 'no filters' ? 0 : 1) // whether there is an encoder
      appendFileSync(`${__dirname}/runs`, `${args.join(' ')}\n`)
      if (fault === 'killed') process.kill(process.pid, 'SIGKILL')
      if (fault === 'full disk') {
        // The limit stops the output after its first block. Ignoring the signal turns this into a
        // write error that FFmpeg reports itself, instead of being killed by it.
        run('sh', '-c', `trap '' XFSZ; ulimit -f 1; exec ffmpeg "$@"`, 'sh', ...args)
      }
      if (fault !== 'no filters') run('ffmpeg', ...args)
      if (has('-hwaccel') || has('alimiter')) {
        console.error("[AVFilterGraph @ 0x55] No such filter: 'alimiter'")
        process.exit(1)
      }
      // Without hardware decoding and levelling the encode succeeds, with the source copied as its
      // output.
      copyFileSync(args[args.indexOf('-i') + 1] ?? '', args.at(-1) ?? '')
    },
    fault,
  )

/** Normalises a clip with sound, and answers with the result and with what was encoded for it. */
async function normalize(source: string, ffmpegPath: string, needed_secs?: number) {
  // Services are built anew on each call, so a copy from an earlier call can only be found through
  // the folder.
  const services = Layer.mergeAll(
    ...([FfmpegRunner.layer, HardwareAccel.layer, EncodedClips.layer(join(dir, 'kept'))] as const),
  ).pipe(
    Layer.provideMerge(TaskState.layer),
    Layer.provide(Layer.succeed(FfmpegSidecar, { ffmpegPath, ffprobePath: 'ffprobe' })),
  )
  const item: NormalizeItem = {
    id: 'clip',
    input_path: source,
    output_path: join(dir, 'out.mp4'),
    media_type: 'video',
    needed_secs,
  }
  const batch = normalizeBatch('1', [item], () => {})
  const [result] = await Effect.runPromise(Effect.provide(batch, services))
  const runs = readFileSync(join(dir, 'runs'), 'utf8').trim().split('\n')
  return { result, has: (option: string) => runs.map((run) => run.includes(option)) }
}

/**
 * The default of 3 s is just long enough for the sound to be levelled.
 */
function makeSource(secs = 3) {
  const source = join(dir, 'clip.mp4')
  const inputs = [`color=s=16x16:d=${secs}`, `sine=d=${secs}`].flatMap((input) => [
    ...['-f', 'lavfi', '-i', input],
  ])
  execFileSync('ffmpeg', ['-v', 'error', ...inputs, source])
  return source
}

test('a hardware encoder stays in use when it fails at first', async () => {
  const source = makeSource()
  const { result, has } = await normalize(source, program('no filters'))
  expect(result).toMatchObject({ success: true, duration_secs: 3 })
  expect(has('h264_nvenc')).toEqual([true, true, true, true])
  // The four attempts are: both features, decoding without levelling, levelling without decoding,
  // and neither. Only the last succeeds, still with the hardware encoder.
  expect(has('-hwaccel cuda')).toEqual([true, true, false, false])
  expect(has('alimiter')).toEqual([true, false, true, false])
})

/** Windows can't limit how much a program writes. */
const FAULTS: Fault[] = process.platform === 'win32' ? ['killed'] : ['killed', 'full disk']

test.each(FAULTS)(
  'an encoder with the fault "%s" fails, and does not cost the clip its loudness',
  async (fault) => {
    const source = makeSource()
    const failed = await normalize(source, program(fault))
    expect(failed.result?.success).toBe(false)
    const { result, has } = await normalize(source, program())
    expect(result?.error).toBeNull()
    // One note is from the failed call and one from the second. The failure didn't lead to another
    // attempt without levelling, nor did it affect the later call.
    expect(has('alimiter')).toEqual([true, true])
  },
)

test('what is needed of a clip is encoded, unless there is as much already', async () => {
  const source = makeSource(5)
  const made = []
  // The needs of 1.5, 3 and 60 s each cause an encode, the last one ending with the source at 5 s.
  // The need of 2 s is met by the first copy, and the last two by the full one.
  for (const needed of [1.5, 2, 3, 60, undefined, 1]) {
    const { result, has } = await normalize(source, program(), needed)
    made.push([result?.duration_secs, has('alimiter')])
  }
  // The loudness is that of the whole clip, however short its copy is.
  const encoded = (times: number) => Array(times).fill(true)
  expect(made).toEqual([
    [2, encoded(1)],
    [2, encoded(1)],
    [4, encoded(2)],
    [5, encoded(3)],
    [5, encoded(3)],
    [5, encoded(3)],
  ])
})

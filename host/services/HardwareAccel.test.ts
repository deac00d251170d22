import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect, Layer } from 'effect'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { standIn } from '../lib/programs/standIn'
import { isRunning } from '../lib/scratch'
import { FfmpegSidecar } from './FfmpegSidecar'
import { HardwareAccel, recommendedConcurrency } from './HardwareAccel'

let dir: string
beforeEach(() => {
  dir = mkdtempSync(join(tmpdir(), 'hardware-'))
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
  rmSync(dir, { recursive: true })
})

/**
 * Sorted, because the encoders are tried side by side and may add their lines in either order.
 */
const tried = () => readFileSync(join(dir, 'tried'), 'utf8').trim().split('\n').sort()

/** An `ffmpeg` that notes each encoder it is tried with. Some work, and one may hang. */
const detector = (encoders: { working?: string; hanging?: string }) =>
  detectorWith(
    standIn(
      join(dir, 'ffmpeg'),
      (args, { working, hanging }) => {
        const { appendFileSync, writeFileSync } = process.getBuiltinModule('node:fs')
        const encoder = args[args.indexOf('-c:v') + 1]
        appendFileSync(`${__dirname}/tried`, `${encoder}\n`)
        if (encoder !== hanging) process.exit(encoder === working ? 0 : 1)
        // Only a hanging run gets this far, so the file also tells the test that the process is
        // up.
        writeFileSync(`${__dirname}/pid`, `${process.pid}`)
        // Without a pending timer the process would end by itself and there would be nothing to
        // kill.
        setInterval(() => {}, 1e6)
      },
      encoders,
    ),
  )

const detectorWith = (ffmpegPath: string | null) =>
  Effect.runSync(
    HardwareAccel.pipe(
      Effect.provide(HardwareAccel.layer),
      Effect.provide(Layer.succeed(FfmpegSidecar, { ffmpegPath, ffprobePath: null })),
    ),
  ).detectHwEncoder

test('takes the first encoder that works, tried once for all who ask at the same time', async () => {
  const detect = detector({ working: 'h264_qsv' })
  const answers = await Effect.runPromise(Effect.all([detect, detect], { concurrency: 2 }))
  const answer = {
    hw_encoder: 'Qsv',
    encoder_name: 'h264_qsv',
    recommended_concurrency: recommendedConcurrency(),
  }
  expect(answers).toEqual([answer, answer])
  // Two callers but one line per encoder: the run was shared. Both encoders are there because both
  // start before either result is awaited.
  expect(tried()).toEqual(['h264_nvenc', 'h264_qsv'])

  await Effect.runPromise(detect)
  // The answer wasn't kept, so a later call tries both again: 2 + 2 lines.
  expect(tried()).toHaveLength(4)
})

test('a Mac has VideoToolbox or nothing', async () => {
  vi.spyOn(process, 'platform', 'get').mockReturnValue('darwin')
  const answer = await Effect.runPromise(detector({}))
  expect(answer).toMatchObject({ hw_encoder: 'None', encoder_name: 'libx264' })
  expect(tried()).toEqual(['h264_videotoolbox'])
})

test('falls back to software without FFmpeg', async () => {
  expect(await Effect.runPromise(detectorWith(null))).toMatchObject({ encoder_name: 'libx264' })
})

test('an encoder that hangs is given up, and its process killed', async () => {
  const pidFile = join(dir, 'pid')
  // Only `setTimeout` is faked, since the loop below needs a real `setImmediate` to let the
  // process start.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const answer = Effect.runPromise(detector({ hanging: 'h264_nvenc' }))
  while (!existsSync(pidFile)) await new Promise(setImmediate)
  vi.advanceTimersByTime(10_000)
  // The other candidate, `h264_qsv`, exits with 1 here, so software is what remains.
  expect(await answer).toMatchObject({ hw_encoder: 'None' })
  const pid = Number(readFileSync(pidFile, 'utf8'))
  await expect.poll(() => isRunning(pid)).toBe(false)
})

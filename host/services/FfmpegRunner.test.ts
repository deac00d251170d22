/*
 * Tries the runner with the real FFmpeg where lengths and formats matter, and with small programs
 * of its own where the ending, the output or the arguments have to be certain. `start` puts the
 * paths of the programs in the place of `FfmpegSidecar` and notes the runtime, which is disposed
 * of after the test. The small programs run in a process of their own: they get their modules from
 * `process`, and share files with the test through the folder that both know.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect, Fiber, Layer, ManagedRuntime } from 'effect'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { FfmpegProgress } from '../../common/media'
import { ffmpeg, RECORDED_FILM } from '../../tests/support/clips'
import { standIn } from '../lib/programs/standIn'
import { isRunning } from '../lib/scratch'
import { FFMPEG_MISSING, FfmpegRunner } from './FfmpegRunner'
import { FfmpegSidecar } from './FfmpegSidecar'
import { recommendedConcurrency } from './HardwareAccel'

let dir: string
const runtimes: { dispose(): Promise<void> }[] = []
beforeEach(() => {
  dir = mkdtempSync(join(tmpdir(), 'runner-'))
})
afterEach(async () => {
  // `splice` empties the list, so that no runtime is disposed of twice. The folder goes last,
  // since programs that still run may use it.
  await Promise.all(runtimes.splice(0).map((runtime) => runtime.dispose()))
  rmSync(dir, { recursive: true })
})

/**
 * With one path given, the same program answers as `ffmpeg` and as `ffprobe`; null means that
 * neither is installed.
 */
function start(ffmpegPath: string | null, ffprobePath = ffmpegPath) {
  const runtime = ManagedRuntime.make(
    FfmpegRunner.layer.pipe(
      Layer.provide(Layer.succeed(FfmpegSidecar, { ffmpegPath, ffprobePath })),
    ),
  )
  runtimes.push(runtime)
  return { runtime, runner: runtime.runSync(FfmpegRunner) }
}

/** Starts with a program in the place of FFmpeg. */
const startWith = (main: (args: string[]) => unknown) => start(standIn(join(dir, 'program'), main))

const nobody = () => {}

test('encodes a video, tells how far it is, and reads it', async () => {
  const { runtime, runner } = start('ffmpeg', 'ffprobe')
  const file = join(dir, "it's.mp4")
  const records: FfmpegProgress[] = []
  const input = ['-v', 'error', '-f', 'lavfi', '-i', 'testsrc=s=64x32:r=25:d=0.4']
  // The 400,000 microseconds are the 0.4 seconds of the input, against which the percentage is
  // counted.
  await runtime.runPromise(
    runner.run('task', [...input, '-pix_fmt', 'yuv420p', file], 400_000, (r) => records.push(r)),
  )
  expect(records.at(-1)).toMatchObject({ task_id: 'task' })
  expect(records.at(-1)?.percent).toBeGreaterThan(70)

  const info = await runtime.runPromise(runner.probe(file))
  const video = { video_codec: 'h264', width: 64, height: 32, fps: 25, duration_secs: 0.4 }
  expect(info).toMatchObject({ ...video, audio_codec: null })
})

const picture = ['-f', 'lavfi', '-i', 'testsrc=s=16x16:r=30:d=1']
/** FFmpeg would guess its length by the first part, which takes hardly any room. */
const sound = ['-f', 'lavfi', '-i', "aevalsrc='gt(t,1)*random(0)':s=44100:d=3"]
/**
 * Written as a live stream, the file gets no length in its header and no index.
 */
const noIndex = ['-c:v', 'libvpx', '-c:a', 'libopus', '-live', '1']
/**
 * The quality setting lets the bitrate vary, and without the Xing header nothing in the file says
 * how many frames follow, so a length worked out from the bitrate would be wrong.
 */
const mp3 = ['-c:a', 'libmp3lame', '-q:a', '2', '-write_xing', '0']

// Without arguments the recorded film is read. `secs` is the length of the whole, and
// `pictureSecs` is left out where no moving picture exists: a cover does not count as one. The
// late clock starts at 5 seconds, and yet the length must be 3, not 8.
test.each<[string, string[] | null, secs: number, pictureSecs?: number]>([
  ['recorded in a browser', null, 2.44, 2.44],
  ['sound goes on.webm', [...picture, ...sound, ...noIndex], 3, 1],
  ['late clock.mkv', [...picture, ...sound, ...noIndex, '-output_ts_offset', '5'], 3, 1],
  ['voice.aac', sound, 3],
  ['voice.mp3', [...sound, ...mp3], 3],
  ['with a cover.mp3', [...sound, ...picture, ...mp3, '-frames:v', '1'], 3],
])('knows how long a file is that does not tell it: %s', async (name, args, secs, pictureSecs) => {
  const { runtime, runner } = start('ffmpeg', 'ffprobe')
  const file = args ? join(dir, name) : RECORDED_FILM
  if (args) await ffmpeg(...args, file)
  // The second number is a count of decimal places: the difference must stay below half of 10 to
  // the power of -0.7, which is 0.0998.
  const near = (length: number) => expect.closeTo(length, 0.7) // within a tenth
  expect(await runtime.runPromise(runner.probe(file))).toMatchObject({
    duration_secs: near(secs),
    picture_secs: pictureSecs && near(pictureSecs),
  })
  const { read } = await runtime.runPromise(runner.inspect(file))
  expect(read.pictureSecs).toEqual(pictureSecs ? near(pictureSecs) : null)
})

test('an interrupted run ends FFmpeg, and tells nothing more', async () => {
  const { runtime, runner } = startWith((args) => {
    // Each write starts the next one once it is through, so this program never ends by itself.
    // With `next` it writes nothing and ends at once.
    const tell = () => process.stdout.write('progress=continue\n', tell)
    if (!args.includes('next')) tell()
  })
  let told = 0
  const run = runtime.runFork(runner.run('task', [], null, () => told++))
  await expect.poll(() => told).toBeGreaterThan(0)
  await runtime.runPromise(Fiber.interrupt(run))
  const toldUntilEnd = told
  await runtime.runPromise(runner.run('task', ['next'], null, nobody)) // meanwhile it would tell more
  expect(told).toBe(toldUntilEnd)
})

/** How a program ends, and what it has told of that. */
type End = [codeOrSignal: number | 'SIGKILL', told: string]

/** The first is that of a crash. The other is FFmpeg's own, for a full disk, and is as high as those. */
const WINDOWS_ENDS: [...End, string][] = [
  [0xc0000005 | 0, 'a clip', 'FFmpeg was ended by 0xc0000005'],
  [-28, 'Disk full', 'ffmpeg exited with code 4294967268: Disk full'],
]

// Exit code 0 counts as a failure too when FFmpeg complains of a full disk. On Windows -28 comes
// back as 2^32 - 28 = 4294967268; its upper half is 0xffff and not 0xc000, so it is taken for
// FFmpeg's own code and not for a crash.
test.each([
  [8, 'No such filter', 'ffmpeg exited with code 8: No such filter'],
  [2, '', 'ffmpeg exited with code 2: unknown error'],
  [
    0,
    'Error closing file: No space left on device',
    'ffmpeg exited with code 0: No space left on device',
  ],
  ['SIGKILL', '', 'FFmpeg was ended by SIGKILL'],
  ...(process.platform === 'win32' ? WINDOWS_ENDS : []),
] as [...End, string][])('a run that fails says why: %s %s', async (how, told, message) => {
  const fail = (_: string[], [how, told]: End) => {
    process.stderr.write(told)
    // On Windows this gives the code 1 with nothing told, which the runner reads as a kill.
    if (how === 'SIGKILL') process.kill(process.pid, how)
    else process.exit(how)
  }
  const { runtime, runner } = start(standIn(join(dir, 'program'), fail, [how, told]))
  const run = runtime.runPromise(runner.run('task', [], null, nobody))
  await expect(run).rejects.toMatchObject({ _tag: 'FfmpegError', message })
})

test('a file that another program holds is in use, and not gone, whatever FFmpeg says', async () => {
  const { runtime, runner } = startWith(() => {
    process.stderr.write('Áo.mp4: No such file or directory')
    process.exit(1)
  })
  const [held, gone] = ['Áo.mp4', 'gone.mp4'].map((name) => join(dir, name)) as [string, string]
  writeFileSync(held, '')
  // The message is the same for all five, so the answers come from looking at the disk. In the
  // last one the input is there, but the folder for the output is not, which also counts as gone.
  const reasons = [
    runner.look(held),
    runner.look(gone),
    runner.runSimple(['-i', held, join(dir, 'new.mp4')]),
    runner.runSimple(['-i', held, '-i', gone, join(dir, 'new.mp4')]),
    runner.runSimple(['-i', held, join(dir, 'nowhere', 'new.mp4')]),
  ].map((work) => runtime.runPromise(Effect.flip<unknown, unknown, never>(work)))
  const expected = ['FILE_IN_USE', 'FILE_GONE', 'FILE_IN_USE', 'FILE_GONE', 'FILE_GONE']
  expect(await Promise.all(reasons)).toMatchObject(expected.map((reason) => ({ reason })))
})

test('a program that can not be started is a failure like others', async () => {
  const { runtime, runner } = start(dir)
  const run = runtime.runPromise(runner.run('task', [], null, nobody))
  // A folder can't be run, but the system's error code for that differs between platforms, so only
  // its first letter is compared.
  await expect(run).rejects.toThrow(`Failed to spawn ffmpeg: spawn ${dir} E`)
  // Node throws at a null character in an argument before any process exists; that has to arrive
  // as the same kind of failure.
  const noPath = runtime.runPromise(runner.probe('a\0.mp4'))
  await expect(noPath).rejects.toThrow('Failed to spawn ffprobe: ')
})

test('without FFmpeg every operation says so', async () => {
  const { runtime, runner } = start(null)
  const errors = await runtime.runPromise(
    Effect.all([
      Effect.flip(runner.run('task', [], null, nobody)),
      Effect.flip(runner.runSimple([])),
      Effect.flip(runner.probe('a.mp4')),
    ]),
  )
  expect(errors.map(({ message }) => message)).toEqual(Array(3).fill(FFMPEG_MISSING))
})

test('takes no file name for an option', async () => {
  const { runtime, runner } = start('ffmpeg', 'ffprobe')
  // Taken as an option, this would print the version and succeed. The runner makes a full path of
  // it, so `ffprobe` looks for a file.
  const probe = runtime.runPromise(runner.probe('-version'))
  await expect(probe).rejects.toThrow('No such file or directory')
})

test('refuses probe output that it can not read', async () => {
  // The program ends with code 0, so it is the parsing that fails here and not the run.
  const { runtime, runner } = startWith(() => console.log('N/A'))
  const probe = runtime.runPromise(runner.probe('a.mp4'))
  await expect(probe).rejects.toThrow('Failed to parse ffprobe output for a.mp4')
})

test('no program outlives the services', async () => {
  const pidFile = join(dir, 'pid')
  const { runtime, runner } = startWith(() => {
    process.getBuiltinModule('node:fs').writeFileSync(`${__dirname}/pid`, `${process.pid}`)
    setInterval(() => {}, 1e6)
  })
  // As an exit, the interrupted run is a plain value, and waiting for it below does not throw.
  const run = runtime.runPromiseExit(runner.runSimple([]))
  let pid = 0
  while (pid === 0) {
    await new Promise(setImmediate)
    // An empty text gives the number 0, so the loop goes on until the id has been written.
    if (existsSync(pidFile)) pid = Number(readFileSync(pidFile, 'utf8')) // empty at first
  }
  await runtime.dispose()
  await run
  await expect.poll(() => isRunning(pid)).toBe(false)
})

test('writes the list of files to be joined', async () => {
  const { runtime, runner } = start(null)
  const listFile = join(dir, 'list.txt')
  // The first path gets slashes, and its quote is closed, escaped and opened again. The last
  // starts with a slash, so its backslash is part of the name and stays. It has no outpoint in the
  // list, which counts like null.
  const paths = ["C:\\clips\\it's.mp4", '/clips/ü.mp4', '/clips/50%\\done.mp4']
  await runtime.runPromise(runner.writeConcatList(paths, listFile, [2.5, null]))
  expect(readFileSync(listFile, 'utf8')).toBe(
    "file 'C:/clips/it'\\''s.mp4'\noutpoint 2.500\nfile '/clips/ü.mp4'\nfile '/clips/50%\\done.mp4'",
  )
  const nowhere = runtime.runPromise(runner.writeConcatList(paths, join(dir, 'no/list.txt')))
  await expect(nowhere).rejects.toMatchObject({ _tag: 'IoError' })
})

test.runIf(process.platform === 'win32')(
  'FFmpeg gets long paths in the one form that Windows always opens',
  async () => {
    const { runtime, runner } = startWith((args) => {
      // What the program got as its last argument comes back in the error message, where it can be
      // compared.
      process.stderr.write(`${args.at(-1)}`)
      process.exit(1)
    })
    // 9 characters of folder, 250 of name and 4 of ending make 263, more than the 259 that Windows
    // opens in the plain form.
    const clip = `C:\\clips\\${'x'.repeat(250)}.mp4`
    const run = runtime.runPromise(runner.runSimple(['-i', clip]))
    await expect(run).rejects.toThrow(`\\\\?\\${clip}`)

    const listFile = join(dir, 'list.txt')
    await runtime.runPromise(runner.writeConcatList([clip], listFile))
    expect(readFileSync(listFile, 'utf8')).toBe(`file '\\\\?\\${clip}'`)
  },
)

test('looks at a file once, unless that failed or the file has changed', async () => {
  const file = join(dir, 'clip.mp4')
  writeFileSync(file, 'first')
  const { runtime, runner } = startWith(() => {
    const { appendFileSync, existsSync } = process.getBuiltinModule('node:fs')
    appendFileSync(`${__dirname}/runs`, 'run ')
    if (existsSync(`${__dirname}/ready`)) console.log('{}')
    else process.exit(1)
  })
  await expect(runtime.runPromise(runner.probe(file))).rejects.toThrow('unknown error')
  writeFileSync(join(dir, 'ready'), '')
  // The failed run was not remembered, so `first` takes a second one. `second` has 6 bytes instead
  // of 5, which makes it another version and takes the third. The repeated calls add none.
  for (const content of ['first', 'second']) {
    writeFileSync(file, content)
    await runtime.runPromise(runner.probe(file))
    await runtime.runPromise(runner.probe(file))
  }
  expect(readFileSync(join(dir, 'runs'), 'utf8')).toBe('run '.repeat(3))
})

test('a reading that is cut short tells no length', async () => {
  const { runtime, runner } = startWith((args) => {
    const streams = [{ index: 0, codec_type: 'video', codec_name: 'h264' }]
    // Asked as `ffprobe`, the program names a video stream without a length; asked as `ffmpeg`, it
    // lists packets.
    if (!args.includes('framecrc')) return console.log(JSON.stringify({ streams }))
    const packet = '#tb 0: 1/30\n0, 0, 0, 1, 9, 0x0\n'
    // The kill waits until the packet is written. One packet would be enough to work out a length,
    // so the runner has to look at how the program ended first.
    process.stdout.write(packet, () => process.kill(process.pid, 'SIGKILL'))
  })
  const inspection = runtime.runPromise(runner.inspect('clip.mp4'))
  await expect(inspection).rejects.toMatchObject({ _tag: 'FfmpegError' })
})

test('many files looked at together start few programs at a time', async () => {
  const { runtime, runner } = startWith(() => console.log('{}'))
  // Every file has a name of its own, since calls for the same one would share a single run.
  const files = Array.from({ length: 8 }, (_, index) => runner.probe(join(dir, `${index}.mp4`)))
  let most = 0
  const watch = setInterval(() => {
    // Node lists a `ProcessWrap` for each child process that is still running.
    const running = process.getActiveResourcesInfo().filter((name) => name === 'ProcessWrap')
    most = Math.max(most, running.length)
  })
  // Nothing limits the calls here, so the limit that is measured is the runner's own.
  await runtime.runPromise(Effect.all(files, { concurrency: 'unbounded' }))
  clearInterval(watch)
  expect(most).toBeLessThanOrEqual(recommendedConcurrency())
})

/*
 * Renders videos with real FFmpeg runs through the application's channels and examines the results
 * picture by picture. Each picture carries a number and most clips hold a click, so `watch` can
 * tell exactly what was joined and when it is seen or heard. `makeClips` prepares the clips once,
 * `makeSpec` describes a video and `render` asks for a batch of them. The later tests are about
 * failing and cancelling: they list the folder before and after, so a test that leaves a stray
 * file behind fails. All of them share one project, so every video needs a name of its own.
 */
import { execFile } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join, relative } from 'node:path'
import { promisify } from 'node:util'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { ChannelArgs } from '../common/channels'
import type { ClipItem, ComboSpec } from '../common/videos'
import { recommendedConcurrency } from '../host/services/HardwareAccel'
import {
  click,
  ffmpeg,
  numberedPictures,
  PICTURES,
  pictureNumbers,
  watch,
  x264,
} from './support/clips'
import { startWithProject } from './support/project'

let app: Awaited<ReturnType<typeof startWithProject>>
beforeAll(async () => {
  app = await startWithProject()
  await makeClips()
})
afterAll(() => app.stop())

/**
 * Clips whose pictures can be told from each other. Two are as large as videos are to be, but can't
 * be joined as they are: with their pictures stored out of order, and some before the start that are
 * not shown.
 */
async function makeClips() {
  // At 30 pictures a second, 25 pictures last about 0.83 seconds.
  const secs = PICTURES / 30
  // Without adaptive placement x264 uses B-frames wherever it may, and these are stored in another
  // order than they are shown.
  const outOfOrder = ['-preset', 'veryfast', '-x264-params', 'b-adapt=0']
  // `neighbor` repeats pixels instead of blending them, so the numbers stay readable when
  // enlarged.
  const fullSize = ['-vf', 'scale=1080:1920:flags=neighbor,setsar=1', ...x264, ...outOfOrder]
  // 300 pictures at one a second are five minutes. It goes straight to the normalized clips and is
  // not among those normalized below.
  const minutes = app.normalized('minutes.mp4')
  await Promise.all([
    ffmpeg(...numberedPictures(0), ...click(secs), ...x264, app.source('small.mp4')),
    ffmpeg(...numberedPictures(PICTURES), ...click(secs), ...fullSize, app.source('full.mp4')),
    ffmpeg(...click(0.7), app.source('voice.wav')),
    ffmpeg(...numberedPictures(0, { fps: '1', pictures: 300 }), ...click(300), ...x264, minutes),
  ])
  // Copying can't begin between key pictures, so the ten before the start are kept in the file and
  // marked as not shown. This needs the finished `full.mp4`, hence after the others.
  const trim = ['-ss', String(10 / 30), '-i', app.source('full.mp4'), '-c', 'copy']
  await ffmpeg(...trim, app.source('trimmed.mp4'))
  await app.normalize(['small.mp4', 'full.mp4', 'trimmed.mp4', 'voice.wav'])
}

/** Within eleven milliseconds: sounds that aren't encoded anew begin with a packet. */
const HALF_A_PACKET = 1.66

/** Within five milliseconds. */
const near = (secs: number): number => expect.closeTo(secs, 2)

/**
 * With 25 pictures in a clip, `small.mp4` shows 0 to 24, `full.mp4` 25 to 49 and `trimmed.mp4` 35
 * to 49, so a wrong picture at a join gives itself away.
 */
const numbersOf = {
  'small.mp4': range(0, PICTURES),
  'full.mp4': range(PICTURES, 2 * PICTURES),
  'trimmed.mp4': range(PICTURES + 10, 2 * PICTURES),
}
type JoinedClip = keyof typeof numbersOf

/**
 * The end is not included: `range(35, 50)` ends with 49, and equal bounds give an empty list. As a
 * function declaration it can already be used by the constant above.
 */
function range(from: number, to: number) {
  return Array.from({ length: to - from }, (_, index) => from + index)
}

/**
 * `more` comes last and so can replace any of the defaults, such as the file name.
 */
const makeSpec = (id: string, clips: string[], more: Partial<ComboSpec> = {}): ComboSpec => ({
  id,
  audio_segments: [],
  video_segments: clips.map(app.normalized),
  output_name: `${id}.mp4`,
  signature: id,
  ...more,
})

const video = (id: string) => join(app.projectDir, 'videos', `${id}.mp4`)

const render = (
  specs: ComboSpec[],
  more: Partial<ChannelArgs<'generate_batch'>[0]> = { voiceAudio: false },
) => {
  const { projectDir } = app
  return app.invoke('generate_batch', {
    batchId: randomUUID(),
    specs,
    projectDir,
    outputDir: join(projectDir, 'videos'),
    ...more,
  })
}

test('every join is clean: no picture is lost, doubled or late, and the sound stays in step', async () => {
  // The outpoint is in seconds, and null stands for the whole clip. 0.5 seconds are 15 pictures;
  // 0.31 would be 9.3, of which 9 are shown.
  const section: [JoinedClip, outpoint: number | null, pictures: number][] = [
    ['small.mp4', null, 25],
    ['full.mp4', 0.31, 9],
    ['trimmed.mp4', null, 15],
    ['small.mp4', 0.5, 15],
    ['full.mp4', null, 25],
  ]
  // Four rounds of 89 pictures make 356 in 20 clips, enough for a small error at each join to add
  // up and show.
  const joined = [...section, ...section, ...section, ...section]
  const clips = joined.map(([clip]) => clip)
  const video_outpoints = joined.map(([, outpoint]) => outpoint)
  const spec = makeSpec('joined', clips, { video_outpoints })
  const results = await render([spec], { voiceAudio: false, keepAudio: true })
  expect(results).toMatchObject([{ success: true, output_path: video('joined') }])

  const numbers: number[] = []
  const clicks: number[] = []
  for (const [clip, , pictures] of joined) {
    // The click comes 0.1 seconds into a clip, which `trimmed.mp4` no longer has, as it starts at
    // 0.33. The numbers so far tell where the clip begins, so this must come before they are
    // extended: the second clip starts at 25 / 30 and clicks at about 0.93.
    if (clip !== 'trimmed.mp4') clicks.push(numbers.length / 30 + 0.1)
    numbers.push(...numbersOf[clip].slice(0, pictures))
  }
  const times = numbers.map((_, index) => expect.closeTo(index / 30, 3))
  const heard = clicks.map((at) => expect.closeTo(at, HALF_A_PACKET))
  expect(await watch(video('joined'))).toEqual({ numbers, times, clicks: heard })

  // Some players know only the header at the start of the file, and none between the clips.
  const oneHeader = app.source('one header.mp4')
  // Types 7 and 8 are H.264's parameter sets. With them removed from the stream, the decoder has
  // just those in the file's header.
  const headersBetween = ['-bsf:v', 'filter_units=remove_types=7-8']
  await ffmpeg('-i', video('joined'), '-an', '-c:v', 'copy', ...headersBetween, oneHeader)
  expect(await pictureNumbers(oneHeader)).toEqual(numbers)
})

test('a clip with a header of its own plays between the others', async () => {
  const other = ['-vf', 'scale=1080:1920:flags=neighbor,setsar=1', ...x264, '-profile:v', 'main']
  const pictures = numberedPictures(PICTURES)
  const clip = app.normalized('other.mp4')
  // Another profile, other reference pictures and no B-frames give it parameter sets unlike those
  // of its neighbours. It is written straight to the normalized clips, so it is joined as it is.
  await ffmpeg(...pictures, ...click(PICTURES / 30), ...other, '-refs', '3', '-bf', '0', clip)
  await render([makeSpec('mixed', ['small.mp4', 'other.mp4', 'small.mp4'])])
  const numbers = [...range(0, 2 * PICTURES), ...range(0, PICTURES)]
  expect(await pictureNumbers(video('mixed'))).toEqual(numbers)
})

test('planned videos change section with their voice-overs, end with the last, and differ from those before', async () => {
  // Several items for one and the same file, told apart by their ids alone. This allows different
  // combinations whose pictures are nevertheless known.
  const pool = (name: string, count: number, duration: number): ClipItem[] =>
    range(0, count).map((index) => {
      const id = `${index}`
      return { id, originalPath: id, fileName: id, duration, normalizedPath: app.normalized(name) }
    })
  const clips = pool('small.mp4', 5, PICTURES / 30)
  const voices = pool('voice.wav', 1, 0.7)
  const planVideos = () =>
    app.invoke('generate_combo_specs', {
      projectDir: app.projectDir,
      clips: {
        vOpen: clips,
        vBody: clips,
        vEnd: clips,
        aOpen: voices,
        aBody: voices,
        aEnd: voices,
      },
      count: 2,
      tolerance: 0.1,
    })
  const { specs } = await planVideos()
  const progress = app.collect('ffmpeg:batch-progress')
  const results = await render(specs, { keepAudio: true, sourceVolume: 0 })
  const paths = results.map(({ output_path }) => output_path)
  expect(progress.map(({ completed }) => completed)).toEqual([1, 2])

  // Each section lasts as long as its voice-over: 0.7 seconds are 21 of the 25 pictures, and the
  // voices click at 0.1, 0.8 and 1.5.
  const section = numbersOf['small.mp4'].slice(0, 0.7 * 30)
  const numbers = [...section, ...section, ...section]
  const limiterDelay = 0.005
  const clicks = [0.1, 0.8, 1.5].map((at) => near(at + limiterDelay))
  expect(await watch(paths[0] as string)).toMatchObject({ numbers, clicks })

  const made = specs.map(({ signature }) => signature)
  // Planned after the first videos are made, so that their combinations count as used.
  const next = await planVideos()
  expect(next).toMatchObject({ pair_count: 2, repeated_count: 0 })
  expect(next.specs.filter(({ signature }) => made.includes(signature))).toEqual([])

  // Without the clips' own sound the limiter's delay is gone, but the looser tolerance of sound
  // that isn't encoded anew applies.
  const [alone] = await render(next.specs, { keepAudio: false })
  const heard = [0.1, 0.8, 1.5].map((at) => expect.closeTo(at, HALF_A_PACKET))
  expect(await watch(alone?.output_path ?? '')).toMatchObject({ numbers, clicks: heard })
})

test('a batch replaces neither a file of the user nor a video of another batch', async () => {
  await writeFile(video('video_70'), "the user's")
  const specs = ['video_70', 'video_71'].map((id) => makeSpec(id, ['small.mp4']))
  // Both batches ask for the same names at the same time. Since 70 is taken by the user's file,
  // the four videos get 71 to 74; which batch gets which is open, hence the sorting.
  const results = (await Promise.all([render(specs), render(specs)])).flat()
  const paths = results.map(({ output_path }) => output_path).sort()
  expect(paths).toEqual([71, 72, 73, 74].map((number) => video(`video_${number}`)))
  for (const path of paths) expect(await pictureNumbers(path)).toHaveLength(PICTURES)
  expect(await readFile(video('video_70'), 'utf8')).toBe("the user's")
})

/** The project's files, and what lies beside it. */
const allFiles = async () =>
  (await readdir(app.folder, { recursive: true }))
    .filter((path) => !path.startsWith('user data'))
    .sort()

test('a video that fails stops no other, and nothing outside the project is touched', async () => {
  const before = await allFiles()
  const good = ['small.mp4', 'small.mp4']
  // Both the id and the file name are tried with paths that lead elsewhere, with slashes of either
  // kind; the first one merely lacks a clip.
  const bad = [
    makeSpec('gap', ['small.mp4', 'missing.mp4', 'small.mp4']),
    makeSpec('../../../videos', good, { output_name: 'a.mp4' }),
    makeSpec('a\\..\\b', good, { output_name: 'b.mp4' }),
    makeSpec('outside', good, { output_name: '../outside.mp4' }),
    makeSpec('folder', good, { output_name: '..' }),
  ]
  const progress = app.collect('ffmpeg:batch-progress')
  const results = await render([makeSpec('first', good), ...bad, makeSpec('last', good)], {})
  const refused = expect.stringMatching(/^InvalidInputError: "/)
  expect(results.map(({ task_id, error }) => [task_id, error])).toEqual([
    ['first', null],
    ['gap', `FfmpegError: ${app.normalized('missing.mp4')} could not be read`],
    ...bad.slice(1).map(({ id }) => [id, refused]),
    ['last', null],
  ])
  // One for each video, failed ones included: the first, five bad ones and the last.
  expect(progress).toHaveLength(7)
  const made = ['first', 'last'].map((id) => relative(app.folder, video(id)))
  expect(await allFiles()).toEqual([...before, ...made].sort())

  // A folder can't be created beneath a file, so here every video fails, yet the call still
  // answers with a result for each.
  const outputDir = join(app.source('small.mp4'), 'videos')
  const nowhere = await render([makeSpec('x', good), makeSpec('y', good)], { outputDir })
  expect(nowhere).toMatchObject([
    { task_id: 'x', success: false },
    { task_id: 'y', success: false },
  ])
  const elsewhere = await render([makeSpec('x', good)], { projectDir: app.folder })
  expect(elsewhere).toMatchObject([{ error: expect.stringMatching('not registered') }])
  expect(await allFiles()).toEqual([...before, ...made].sort())
  expect(await app.invoke('app:isBusy')).toBe(false)
})

/** Takes hours to render: a week's sound is to be encoded. */
const endlessSpec = (id: string) => makeSpec(id, Array(2000).fill('minutes.mp4'))
const withSound = { voiceAudio: false, keepAudio: true }

/** The FFmpeg runs that work in the project: their process ids and commands. */
async function ffmpegRuns() {
  const { stdout } = await promisify(execFile)('ps', ['-eo', 'pid,args'])
  const lines = stdout.split('\n')
  // Looking for the project's folder in the command leaves out FFmpeg runs that belong to
  // something else.
  return lines.filter((line) => line.includes('ffmpeg') && line.includes(app.projectDir))
}

test('cancelling keeps the finished videos and leaves nothing else', async () => {
  const before = await allFiles()
  const running = recommendedConcurrency()
  // Two more than can run at once, so that cancelling meets both videos under way and videos still
  // waiting.
  const endless = range(0, running + 2).map((index) => endlessSpec(`endless ${index}`))
  const progress = app.collect('ffmpeg:batch-progress')
  const specs = [makeSpec('done', ['small.mp4']), ...endless]
  const results = render(specs, { batchId: 'cancelled', ...withSound })
  // The short video has to be finished and every place taken by an endless one before cancelling;
  // otherwise the numbers below would vary.
  await expect.poll(() => progress).toHaveLength(1)
  await expect.poll(ffmpegRuns).toHaveLength(running)
  await app.invoke('cancel_batch', { batchId: 'cancelled' })

  // Videos that had begun end with `CancelledError`, those still waiting with `cancelled`. None of
  // them counts as progress.
  expect((await results).map(({ error }) => error)).toEqual([
    null,
    ...Array(running).fill('CancelledError'),
    ...Array(2).fill('cancelled'),
  ])
  await expect.poll(ffmpegRuns).toEqual([])
  expect(await allFiles()).toEqual([...before, relative(app.folder, video('done'))].sort())
  expect(progress).toHaveLength(1)
})

test('what is joined without FFmpeg can be cancelled too', async () => {
  const before = await allFiles()
  const progress = app.collect('ffmpeg:progress')
  // 20,000 times 25 pictures are 500,000, more than four and a half hours of video, so there is
  // time to cancel while it is being joined.
  const hours = makeSpec('hours', Array(20_000).fill('small.mp4'))
  const results = render([hours], { batchId: 'joined', voiceAudio: false })
  await expect.poll(() => progress).not.toEqual([])
  await app.invoke('cancel_batch', { batchId: 'joined' })
  expect(await results).toMatchObject([{ error: 'CancelledError' }])
  expect(await allFiles()).toEqual(before)
})

test('a task can be cancelled as soon as it is asked for', async () => {
  const [input_path, output_path] = [app.source('small.mp4'), app.normalized('never.mp4')]
  const input = { input_path, output_path }
  // The second call goes out without waiting for the first, so the cancelling arrives while the
  // task has hardly begun. `true` says that it was found.
  const [result, cancelled] = await Promise.all([
    app.invoke('normalize_video', { taskId: 'at once', input }),
    app.invoke('cancel_task', { taskId: 'at once' }),
  ])
  expect([result.error, cancelled]).toEqual(['CancelledError', true])
  expect(await allFiles()).not.toContain(relative(app.folder, output_path))
})

test('an FFmpeg that is killed takes only its own video with it', async () => {
  const before = await allFiles()
  const results = render([endlessSpec('killed'), makeSpec('unharmed', ['small.mp4'])], withSound)
  const killed = async () => (await ffmpegRuns()).filter((run) => run.includes('task_killed'))
  await expect.poll(killed).toHaveLength(1)
  const [run = ''] = await killed()
  // `ps` may pad the id with spaces; `parseInt` skips these and stops at the first character that
  // is no digit.
  process.kill(Number.parseInt(run, 10), 'SIGKILL')
  const failure = 'FfmpegError: FFmpeg was ended by SIGKILL'
  expect((await results).map(({ error }) => error)).toEqual([failure, null])
  expect(await allFiles()).toEqual([...before, relative(app.folder, video('unharmed'))].sort())
})

test('the work of a page that has gone ends with it', async () => {
  const before = await allFiles()
  // One picture in ten seconds makes 3600 tiny ones: quickly written, but ten hours long when
  // normalized.
  const tenHours = ['-f', 'lavfi', '-i', 'color=s=16x16:r=0.1:d=36000']
  await ffmpeg(...tenHours, ...x264, app.source('hours.mp4'))
  // Neither call is awaited, and both may be rejected when their page goes, which must not fail
  // the test.
  render([endlessSpec('orphan')], withSound).catch(() => {})
  app.normalize(['hours.mp4']).catch(() => {})
  // One run renders and one normalizes, unless there is room for just one at a time.
  await expect.poll(ffmpegRuns).toHaveLength(Math.min(2, recommendedConcurrency()))
  await app.reload()
  await expect.poll(ffmpegRuns).toEqual([])
  await expect.poll(() => app.invoke('app:isBusy')).toBe(false)
  // The long clip was made after the first listing, so it is the one file that may be new.
  expect(await allFiles()).toEqual([...before, 'hours.mp4'].sort())
})

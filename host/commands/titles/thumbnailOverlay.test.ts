/*
 * Runs whole renders with a real FFmpeg on small films, while the browser's part is played by
 * `capture`, which hands over a ready picture. `render` fills in usual input for whatever a test
 * leaves out, and `middleOf` reads colours back from the finished video. Tests share the films,
 * the folder and one runtime; before each of them the temporary folder is emptied and `capture` is
 * reset. Failures and cancelling are judged by the answer and by the files left behind.
 */
import type { ChildProcess } from 'node:child_process'
import { subscribe, unsubscribe } from 'node:diagnostics_channel'
import { mkdir, mkdtemp, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Layer, ManagedRuntime } from 'effect'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { FfmpegProgress } from '../../../common/media'
import type { OverlayRenderInput } from '../../../common/titles'
import {
  click,
  clickTimes,
  drawPng,
  ffmpeg,
  makeChangingFilm,
  RECORDED_FILM,
  x264,
} from '../../../tests/support/clips'
import { installedFfmpeg } from '../../../tests/support/installedFfmpeg'
import { NoBrowserError } from '../../lib/errors'
import { readTracks } from '../../lib/media/tracks'
import type { Capture } from '../../overlay/rememberPictures'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { TaskState } from '../../services/TaskState'
import { renderThumbnailOverlay } from './thumbnailOverlay'

/**
 * One runtime for all calls: `cancel` reaches a running render only because both use the same
 * `TaskState`.
 */
const runtime = ManagedRuntime.make(
  Layer.merge(FfmpegRunner.layer, TaskState.layer).pipe(Layer.provide(installedFfmpeg)),
)

let title: Buffer
let line: Buffer
const capture = vi.fn<Capture>()
const trash = vi.fn(async (_path: string) => {})
let dir: string
const file = (name: string) => join(dir, name)

beforeAll(async () => {
  // Accents, spaces, a quote, a percent sign and a comma are in every path below, so a path that
  // is put unquoted into a filter or a pattern would fail here.
  dir = await mkdtemp(join(tmpdir(), "tiêu đề 'mới' 100%, "))
  // Set after `mkdtemp`, which would otherwise look for a folder that `beforeEach` has yet to
  // make. Temporary files then land where the tests can list what is left.
  vi.stubEnv('TMPDIR', file('temporary'))
  title = await drawPng('color=red:s=1080x1920,format=rgba')
  line = await drawPng('color=lime:s=80x40,format=rgba')
  await ffmpeg(
    ...['-f', 'lavfi', '-i', 'color=0xd04080:s=54x96:r=10:d=1.5', ...click(1), ...x264],
    file('-video.mp4'),
  )
  // Long enough that rendering is still going on when a test cancels it or kills FFmpeg.
  await ffmpeg('-f', 'lavfi', '-i', 'color=gray:s=54x96:r=10:d=60', ...x264, file('long.mp4'))
})
beforeEach(async () => {
  await rm(file('temporary'), { recursive: true, force: true })
  await mkdir(file('temporary'))
  // The reset also clears the count of calls, which some tests check.
  capture.mockReset().mockImplementation(async () => titlePicture(false))
})
afterAll(async () => {
  vi.unstubAllEnvs()
  await runtime.dispose()
  await rm(dir, { recursive: true })
})

const titlePicture = (blank: boolean) => ({
  png: title,
  blank,
  x: 0,
  y: 0,
  width: 1080,
  height: 1920,
})

const encode = (config: unknown) => Buffer.from(JSON.stringify(config)).toString('base64')

const render = (input: Partial<OverlayRenderInput>, onProgress = (_: FfmpegProgress) => {}) =>
  runtime.runPromise(
    renderThumbnailOverlay(
      'title',
      {
        template_id: 'tiktok-torn',
        config_b64: '',
        input_path: file('-video.mp4'),
        output_path: file('done/titled.mp4'),
        ...input,
      },
      { capture, trash, onProgress },
    ),
  )

const cancel = () => runtime.runPromise(TaskState.useSync((tasks) => tasks.cancelTask('title')))

/** The colours in the middle of a video as players show them, in red, green and blue. */
async function middleOf(path: string) {
  // Takes ten frames a second and of each only the middle column, so that a frame is 1920 pixels
  // of three bytes. The matrix is named because FFmpeg might otherwise assume another one.
  const column = 'fps=10,crop=2:1920:540:0,scale=1:1920:in_color_matrix=bt709,format=rgb24'
  const colours = await ffmpeg('-i', path, '-vf', column, '-f', 'rawvideo', '-')
  return (sec: number, y: number) => {
    // For 1.2 seconds and y 210 this is (12 * 1920 + 210) * 3 = 69750.
    const first = (Math.round(sec * 10) * 1920 + y) * 3
    return [...colours.subarray(first, first + 3)]
  }
}

/**
 * A precision of -1 allows a difference of less than 5, which leaves room for the losses of
 * encoding.
 */
const near = (...parts: number[]) => parts.map((part) => expect.closeTo(part, -1))

test('a title and subtitles are drawn over a video, which keeps its length and its sound', async () => {
  const { output_path, ...end } = await render({
    template_id: 'tiktok-news',
    config_b64: encode({ holdSec: 0.5 }),
    subtitles: [{ png_b64: line.toString('base64'), x: 500, y: 200, start_sec: 0.9, end_sec: 3 }],
  })
  expect(end).toMatchObject({ success: true, error: null })
  // The title first covers the frame in red. By 1.2 seconds it has gone, and the subtitle fills y
  // 200 to 239. Elsewhere the film's own 0xd04080 shows, which is 208, 64, 128.
  const colourAt = await middleOf(output_path)
  expect(colourAt(0.2, 210)).toEqual(near(255, 0, 0))
  expect(colourAt(1.2, 210)).toEqual(near(0, 255, 0))
  // Players read the colours of small videos in another way.
  expect(colourAt(1.2, 960)).toEqual(near(208, 64, 128))
  // The subtitle would last until 3 seconds, but the film ends at 1.5 and must not grow.
  expect(await readTracks(output_path)).toEqual({
    pictureSecs: expect.closeTo(1.5, 2),
    soundSecs: expect.closeTo(1, 1),
  })
  expect(await clickTimes(output_path)).toEqual([expect.closeTo(0.1, 2)])
  expect(await readdir(file('temporary'))).toEqual([])
})

test('a title comes and goes while the last picture of a recording stays', async () => {
  const config_b64 = encode({ startSec: 1.1, holdSec: 0.5 })
  const input = { template_id: 'tiktok-news', config_b64, input_path: RECORDED_FILM }
  const { output_path, ...end } = await render(input)
  expect(end).toMatchObject({ success: true, error: null })
  const colourAt = await middleOf(output_path)
  // Before its start at 1.1 seconds, while it is held, and after it has faded.
  const reds = [1, 1.5, 2.3].map((sec) => (colourAt(sec, 960)[0] ?? 0) > 200)
  expect(reds).toEqual([false, true, false])
})

test.each([
  ['smaller', '64x36', '32x18'],
  ['larger', '32x18', '64x36'],
])('title and subtitles stay when the picture becomes %s', async (_, first, last) => {
  const input_path = file(`${first}.ts`)
  await makeChangingFilm(input_path, first, last)
  const subtitle = { png_b64: line.toString('base64'), x: 500, y: 200, start_sec: 0, end_sec: 1 }
  const config_b64 = encode({ holdSec: 5 })
  const input = { template_id: 'tiktok-news', config_b64, input_path, subtitles: [subtitle] }
  const colourAt = await middleOf((await render(input)).output_path)
  // At y 210 the subtitle lies over the title; at 960 there is the title alone.
  expect([210, 960].map((y) => colourAt(0.8, y))).toEqual([near(0, 255, 0), near(255, 0, 0)])
})

test('a design without anything to show gives the video alone, upright', async () => {
  const layers = [{ kind: 'text', text: '' }]
  const input = { template_id: 'freeform', config_b64: encode({ layers }) }
  const { output_path, ...end } = await render(input)
  expect(end).toMatchObject({ success: true, error: null })
  // With no layers to draw there are no pictures, and `render` reports an empty capture only if
  // there was at least one.
  expect(capture).not.toHaveBeenCalled()
  expect((await middleOf(output_path))(1, 960)).toEqual(near(208, 64, 128))
})

/** Renders over a video of an earlier time, and tells what is left of that. */
async function renderAnew(source: string, onProgress?: () => void) {
  const output_path = file('old/titled.mp4')
  await mkdir(file('old'), { recursive: true })
  await writeFile(output_path, 'old')
  // Really moves the file, so that the old name is free afterwards, as with a true trash. The next
  // `beforeEach` removes it.
  trash.mockImplementation(async (path) => rename(path, file('temporary/trashed')))
  const { error, problem } = await render({ input_path: file(source), output_path }, onProgress)
  // Reading throws if there is no video at all, so a lost one can't pass for a new one.
  const isOld = (await readFile(output_path)).equals(Buffer.from('old'))
  return { error, problem, isOld, files: await readdir(file('old')) }
}

/**
 * The list of files matters as much as the content: a half-written video beside the old one would
 * show up in it.
 */
const UNCHANGED = { isOld: true, files: ['titled.mp4'] }

test('an earlier video goes to the trash when there is a new one', async () => {
  // `isOld` has to follow the spread to override it. There is still one file, as the new video
  // took the name of the old.
  expect(await renderAnew('-video.mp4')).toMatchObject({ ...UNCHANGED, error: null, isOld: false })
  expect(await readFile(file('temporary/trashed'), 'utf8')).toBe('old')
})

test('an earlier video stays when FFmpeg is ended halfway', async () => {
  const started: ChildProcess[] = []
  // Node announces each child process on this channel, which gives the test a hold on an FFmpeg
  // that `render` starts itself.
  const note = (message: unknown) => {
    started.push((message as { process: ChildProcess }).process)
  }
  subscribe('child_process', note)
  // Progress comes from the rendering alone. The source was inspected before it and the result is
  // checked after it, so the latest process is the one to kill.
  const end = await renderAnew('long.mp4', () => started.at(-1)?.kill('SIGKILL'))
  // The channel belongs to the whole process and would go on noting the children of later tests.
  unsubscribe('child_process', note)
  expect(end).toMatchObject({ ...UNCHANGED, problem: 'FFMPEG_ENDED' })
  expect(await readdir(file('temporary'))).toEqual([])
})

test.each(['drawn', 'rendered'])(
  'cancelling leaves all as it was: while it is %s',
  async (stage) => {
    const stopDrawing = vi.fn()
    if (stage === 'drawn') {
      capture.mockImplementation((_, signal) => {
        signal.addEventListener('abort', stopDrawing)
        void cancel()
        // Never settles, so only the abort can end the drawing. `cancel` isn't awaited, as this
        // call is itself part of what it cancels.
        return new Promise(() => {})
      })
    }
    expect(await renderAnew('long.mp4', cancel)).toMatchObject({
      ...UNCHANGED,
      error: 'CancelledError',
    })
    // The torn template has three layers, and `render` draws up to three at once, so all have
    // begun when the cancelling arrives. In the other stage the usual `capture` has long answered
    // and nothing listens.
    expect(stopDrawing).toHaveBeenCalledTimes(stage === 'drawn' ? 3 : 0)
    expect(await readdir(file('temporary'))).toEqual([])
  },
)

test.each(['mp4', 'mov', 'mkv', 'm4v'])('a video can be written as %s', async (extension) => {
  const { output_path, error } = await render({ output_path: file(`done/as.${extension}`) })
  expect(error).toBeNull()
  expect(await readTracks(output_path)).toEqual({
    pictureSecs: expect.closeTo(1.5, 1),
    soundSecs: expect.closeTo(1, 1),
  })
})

const late = async () => Promise.reject(new Error('overlay capture timed out waiting for render'))
const EMPTY = 'IoError: overlay capture came back empty'
// Each row gives the input, what `capture` does instead of its usual answer, the error and the
// problem. In the first, `new` goes through `knownTemplate` and gets the layers of the message,
// which still names the template as it was sent.
test.each([
  [
    'nothing was drawn',
    { template_id: 'new' },
    async () => titlePicture(true),
    `${EMPTY} (template new, layers band,boxFull,slogan)`,
    undefined,
  ],
  ['drawing fails', {}, late, 'IoError: overlay capture timed out waiting for render', undefined],
  [
    'no browser is installed',
    {},
    async () => Promise.reject(new NoBrowserError()),
    'IoError: No Chromium-family browser was found.',
    'NO_BROWSER',
  ],
  [
    'the video has gone',
    { input_path: '/gone.mp4' },
    undefined,
    'FfmpegError: No such file or directory',
    'FILE_GONE',
  ],
])('tells why there is no video: %s', async (_, input, answer, error, problem) => {
  // Without an answer of its own, a row keeps the picture set in `beforeEach`.
  if (answer) capture.mockImplementation(answer)
  expect(await render(input)).toMatchObject({ success: false, error, problem })
  expect(await readdir(file('temporary'))).toEqual([])
})

test('a title never takes the place of its source', async () => {
  const path = file('-video.mp4')
  // Read beforehand, because the same path is source and target: afterwards there would be nothing
  // left to compare with.
  const before = await readFile(path)
  const end = await render({ input_path: path, output_path: path })
  expect(end).toMatchObject({ success: false, problem: 'REPLACES_SOURCE' })
  expect(before.equals(await readFile(path))).toBe(true)
})

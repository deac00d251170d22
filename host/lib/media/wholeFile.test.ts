/*
 * Runs `writeNew` and `writeWhole` on real files in a fresh folder for each test. Only `link` is
 * wrapped, so that a test can queue the refusals of other disks and of drives without links.
 */
import * as files from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect } from 'effect'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FfmpegError } from '../errors'
import { writeNew, writeWhole } from './wholeFile'

vi.mock('node:fs/promises', async (original) => {
  const actual = await original<typeof files>()
  return { ...actual, link: vi.fn(actual.link) }
})
const { mkdir, mkdtemp, open, readdir, readFile, rm, writeFile } = files

let folder: string
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'whole-'))
  await mkdir(join(folder, 'work'))
})
afterEach(() => {
  // Drops refusals that were queued but not used, which would otherwise meet the next test.
  vi.resetAllMocks()
  return rm(folder, { recursive: true, force: true })
})

const create = (name: string, text: string) => {
  const write = (partial: string) => Effect.promise(() => writeFile(partial, text))
  return Effect.runPromise(writeNew(join(folder, name), write, join(folder, 'work')))
}

const failWith = (code: string) => Object.assign(new Error(code), { code })

// Each code is one refused `link`. After EPERM the name is claimed with an empty file instead;
// after EXDEV the file is copied beside its target first. The four videos need 14 tries and the
// clip 2, so 100 refusals cover them all.
test.each([
  ['on the same disk', []],
  ['where there are no links', Array(100).fill('EPERM')],
  ['on another disk', ['EXDEV', 'EXDEV']],
])('new files replace none, and each gets a name of its own: %s', async (_, failures) => {
  await writeFile(join(folder, 'video_9.mp4'), "the user's")
  await writeFile(join(folder, 'clip.mp4'), "the user's")
  for (const code of failures) vi.mocked(files.link).mockRejectedValueOnce(failWith(code))

  // Four writers start at once and compete for the same names. Which gets which number is open, so
  // the texts are read back through the answered paths.
  const texts = ['a', 'b', 'c', 'd']
  const paths = await Promise.all(texts.map((text) => create('video_9.mp4', text)))
  expect(await Promise.all(paths.map((path) => readFile(path, 'utf8')))).toEqual(texts)
  expect(await create('clip.mp4', 'e')).toBe(join(folder, 'clip_2.mp4'))

  expect(await readFile(join(folder, 'video_9.mp4'), 'utf8')).toBe("the user's")
  // Numbers are counted up as numbers, 9 to 10, but sorted as text, which puts video_9 last.
  const numbers = [10, 11, 12, 13].map((number) => `video_${number}.mp4`)
  const all = ['clip.mp4', 'clip_2.mp4', ...numbers, 'video_9.mp4', 'work']
  expect((await readdir(folder)).sort()).toEqual(all)
  expect(await readdir(join(folder, 'work'))).toEqual([])
})

test('a file takes the place of one that is being watched', async () => {
  const path = join(folder, 'video.mp4')
  await writeFile(path, 'old')
  const watched = await open(path)
  const write = (partial: string) => Effect.promise(() => writeFile(partial, 'new'))
  await Effect.runPromise(writeWhole(path, write))
  expect(await readFile(path, 'utf8')).toBe('new')
  // The open handle still reads the old file, so it was replaced and not written over.
  expect(await watched.readFile('utf8')).toBe('old')
  await watched.close()
  expect(await readdir(folder)).toEqual(['video.mp4', 'work'])
})

test('where the folder has gone meanwhile, that is the reason, whatever failed', async () => {
  const videos = join(folder, 'shop')
  await mkdir(videos)
  // Moves the folder away and then fails with another error, which the check of the folder in
  // `withPartial` must override.
  const write = () =>
    Effect.promise(() => files.rename(videos, join(folder, 'old shop'))).pipe(
      Effect.andThen(new FfmpegError({ message: 'FFmpeg wrote no usable file' })),
    )
  const made = Effect.runPromise(writeWhole(join(videos, 'video.mp4'), write))
  await expect(made).rejects.toMatchObject({ problem: 'PROJECT_GONE' })
})

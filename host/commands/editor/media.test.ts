import {
  copyFile,
  mkdir,
  mkdtemp,
  readdir,
  readFile,
  rm,
  statfs,
  writeFile,
} from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type DesktopRuntime, makeRuntime } from '../../runtime'
import { keepMedia, trashOtherMedia } from './media'

vi.mock('node:fs/promises', async (importOriginal) => {
  const real = await importOriginal<typeof import('node:fs/promises')>()
  return { ...real, statfs: vi.fn(real.statfs), copyFile: vi.fn(real.copyFile) }
})

let folder: string
let projectDir: string
let runtime: DesktopRuntime
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'media-'))
  projectDir = join(folder, 'data', 'projects', 'default')
  const appDataDir = join(folder, 'data')
  runtime = makeRuntime({ appDataDir, resourcesDir: '', downloadDir: '', assetsDir: '' })
  vi.mocked(copyFile).mockRejectedValue(new Error('this disk makes no clones'))
})
afterEach(async () => {
  vi.mocked(statfs).mockReset()
  await runtime.dispose()
  await rm(folder, { recursive: true, force: true })
})

async function put(...path: string[]) {
  const file = join(folder, ...path)
  await mkdir(dirname(file), { recursive: true })
  await writeFile(file, 'film')
  return file
}

const keep = (path: string, assetId = 'a1') =>
  runtime.runPromise(keepMedia({ projectDir, assetId, path }))
const copies = () => readdir(join(projectDir, 'editor', 'media'), { recursive: true })

test('a film is copied into the project once', async () => {
  const film = await put('phone', 'film.mp4')
  const copy = await keep(film)
  expect(copy).toBe(join(projectDir, 'editor', 'media', 'a1', 'film.mp4'))
  expect(await readFile(copy, 'utf8')).toBe('film')
  await expect(keep(film, '../a1')).rejects.toThrow('Not the id of a file')

  vi.mocked(statfs).mockRejectedValue(new Error('copied again'))
  expect(await keep(film)).toBe(copy)
})

test('a film without room on the disk leaves nothing there', async () => {
  const film = await put('phone', 'film.mp4')
  const { statfs: ask } =
    await vi.importActual<typeof import('node:fs/promises')>('node:fs/promises')
  const full = { ...(await ask(folder)), bavail: 5, bsize: 1 }
  vi.mocked(statfs).mockResolvedValue(full as never)
  await expect(keep(film)).rejects.toMatchObject({ name: 'FfmpegError', reason: 'DISK_FULL' })
  expect(await copies()).toEqual(['a1'])
})

test('copies that nobody needs go to the trash', async () => {
  const media = ['data', 'projects', 'default', 'editor', 'media']
  for (const id of ['used', 'aside', 'removed']) await put(...media, id, 'film.mp4')
  await writeFile(join(projectDir, 'editor', 'scene.old-1.json'), '{"assets":[{"id":"aside"}]}')
  const trash = vi.fn()
  await runtime.runPromise(trashOtherMedia(projectDir, ['used'], trash))
  expect(trash.mock.calls).toEqual([[join(folder, ...media, 'removed')]])
})

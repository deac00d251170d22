import {
  copyFile,
  link,
  mkdir,
  mkdtemp,
  readdir,
  readFile,
  rename,
  rm,
  statfs,
  symlink,
  utimes,
  writeFile,
} from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { lastWritesDone } from '../../lib/atomicFile'
import { type DesktopRuntime, makeRuntime } from '../../runtime'
import { editorImports } from './imports'
import { holdCopy, holdMedia, keepMedia, trashOtherMedia } from './media'

vi.mock('node:fs/promises', async (importOriginal) => {
  const real = await importOriginal<typeof import('node:fs/promises')>()
  return {
    ...real,
    statfs: vi.fn(real.statfs),
    copyFile: vi.fn(real.copyFile),
    link: vi.fn(real.link),
  }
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
  await lastWritesDone()
  await rm(folder, { recursive: true, force: true })
})

/** A picture of one pixel; what it is called doesn't matter. */
const PICTURE = Buffer.from('R0lGODlhAQABAIAAAAAAAP///ywAAAAAAQABAAACAUwAOw==', 'base64')

async function put(path: string[], content: string | Buffer = PICTURE) {
  const file = join(folder, ...path)
  await mkdir(dirname(file), { recursive: true })
  await writeFile(file, content)
  return file
}

/** As after a start: what the host remembers is on the disk. */
const imports = () => editorImports(join(folder, 'data'))
const note = (path: string, assetId = 'a1') =>
  runtime.runPromise(imports().add([{ projectDir, assetId, path }]))
const keep = (path: string, assetId = 'a1') =>
  runtime.runPromise(keepMedia(imports(), { projectDir, assetId, path }))
const copies = () =>
  readdir(join(projectDir, 'editor', 'media'), { recursive: true }).catch(() => [])

test('a film that was imported is copied into the project once', async () => {
  const film = await put(['phone', 'film.mp4'])
  await note(film)
  const copy = join(projectDir, 'editor', 'media', 'a1', 'film.mp4')
  expect(await keep(film)).toBe(copy)
  expect(await readFile(copy)).toEqual(PICTURE)
  await expect(keep(film, '../a1')).rejects.toThrow('Not the id of a file')

  vi.mocked(statfs).mockRejectedValue(new Error('copied again'))
  expect(await keep(film)).toBe(copy)
})

test('what another tool of the project has made is held as it was, until the user takes the new one', async () => {
  const clip = await put(['data', 'projects', 'default', 'edited-videos', 'clip.mp4'], 'old')
  const hold = () => runtime.runPromise(holdMedia({ projectDir, assetId: 'a1', path: clip }))
  await hold()
  const held = join(projectDir, 'editor', 'media', 'a1', 'clip.mp4')
  const again = await put(['again.mp4'], 'new')
  await rename(again, clip)
  expect(await readFile(held, 'utf8')).toBe('old')
  await hold()
  expect(await readFile(held, 'utf8')).toBe('new')
  await rm(clip)
  await hold() // the log says why it couldn't
  expect((await copies()).length).toBeGreaterThan(0)
  expect(await readFile(held, 'utf8')).toBe('new')
})

test('a disk that gives files no second name gets a copy of what another tool has made', async () => {
  const path = await put(['data', 'projects', 'default', 'edited-videos', 'clip.mp4'])
  const media = { projectDir, assetId: 'a1', path }
  vi.mocked(link).mockRejectedValueOnce(Object.assign(new Error('EPERM'), { errno: -1 }))
  expect(await runtime.runPromise(holdMedia(media))).toBe(false)
  await runtime.runPromise(holdCopy(media))
  await writeFile(path, 'new')
  expect(await readFile(join(projectDir, 'editor', 'media', 'a1', 'clip.mp4'))).toEqual(PICTURE)
})

test('what only a document names stays where it is, as does what is no film, picture or sound', async () => {
  const film = await put(['phone', 'film.mp4'])
  const other = await put(['phone', 'other.mp4'])
  const key = await put(['home', 'key.png'], '-----BEGIN OPENSSH PRIVATE KEY-----')
  expect(await keep(film)).toBeNull()
  await note(film)
  expect(await keep(other)).toBeNull()
  await note(key, 'a2')
  await expect(keep(key, 'a2')).rejects.toThrow('Neither film, picture nor sound')
  await note(dirname(key), 'a3')
  await expect(keep(dirname(key), 'a3')).rejects.toThrow('is no file')
  expect(await copies()).toEqual([])
})

test('a film without room on the disk leaves nothing there, and is copied later', async () => {
  const film = await put(['phone', 'film.mp4'])
  await note(film)
  const { statfs: ask } =
    await vi.importActual<typeof import('node:fs/promises')>('node:fs/promises')
  const full = { ...(await ask(folder)), bavail: 5, bsize: 1 }
  vi.mocked(statfs).mockResolvedValue(full as never)
  await expect(keep(film)).rejects.toMatchObject({ name: 'FfmpegError', reason: 'DISK_FULL' })
  expect(await copies()).toEqual(['a1'])
  vi.mocked(statfs).mockReset().mockImplementation(ask)
  expect(await keep(film)).toContain('film.mp4')
})

test('copies that nobody needs go to the trash, once nobody edits the video any more', async () => {
  const media = ['data', 'projects', 'default', 'editor', 'media']
  for (const id of ['used', 'aside', 'removed']) await put([...media, id, 'film.mp4'])
  await writeFile(join(projectDir, 'editor', 'scene.old-1.json'), '{"assets":[{"id":"aside"}]}')
  const scene = join(projectDir, 'editor', 'scene.json')
  await writeFile(scene, '{"assets":[{"id":"used"}]}')
  const trash = vi.fn()
  const open = () => runtime.runPromise(trashOtherMedia(imports(), projectDir, ['used'], trash))
  await open()
  expect(trash).not.toHaveBeenCalled()
  await utimes(scene, 0, 0)
  await open()
  expect(trash.mock.calls).toEqual([[join(folder, ...media, 'removed')]])
})

test.skipIf(process.platform === 'win32')(
  'a project whose folder of copies leads elsewhere puts nothing from there into the trash',
  async () => {
    const scene = await put(['data', 'projects', 'default', 'editor', 'scene.json'], '{}')
    await utimes(scene, 0, 0)
    await put(['own', 'letters', 'a.txt'])
    await symlink('../../../../own', join(dirname(scene), 'media'))
    const trash = vi.fn()
    await runtime.runPromise(trashOtherMedia(imports(), projectDir, [], trash))
    expect(trash).not.toHaveBeenCalled()
  },
)

test('a film is copied from where it is now, and into each project that it was pasted into', async () => {
  const film = await put(['phone', 'film.mp4'])
  await note(film)
  const copy = await keep(film)
  await rm(dirname(copy ?? ''), { recursive: true })
  const moved = await put(['moved', 'Film (1).mp4'])
  await note(film)
  const other = {
    projectDir: join(folder, 'data', 'projects', 'other'),
    assetId: 'a1',
    path: moved,
  }
  await runtime.runPromise(imports().add([other]))
  await note(moved)
  expect(await keep(film)).toBeNull()
  expect(await keep(moved)).toBe(join(projectDir, 'editor', 'media', 'a1', 'Film (1).mp4'))
  const left = await readFile(join(folder, 'data', 'editor-imports.json'), 'utf8')
  expect(JSON.parse(left)).toEqual([other])
})

test('an import that was undone for good is forgotten', async () => {
  const film = await put(['phone', 'film.mp4'])
  await note(film)
  await note(film, 'a2')
  await runtime.runPromise(trashOtherMedia(imports(), projectDir, ['a2'], vi.fn()))
  expect([await keep(film), await keep(film, 'a2')]).toEqual([null, expect.any(String)])
})

/*
 * Runs `migrateLegacyDirs` on real folders in the system's temporary directory, then checks what
 * lies on disk and, in the first two tests, which paths the stored JSON holds. Each test gets a
 * fresh project folder in `dir`; `put` fills it, `store` and `stored` write and read a list of
 * paths. The cases are a plain rename, a merge into a folder that is already there, and a target
 * that is a link.
 */
import { mkdir, mkdtemp, readdir, readFile, rm, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { migrateLegacyDirs } from './projectDirs'

let dir: string
beforeEach(async () => {
  // `$&` and `$'` are special in the replacement string of `String.replace`; a rewrite that passed
  // this path there would garble it.
  dir = join(await mkdtemp(join(tmpdir(), 'legacy-')), "Clips $& $'")
  await mkdir(dir)
})
// The parent goes too, as `mkdtemp` made that one; the `disk` folder of the last test lies in it.
afterEach(() => rm(dirname(dir), { recursive: true, force: true }))

const put = async (text: string, ...path: string[]) => {
  const file = join(dir, ...path)
  await mkdir(dirname(file), { recursive: true })
  await writeFile(file, text)
}
const store = (paths: string[], file = 'media-pool.json') => put(JSON.stringify(paths), file)
const stored = async (file = 'media-pool.json') =>
  JSON.parse(await readFile(join(dir, file), 'utf8'))

test('old folders take their new names, and stored paths follow', async () => {
  await put('', 'output', 'a.mp4')
  // `outputs` merely begins with `output`, so this path has to come through unchanged.
  const elsewhere = join(dir, 'outputs', 'a.mp4')
  const files = ['media-pool.json', 'workflow.json', 'editor/scene.json']
  for (const file of files) {
    const oldPaths = [join(dir, 'output', 'a.mp4'), join(dir, 'output')]
    // There is no `voice` folder here, yet the path into it is still expected to change.
    await store([...oldPaths, join(dir, 'voice', 'never-there.wav'), elsewhere], file)
  }
  await migrateLegacyDirs(dir)

  expect(await readdir(dir)).not.toContain('output')
  expect(await readdir(join(dir, 'videos'))).toEqual(['a.mp4'])
  for (const file of files) {
    const newPaths = [join(dir, 'videos', 'a.mp4'), join(dir, 'videos')]
    const expected = [...newPaths, join(dir, 'voices', 'never-there.wav'), elsewhere]
    expect(await stored(file)).toEqual(expected)
  }
})

test('a file whose name is taken stays, and so does its path; the others move with theirs', async () => {
  await put('', 'output', 'taken.mp4')
  await put('', 'output', 'free.mp4')
  await put('', 'videos', 'taken.mp4')
  const paths = [join(dir, 'output', 'taken.mp4'), join(dir, 'output', 'free.mp4')]
  await store(paths)
  await migrateLegacyDirs(dir)

  expect(await readdir(join(dir, 'output'))).toEqual(['taken.mp4'])
  expect((await readdir(join(dir, 'videos'))).sort()).toEqual(['free.mp4', 'taken.mp4'])
  expect(await stored()).toEqual([paths[0], join(dir, 'videos', 'free.mp4')])
})

test.skipIf(process.platform === 'win32')(
  'old videos go into a folder that the user has linked to another disk',
  async () => {
    await put('', 'output', 'a.mp4')
    await mkdir(join(dir, '..', 'disk'))
    // A relative target counts from the folder that holds the link, so this is `disk` beside the
    // project.
    await symlink('../disk', join(dir, 'videos'))
    await migrateLegacyDirs(dir)
    expect(await readdir(join(dir, '..', 'disk'))).toEqual(['a.mp4'])
  },
)

/*
 * Runs drafts through saving, loading and setting aside in a temporary folder, and plays the other
 * computer by writing to the files directly. What may be replaced depends on the digest that the
 * last load or save left in the memory of the module, so the order of steps within a test matters.
 */
import { mkdir, mkdtemp, readdir, readFile, rm, utimes, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { DRAFT_VERSIONS } from '../../common/projects'
import { loadDraft, lookAtDraft, saveDraft, setDraftAside } from './drafts'

let dir: string
beforeEach(async () => {
  dir = await mkdtemp(join(tmpdir(), 'drafts-'))
})
afterEach(() => rm(dir, { recursive: true, force: true }))

test('a save that fails says so, and the next one works', async () => {
  const projectDir = join(dir, 'project')
  // The project's folder is looked for before any folder is made, so the failure leaves nothing
  // behind.
  await expect(saveDraft(projectDir, 'title', 'lost')).rejects.toMatchObject({ code: 'ENOENT' })
  expect(await readdir(dir)).toEqual([]) // on an unplugged drive it would be somewhere else

  await mkdir(projectDir)
  await saveDraft(projectDir, 'title', 'kept')
  expect(await loadDraft(projectDir, 'title')).toBe('kept')
})

test('what can not be read is not taken for no draft', async () => {
  expect(await loadDraft(dir, 'title')).toBeNull()
  // A folder in the place of the file exists but can't be read as text, which must not look like a
  // missing draft.
  await mkdir(join(dir, '.drafts', 'title.json'), { recursive: true })
  await expect(loadDraft(dir, 'title')).rejects.toThrow()
})

test('each draft that is set aside has a name of its own', async () => {
  for (const text of ['damaged', 'damaged again']) {
    await saveDraft(dir, 'title', text)
    await setDraftAside(dir, 'title')
    expect(await loadDraft(dir, 'title')).toBeNull()
  }
  await saveDraft(dir, 'title', 'new')
  await setDraftAside(dir, 'scene') // there is none
  const folder = join(dir, '.drafts')
  expect(await readdir(folder)).toEqual(['title.json', 'title.old-1.json', 'title.old-2.json'])
  expect(await readFile(join(folder, 'title.old-1.json'), 'utf8')).toBe('damaged')
})

test('a save replaces only what was last read or written here', async () => {
  const file = join(dir, 'editor', 'scene.json')
  const save = (text: string) => saveDraft(dir, 'editor', text)
  const isRefused = (text: string) =>
    expect(save(text)).rejects.toMatchObject({ name: 'ChangedElsewhereError' })
  await save('mine')
  // Only contents are compared, so a changed time alone must not block the next save.
  await utimes(file, 0, 0) // as programs do that keep folders alike
  await save('mine too')

  await writeFile(file, 'theirs')
  // The text still has the digest of the last save, so this returns before writing and "theirs"
  // stays.
  await save('mine too') // which has changed nothing
  // Looking doesn't record a digest; with `loadDraft` here, the next save would go through.
  expect(await lookAtDraft(dir, 'editor')).toBe('theirs')
  await isRefused('mine again')
  await save('theirs') // both have come to the same
  expect(await loadDraft(dir, 'editor')).toBe('theirs')
  await save('gone on from theirs')

  // Loading a newer version forgets the digest of the file, so even a save right after it is
  // refused.
  const newer = JSON.stringify({ version: DRAFT_VERSIONS.editor + 1 })
  await writeFile(file, newer)
  expect(await loadDraft(dir, 'editor')).toBe(newer)
  await isRefused('what was understood of it')

  // With no file there, nothing can be lost, and the save needs no known digest.
  await rm(file)
  await save('once more')
  expect(await readFile(file, 'utf8')).toBe('once more')

  await mkdir(join(dir, '.drafts'))
  await writeFile(join(dir, '.drafts', 'scene.json'), 'never read here')
  await expect(saveDraft(dir, 'scene', 'mine')).rejects.toThrow('another computer')
})

test('only known drafts in absolute folders are written', async () => {
  await saveDraft(dir, '../scene', 'text')
  const before = process.cwd()
  // A relative path that got through would now write into `dir`, where the last check would see
  // it.
  process.chdir(dir)
  await saveDraft('.', 'scene', 'text')
  process.chdir(before)
  expect(await readdir(dir)).toEqual([])
})

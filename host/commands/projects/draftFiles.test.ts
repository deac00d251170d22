/*
 * Tries out saving, loading and setting aside drafts on a real disk, with a new temporary folder
 * for each test. The folder stands for the project itself, except in the first test, where the
 * project's folder is missing at first.
 */
import { mkdir, mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { loadDraft, saveDraft, setDraftAside } from './draftFiles'

let dir: string
beforeEach(async () => {
  dir = await mkdtemp(join(tmpdir(), 'drafts-'))
})
afterEach(() => rm(dir, { recursive: true, force: true }))

test('a save that fails says so, and the next one works', async () => {
  const projectDir = join(dir, 'project')
  await expect(saveDraft(projectDir, 'title', 'lost')).rejects.toMatchObject({ code: 'ENOENT' })
  // The failed save must not have made the project's folder.
  expect(await readdir(dir)).toEqual([]) // on an unplugged drive it would be somewhere else

  await mkdir(projectDir)
  await saveDraft(projectDir, 'title', 'kept')
  expect(await loadDraft(projectDir, 'title')).toBe('kept')
})

test('what can not be read is not taken for no draft', async () => {
  expect(await loadDraft(dir, 'title')).toBeNull()
  // A folder in the place of the file makes reading fail, though something is there.
  await mkdir(join(dir, '.drafts', 'title.json'), { recursive: true })
  await expect(loadDraft(dir, 'title')).rejects.toThrow()
})

test('what is set aside is no draft any more, and the next one leaves it alone', async () => {
  await saveDraft(dir, 'title', 'damaged')
  await setDraftAside(dir, 'title')
  expect(await loadDraft(dir, 'title')).toBeNull()
  await saveDraft(dir, 'title', 'new')
  expect(await readFile(join(dir, '.drafts', 'title.json.damaged'), 'utf8')).toBe('damaged')
})

test('only known drafts in absolute folders are written', async () => {
  await saveDraft(dir, '../scene', 'text')
  const before = process.cwd()
  // From here a relative path would lead into `dir`, so a draft written by mistake would show up
  // in the listing below.
  process.chdir(dir)
  await saveDraft('.', 'scene', 'text')
  process.chdir(before)
  expect(await readdir(dir)).toEqual([])
})

import { mkdtemp, readdir, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { loadDraft, saveDraft } from './draftFiles'

let dir: string
beforeEach(async () => {
  dir = await mkdtemp(join(tmpdir(), 'drafts-'))
})
afterEach(() => rm(dir, { recursive: true, force: true }))

test('a save that fails is forgotten, and the next one works', async () => {
  const projectDir = join(dir, 'project')
  await writeFile(projectDir, '') // a file in the way
  await saveDraft(projectDir, 'title', 'lost')
  expect(await loadDraft(projectDir, 'title')).toBeNull()

  await rm(projectDir)
  await saveDraft(projectDir, 'title', 'kept')
  expect(await loadDraft(projectDir, 'title')).toBe('kept')
})

test('only known drafts in absolute folders are written', async () => {
  await saveDraft(dir, '../scene', 'text')
  const before = process.cwd()
  process.chdir(dir)
  await saveDraft('.', 'scene', 'text')
  process.chdir(before)
  expect(await readdir(dir)).toEqual([])
})

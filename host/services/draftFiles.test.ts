import { mkdtemp, readdir, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, relative } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import * as atomicFile from '../lib/atomicFile'
import { loadDraft, saveDraft } from './draftFiles'

let dir: string
beforeEach(async () => {
  dir = await mkdtemp(join(tmpdir(), 'drafts-'))
})
afterEach(() => rm(dir, { recursive: true, force: true }))

test('of the texts that wait only the last is written, and that is what is read', async () => {
  const write = vi.spyOn(atomicFile, 'writeFileAtomic')
  saveDraft(dir, 'scene', '1')
  await vi.waitUntil(() => write.mock.calls.length > 0)
  saveDraft(dir, 'scene', '2')
  saveDraft(dir, 'scene', '3')
  expect(await loadDraft(dir, 'scene')).toBe('3')
  expect(write.mock.calls.map(([, text]) => text)).toEqual(['1', '3'])
})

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
  await saveDraft(relative(process.cwd(), dir), 'scene', 'text')
  expect(await readdir(dir)).toEqual([])
})

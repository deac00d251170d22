/*
 * Runs `prepareProfile` twice on one folder, first with room on the disk and then without.
 */
import { mkdir, mkdtemp, readdir, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { prepareProfile } from './prepareProfile'

test('on a full disk the caches make room for what the page has stored', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'profile-'))
  for (const name of ['Cache', 'Local Storage']) {
    await mkdir(join(folder, 'Default', name, 'files'), { recursive: true })
  }
  await prepareProfile(folder)
  expect(await readdir(join(folder, 'Default'))).toContain('Cache')
  // No disk has infinite room, so the caches are removed. `Preferences` is there since the first
  // call wrote it.
  await prepareProfile(folder, Number.POSITIVE_INFINITY)
  expect(await readdir(join(folder, 'Default'))).toEqual(['Local Storage', 'Preferences'])
  await rm(folder, { recursive: true })
})

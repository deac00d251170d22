/*
 * Checks, in a temporary folder of its own, that clearing removes the folder of an ended process
 * but spares the one this process is still using.
 */
import { spawnSync } from 'node:child_process'
import { mkdir, mkdtemp, readdir, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect } from 'effect'
import { expect, onTestFinished, test } from 'vitest'
import { clearLeftScratch, inScratchFolder } from './scratch'

test('what a killed host has left is cleared away, and nothing of others', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'scratch-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  // The child has exited by the time spawnSync returns, so its pid names a host that no longer
  // runs.
  const { pid } = spawnSync(process.execPath, ['-e', ''])
  await mkdir(join(folder, `quorvane-${pid}-title-a1B2c3`))
  const used = Effect.promise(async () => {
    await clearLeftScratch(folder)
    expect(await readdir(folder)).toEqual([expect.stringContaining(`${process.pid}`)])
  })
  await Effect.runPromise(inScratchFolder('title', () => used, folder))
  expect(await readdir(folder)).toEqual([])
})

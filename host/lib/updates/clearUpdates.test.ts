/*
 * Builds a temporary folder of updates in different states, runs `clearUpdates` on it once, and
 * compares the names that are left. Each folder differs in version, mark, age or user, so that it
 * meets one rule of the clean-up.
 */
import { mkdir, mkdtemp, readdir, rm, utimes, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { clearUpdates } from './clearUpdates'

vi.mock('../../../package.json', () => ({ version: '0.9.0' }))

test('what is running, comes next, is on its way or has failed stays', async () => {
  const updates = await mkdtemp(join(tmpdir(), 'quorvane-updates-'))
  onTestFinished(() => rm(updates, { recursive: true }))
  const add = async (name: string, { mark = '', hoursAgo = 0, user = 0 } = {}) => {
    const folder = join(updates, name)
    await mkdir(join(folder, '.started'), { recursive: true })
    if (user) await writeFile(join(folder, '.started', String(user)), '')
    if (mark) await writeFile(join(folder, mark), '')
    const changed = Date.now() / 1000 - hoursAgo * 3600
    // Comes last, because each entry made in the folder renews its time; `utimes` takes seconds.
    await utimes(folder, changed, changed)
  }
  // The parent process doesn't count as a user, so this one goes although that process runs.
  await add('0.8.0_old', { mark: '.ready', user: process.ppid })
  await add('0.8.0_used', { mark: '.ready', user: process.pid })
  await add('0.9.0_running', { mark: '.ready' })
  await add('0.9.0_again', { mark: '.ready' })
  await add('0.10.0_next', { mark: '.ready', hoursAgo: 100 })
  await add('0.10.0_installed')
  // Without a mark, two hours exceed the one hour that an install may take.
  await add('0.10.0_broken', { hoursAgo: 2 })
  await add('0.10.0_failed', { mark: '.failed', hoursAgo: 2 })
  await mkdir(join(updates, '0.10.0_failed/node_modules'))

  await clearUpdates(updates, join(updates, '0.9.0_running'))
  expect((await readdir(updates)).sort()).toEqual([
    '0.10.0_failed',
    '0.10.0_installed',
    '0.10.0_next',
    '0.8.0_used',
    '0.9.0_running',
  ])
  expect(await readdir(join(updates, '0.10.0_failed'))).toEqual(['.failed'])
})

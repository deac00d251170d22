import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { findBrowser } from './findBrowser'
import { launchBrowser } from './launchBrowser'

test.runIf(process.platform !== 'win32')('a frozen browser can be killed', async () => {
  const profile = await mkdtemp(join(tmpdir(), 'quorvane-frozen-'))
  onTestFinished(() => rm(profile, { recursive: true, maxRetries: 5 }))
  const switches = ['--headless', `--user-data-dir=${profile}`]
  const browser = await launchBrowser([findBrowser() ?? ''], switches)
  const program = browser.process()
  if (!program) throw new Error('The browser has no process.')
  program.kill('SIGSTOP')
  browser.version().catch(() => {}) // is never read, so the pipe breaks instead of ending
  await browser.disconnect()
  program.kill('SIGKILL')
  expect(await once(program, 'close')).toEqual([null, 'SIGKILL'])
})

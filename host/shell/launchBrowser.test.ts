import { once } from 'node:events'
import { expect, test } from 'vitest'
import { findBrowser } from './findBrowser'
import { launchBrowser } from './launchBrowser'

test.runIf(process.platform !== 'win32')('a frozen browser can be killed', async () => {
  const browser = await launchBrowser([findBrowser() ?? ''], ['--headless'])
  const program = browser.process()
  if (!program) throw new Error('The browser has no process.')
  program.kill('SIGSTOP')
  browser.version().catch(() => {}) // is never read, so the pipe breaks instead of ending
  await browser.disconnect()
  program.kill('SIGKILL')
  expect(await once(program, 'close')).toEqual([null, 'SIGKILL'])
})

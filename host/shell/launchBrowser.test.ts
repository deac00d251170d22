import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { beforeEach, expect, test } from 'vitest'
import { findBrowser } from './findBrowser'
import { launchBrowser } from './launchBrowser'

let profile: string
beforeEach(async () => {
  profile = await mkdtemp(join(tmpdir(), 'quorvane-browser-'))
  return () => rm(profile, { recursive: true, maxRetries: 5 })
})

async function launch() {
  const switches = ['--headless', `--user-data-dir=${profile}`]
  const browser = await launchBrowser([findBrowser() ?? ''], switches)
  const program = browser.process()
  if (!program) throw new Error('The browser has no process.')
  const kill = async () => {
    program.kill('SIGKILL')
    return once(program, 'close')
  }
  return { browser, program, kill }
}

test.runIf(process.platform !== 'win32')('a frozen browser can be killed', async () => {
  const { browser, program, kill } = await launch()
  program.kill('SIGSTOP')
  browser.version().catch(() => {}) // is never read, so the pipe breaks instead of ending
  await browser.disconnect()
  expect(await kill()).toEqual([null, 'SIGKILL'])
})

test('what a page has stored is still there after a crash', async () => {
  const open = async () => {
    const { browser, kill } = await launch()
    const page = await browser.newPage()
    await page.goto(`file://${import.meta.filename}`)
    return { page, kill }
  }
  const { page, kill } = await open()
  await page.evaluate(() => localStorage.setItem('work', 'done'))
  await sleep(1500)
  await kill()

  const next = await open()
  expect(await next.page.evaluate(() => localStorage.getItem('work'))).toBe('done')
  await next.kill()
})

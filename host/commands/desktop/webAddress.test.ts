import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { openInSystem } from '../../shell/desktop/openInSystem'
import type { Desktop } from '../../shell/Shell'
import { openInChromeOrDefault, openUrl, openUrlInChrome } from './webAddress'

const openedInDefault = vi.fn(async (_url: string) => {})
/**
 * Without a browser the mock is called, so no real window opens during the tests.
 */
const openUrlIn = (url: string, browser?: string) =>
  browser ? openInSystem(url, browser) : openedInDefault(url)
const desktop = { openUrl: openUrlIn } as Partial<Desktop> as Desktop
const warn = vi.spyOn(console, 'warn').mockReturnValue()
beforeEach(() => void vi.clearAllMocks())

// The last row has no scheme before its first hyphens, so it does not parse as an address,
// although it contains one.
test.each([
  ['file:///etc/hosts', 'blocked non-http(s) scheme: file:'],
  ['mailto:someone@example.com', 'blocked non-http(s) scheme: mailto:'],
  ['--gpu-launcher=https://example.com', 'blocked unparseable url'],
])('refuses %s', async (url, warning) => {
  await openUrl(desktop, url)
  await openUrlInChrome(desktop, url)
  expect(openedInDefault).not.toHaveBeenCalled()
  expect(warn).toHaveBeenCalledWith(expect.stringContaining(`[shell:openUrl] ${warning}`))
  expect(warn).toHaveBeenCalledWith(expect.stringContaining(`[shell:openUrlInChrome] ${warning}`))
})

test('opens an address in its normal form', async () => {
  await openUrl(desktop, ' HTTPS://Example.com/a b')
  expect(openedInDefault).toHaveBeenCalledWith('https://example.com/a%20b')
})

test.skipIf(process.platform !== 'linux')(
  'starts the first Chrome there is, with the address alone, or else the default browser',
  async () => {
    const folder = await mkdtemp(join(tmpdir(), 'chrome-'))
    onTestFinished(() => rm(folder, { recursive: true }))
    const chrome = join(folder, 'chrome')
    const broken = join(folder, 'broken')
    const crashing = join(folder, 'crashing')
    // Writes each argument on its own line to `chrome.args`, so a split address or an added switch
    // would show.
    await writeFile(chrome, '#!/bin/sh\nprintf "%s\\n" "$@" > "$0.args"\n', { mode: 0o755 })
    // Empty and not executable, so it can't be started, while `crashing` starts and then dies by a
    // signal.
    await writeFile(broken, '')
    await writeFile(crashing, '#!/bin/sh\nkill -ABRT $$\n', { mode: 0o755 })
    const address = 'https://example.com/?a=1&b=2'

    const candidates = [join(folder, 'missing'), chrome]
    expect(await openInChromeOrDefault(desktop, address, candidates)).toBe('chrome')
    // Polled because the script may still be writing when the call returns.
    await expect.poll(() => readFile(`${chrome}.args`, 'utf8')).toBe(`${address}\n`)
    expect(openedInDefault).not.toHaveBeenCalled()

    expect(await openInChromeOrDefault(desktop, address, [])).toBe('default')
    expect(await openInChromeOrDefault(desktop, address, [broken])).toBe('default')
    expect(await openInChromeOrDefault(desktop, address, [crashing])).toBe('default')
    // Once for the empty list and once for each of the two programs that fail.
    expect(openedInDefault).toHaveBeenCalledTimes(3)
  },
)

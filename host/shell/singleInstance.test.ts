/*
 * Lets several starts compete for one data folder within a single process, and checks who runs,
 * who hands over its command line and who waits. Each call of `becomeOnlyInstance` stands for one
 * start; setting `onSecondStart` is what makes the running one accept the others.
 */
import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, rm, stat, writeFile } from 'node:fs/promises'
import { Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { becomeOnlyInstance } from './singleInstance'

/** In Wine, unlike on Windows, several programs can listen on one pipe. */
const testAlone = test.skipIf(existsSync('C:\\windows\\system32\\winecfg.exe'))

// The long name alone takes 12 × 11 = 132 bytes, above the 90 that a socket path may have, so the
// socket is reached by a shorter path.
testAlone.each([
  ['on a free data folder', '', false],
  ['after a kill', '', process.platform !== 'win32'],
  ['in a folder with a long path', 'ổ-cứng-'.repeat(12), process.platform === 'linux'],
])('of many starts at once, one runs and hears of all others (%s)', async (_, name, killed) => {
  const parent = await mkdtemp(join(tmpdir(), 'instance-'))
  const folder = join(parent, name)
  await mkdir(folder, { recursive: true })
  if (killed) await writeFile(join(folder, 'instance.sock'), '') // as dead as a killed one's

  const heard = vi.fn()
  const starts = Array.from({ length: 8 }, async (_, i) => {
    const instance = await becomeOnlyInstance(folder, [`start ${i}`])
    // Until this is set, the other starts are told to wait and ask again.
    if (instance) instance.onSecondStart = heard
    return instance
  })
  const running = (await Promise.all(starts)).filter((instance) => instance !== null)
  expect(running).toHaveLength(1)
  await expect.poll(() => heard).toHaveBeenCalledTimes(7)
  // The plain file left by the "killed" one has been replaced by a socket that is listened on.
  if (killed) expect((await stat(join(folder, 'instance.sock'))).isSocket()).toBe(true)
  running[0]?.close()
  await rm(parent, { recursive: true })
})

testAlone('a start while the application is ending takes over when it has ended', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'instance-'))
  // Its `onSecondStart` stays null, as in an application that is ending, so it answers every start
  // with `wait`.
  const ending = await becomeOnlyInstance(folder, [])
  const say = vi.spyOn(console, 'info').mockReturnValue()
  const next = becomeOnlyInstance(folder, ['next'])
  const isAsked = vi.spyOn(Socket.prototype, 'write')
  // Only the date is faked; the pauses between attempts and the polling need real timers.
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  for (let times = 1; times < 4; times++) {
    await expect.poll(() => isAsked.mock.calls.length).toBeGreaterThan(3 * times)
    // Each jump is far beyond the 5 seconds allowed for silence, but an answer of `wait` stops
    // that count, so `next` must not give up.
    vi.setSystemTime(Date.now() + 60_000) // it has a lot to write
  }
  ending?.close()
  const running = await next
  expect(running).not.toBeNull()
  expect(say).toHaveBeenCalledWith(expect.stringContaining('waiting'))
  say.mockRestore()
  running?.close()
  await rm(folder, { recursive: true })
})

test('says what to do when the data folder can not be written', async () => {
  // The folder would lie inside a file, so creating it fails whatever rights the user has, even
  // for root.
  const start = becomeOnlyInstance(join(import.meta.filename, 'data'), [])
  await expect(start).rejects.toThrow('--user-data')
})

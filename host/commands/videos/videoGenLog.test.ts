/*
 * Checks the exact text of the trace with a stopped clock and a temporary folder for logs, and
 * that without such a folder nothing is written.
 */
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { logsDir } from '../../lib/log'
import { vgDebug, vgDebugBeginRun, vgDebugEnsureFile } from './videoGenLog'

// With `spy` the real functions stay in place until a test gives one another answer.
vi.mock('../../lib/log', { spy: true })

test('a run starts the log anew and times each line', async () => {
  // This must come before logsDir is given a folder below.
  vgDebug('without a folder for logs, nothing is written')
  expect(vgDebugEnsureFile()).toBeNull()

  const folder = await mkdtemp(join(tmpdir(), 'logs-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  onTestFinished(() => void vi.useRealTimers())
  vi.mocked(logsDir).mockReturnValue(folder)
  // Given in local time, as the log prints it, so the test passes in any time zone.
  vi.useFakeTimers({ now: new Date(2024, 0, 31, 9, 5, 3, 2) })

  vgDebugBeginRun('OLD RUN')
  vi.advanceTimersByTime(1000)
  vgDebugBeginRun('TẠO VIDEO')
  vi.advanceTimersByTime(25)
  vgDebug('pools')
  vi.advanceTimersByTime(15)
  vgDebug('combo done')

  const path = vgDebugEnsureFile()
  expect(path).toBe(join(folder, 'video-gen-debug.log'))
  // Nothing of the old run is left, and T counts from the second start: 25 + 15 = 40 ms.
  expect(await readFile(path ?? '', 'utf8')).toBe(
    '[09:05:04.002] (+0ms | T0ms) ════════ TẠO VIDEO ════════\n' +
      '[09:05:04.027] (+25ms | T25ms) pools\n' +
      '[09:05:04.042] (+15ms | T40ms) combo done\n',
  )
})

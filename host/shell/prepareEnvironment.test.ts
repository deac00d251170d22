/*
 * Checks which locale and window variables remain for the programs that are started later.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { prepareEnvironment } from './prepareEnvironment'

afterEach(() => vi.unstubAllEnvs())

// `C` and an unknown charset don't report UTF-8 and are replaced; `C.utf8` does, and stays as it
// is spelled.
test.runIf(process.platform === 'linux').each([
  ['C', 'C.UTF-8'],
  ['vi_VN.no-such-charset', 'C.UTF-8'],
  ['C.utf8', 'C.utf8'],
])('with the locale %s, programs are started with %s, and for no window', async (locale, own) => {
  vi.stubEnv('LC_ALL', locale)
  vi.stubEnv('WINDOWID', '6291468')
  await prepareEnvironment()
  expect([process.env.LC_ALL, process.env.WINDOWID]).toEqual([own, undefined])
})

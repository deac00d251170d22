/*
 * Checks that stored paths into renamed folders are rewritten once, with either separator, and
 * that a full storage only puts it off.
 */
import { expect, test, vi } from 'vitest'
import { migrateStoredProjectPaths } from './storedProjectPaths'

test.each([
  { system: 'POSIX', dir: '/p', sep: '/' },
  { system: 'Windows', dir: 'C:\\P', sep: '\\' },
])('$system paths follow the folders that are gone', async ({ dir, sep }) => {
  const join = (...parts: string[]) => parts.join(sep)
  const existing = new Set([join(dir, 'voice')])
  vi.stubGlobal('api', {
    path: { sep, join },
    fs: {
      exists: async (path: string) => {
        // A folder that can't be asked for counts as present, so its paths stay.
        if (path.endsWith('scenes')) throw new Error('The drive does not answer.')
        return existing.has(path)
      },
    },
  })
  // Only the first two entries may change: `output2` merely starts alike, and the last path lies
  // outside the project.
  const list = (output: string) =>
    JSON.stringify([
      join(dir, output, 'a.mp4'),
      join(dir, output),
      join(dir, 'output2', 'x'),
      join(dir, 'voice', 'b.mp3'),
      join(dir, 'scenes', 'c.mp4'),
      join('other', 'output', 'd.mp4'),
    ])
  localStorage.clear()
  localStorage.setItem('quorvane:jobs:p1', list('output'))
  localStorage.setItem('quorvane:language', 'vi')

  const full = vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  // Nothing could be stored, so no change is reported and the next call tries again.
  expect(await migrateStoredProjectPaths(dir)).toBe(false)
  full.mockRestore()

  expect(await migrateStoredProjectPaths(dir)).toBe(true)
  expect(localStorage.getItem('quorvane:jobs:p1')).toBe(list('videos'))
  expect(await migrateStoredProjectPaths(dir)).toBe(false)
})

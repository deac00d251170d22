/*
 * Checks that all readers share the recent project, that it outlasts a restart, and that a full
 * storage doesn't make setting it fail.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { renderHook } from '../testing/render'

test('remembers the project that was opened last, also for the next start', async () => {
  localStorage.setItem('quorvane:recent-project', 'p1')
  const { setRecentProject, useRecentProjectId } = await import('./recentProject')
  const readers = [await renderHook(useRecentProjectId), await renderHook(useRecentProjectId)]
  expect(readers.map((reader) => reader.current)).toEqual(['p1', 'p1'])

  act(() => setRecentProject('p2'))
  expect(readers.map((reader) => reader.current)).toEqual(['p2', 'p2'])

  // The module reads the storage only as it loads, so a restart needs a fresh copy of it.
  vi.resetModules()
  const afterRestart = await import('./recentProject')
  expect((await renderHook(afterRestart.useRecentProjectId)).current).toBe('p2')

  vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  act(() => afterRestart.setRecentProject('p3'))
})

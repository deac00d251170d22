/*
 * Checks that a reset mark is shared by the lists of one scope and workflow, is read back from
 * storage, and survives in memory where storage fails. The hooks share one atom at module level,
 * which outlives each test, so the tests use scopes of their own.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { renderHook } from '../../testing/render'
import { useWorkflowResetMark } from './useWorkflowResetMark'

/** The mark as a mounted list sees it. */
const list = (scope: string | null) =>
  renderHook(() => useWorkflowResetMark(scope, 'scene-workflow'))

test('starting over moves the mark of every list of that workflow, and of no other', async () => {
  // The clock stays at this time for the tests below; the last one expects 5000 from it again.
  vi.setSystemTime(5000)
  const lists = [await list('/a'), await list('/a'), await list('/b')]
  act(() => lists[0]?.current.markReset())
  expect(lists.map(({ current }) => current.resetAt)).toEqual([5000, 5000, 0])
  expect(localStorage.getItem('quorvane:workflow-reset:/a:scene-workflow')).toBe('5000')
})

// "yesterday" becomes NaN as a number, which the schema rejects, so its fallback of 0 applies:
// never started over.
test.each([
  ['1700000000000', 1_700_000_000_000],
  ['', 0],
  ['yesterday', 0],
])('after a restart the stored text "%s" is the time %d', async (stored, time) => {
  localStorage.setItem(`quorvane:workflow-reset:/c${stored}:scene-workflow`, stored)
  expect((await list(`/c${stored}`)).current.resetAt).toBe(time)
})

test('without a scope there is no mark', async () => {
  // Emptied first, so that a length of 0 at the end proves that `markReset` wrote nothing.
  localStorage.clear()
  const { current } = await list('')
  act(() => current.markReset())
  expect((await list('')).current.resetAt).toBe(0)
  expect(localStorage.length).toBe(0)
})

test('a mark that cannot be stored holds until the application ends', async () => {
  const fail = () => {
    throw new Error('denied')
  }
  // Reading and writing both throw from here on, so the 5000 below can only come from the atom.
  vi.stubGlobal('localStorage', { getItem: fail, setItem: fail })
  const results = await list('/d')
  expect(results.current.resetAt).toBe(0)
  act(() => results.current.markReset())
  expect(results.current.resetAt).toBe(5000)
})

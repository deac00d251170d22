/*
 * Runs the hook with a counter as the owner, under a faked `performance` clock, so that time
 * passes only where a change waits. Each change moves the clock on, records the number from before
 * it and then raises it. The triples compared are the number, `canUndo` and `canRedo`.
 */
import { act } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { renderHook } from '../testing/render'
import { useUndoHistory } from './useUndoHistory'

beforeEach(() => void vi.useFakeTimers({ toFake: ['performance'] }))
afterEach(() => void vi.useRealTimers())

/** An owner whose state is a number; each change waits the given milliseconds first. */
async function counter() {
  let state = 0
  const history = await renderHook(() =>
    useUndoHistory<number>((snapshot) => {
      state = snapshot
    }),
  )
  return {
    change: (wait: number) =>
      act(async () => {
        vi.advanceTimersByTime(wait)
        history.current.record(state)
        state++
      }),
    undo: () => act(async () => history.current.undo(state)),
    redo: () => act(async () => history.current.redo(state)),
    shown: () => [state, history.current.canUndo, history.current.canRedo],
  }
}

test('a burst of changes is one step, however long it lasts', async () => {
  const { change, undo, redo, shown } = await counter()
  // Each gap is measured from the change before, not from the first one, so ten changes over three
  // seconds leave the single snapshot 0. The wait of 600 ms exceeds the window and adds 10.
  for (let index = 0; index < 10; index++) await change(300)
  await change(600)

  await undo()
  expect(shown()).toEqual([10, true, true])
  await undo()
  expect(shown()).toEqual([0, false, true])
  await undo()
  expect(shown()).toEqual([0, false, true])
  await redo()
  expect(shown()).toEqual([10, true, true])
})

test('the first change after an undo is a step, and every change empties redo', async () => {
  const { change, undo, shown } = await counter()
  await change(0)
  await undo()
  await change(100)
  expect(shown()).toEqual([1, true, false])

  await change(600)
  await undo()
  await change(0)
  // Only 100 ms after the last change, so it merges: the stack holds 0 and 1, and one undo leads
  // from 3 to 1.
  await change(100)
  expect(shown()).toEqual([3, true, false])
  await undo()
  expect(shown()).toEqual([1, true, true])
})

test('reaches back a hundred steps', async () => {
  const { change, undo, shown } = await counter()
  // The snapshots are 0 to 100. The limit drops 0, so the hundredth undo reaches 1 and the last
  // one finds nothing.
  for (let index = 0; index < 101; index++) await change(600)
  for (let index = 0; index < 101; index++) await undo()
  expect(shown()).toEqual([1, false, true])
})

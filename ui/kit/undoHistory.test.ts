/*
 * Tries the undo history on a counter, whose number tells which snapshot came back. Only
 * `performance` is faked, the clock that `record` reads, so the waits decide what merges: up to
 * 500 ms after the last record is the same step.
 */
import { createAtom } from '@xstate/store-react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { makeUndoHistory } from './undoHistory'

beforeEach(() => void vi.useFakeTimers({ toFake: ['performance'] }))
afterEach(() => void vi.useRealTimers())

/** An owner whose state is a number; each change waits the given milliseconds first. */
function counter() {
  const state = createAtom(0)
  const { record, recordAlone, undo, redo, canUndo, canRedo } = makeUndoHistory(
    () => ({ state: state.get() }),
    (snapshot) => state.set(snapshot.state),
  )
  canUndo.subscribe(() => {}) // as the buttons do
  return {
    change(wait: number, isAlone = false) {
      vi.advanceTimersByTime(wait)
      if (isAlone) recordAlone()
      else record()
      state.set((count) => count + 1)
    },
    undo,
    redo,
    shown: () => [state.get(), canUndo.get(), canRedo.get()],
  }
}

test('a burst of changes is one step, however long it lasts', () => {
  const { change, undo, redo, shown } = counter()
  // The last comes 2700 ms after the first, yet each is only 300 ms after the one before.
  for (let index = 0; index < 10; index++) change(300)
  change(600)

  undo()
  expect(shown()).toEqual([10, true, true])
  undo()
  expect(shown()).toEqual([0, false, true])
  // With no step left, undo changes nothing.
  undo()
  expect(shown()).toEqual([0, false, true])
  redo()
  expect(shown()).toEqual([10, true, true])
})

test('the first change after an undo is a step, and every change empties redo', () => {
  const { change, undo, shown } = counter()
  change(0)
  undo()
  change(100)
  expect(shown()).toEqual([1, true, false])

  change(600)
  undo()
  // Undo ended the step, so this is a new one even without a wait; the next change joins it.
  change(0)
  change(100)
  expect(shown()).toEqual([3, true, false])
  undo()
  expect(shown()).toEqual([1, true, true])
})

test('a change can be a step of its own, however soon others follow', () => {
  const { change, undo, shown } = counter()
  change(0)
  change(100, true)
  // Only 100 ms later, but a step too: the snapshots are now 0, 1 and 2.
  change(100)
  undo()
  expect(shown()).toEqual([2, true, true])
  undo()
  expect(shown()).toEqual([1, true, true])
})

test('reaches back a hundred steps', () => {
  const { change, undo, shown } = counter()
  // Takes the snapshots 0 to 100 and drops the oldest, so the last undo finds none and the count
  // stays at 1.
  for (let index = 0; index < 101; index++) change(600)
  for (let index = 0; index < 101; index++) undo()
  expect(shown()).toEqual([1, false, true])
})

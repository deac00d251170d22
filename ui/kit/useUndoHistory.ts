import { useRef, useState } from 'react'

/** Changes that follow each other within this time are one step. */
const MERGE_WINDOW_MS = 500
const MAX_STEPS = 100

export interface UndoHistory<Snapshot> {
  canUndo: boolean
  canRedo: boolean
  /** Takes the state from before a change. */
  record(snapshot: Snapshot): void
  /** Takes the current state, so that it can be brought back. */
  undo(current: Snapshot): void
  redo(current: Snapshot): void
}

/** Steps back and forth between whole snapshots; `restore` puts one in place of the owner's state. */
export function useUndoHistory<Snapshot>(
  restore: (snapshot: Snapshot) => void,
): UndoHistory<Snapshot> {
  const [stacks] = useState(() => ({ past: [] as Snapshot[], future: [] as Snapshot[] }))
  const lastRecord = useRef(Number.NEGATIVE_INFINITY)
  const [undoSteps, setUndoSteps] = useState(0)
  const [redoSteps, setRedoSteps] = useState(0)

  const showSteps = () => {
    setUndoSteps(stacks.past.length)
    setRedoSteps(stacks.future.length)
  }

  const move = (from: Snapshot[], to: Snapshot[], current: Snapshot) => {
    if (from.length === 0) return
    const snapshot = from.pop() as Snapshot
    to.push(current)
    lastRecord.current = Number.NEGATIVE_INFINITY // the next change is a step of its own
    showSteps()
    restore(snapshot)
  }

  return {
    canUndo: undoSteps > 0,
    canRedo: redoSteps > 0,
    record(snapshot) {
      const now = performance.now()
      if (now - lastRecord.current > MERGE_WINDOW_MS) {
        stacks.past.push(snapshot)
        if (stacks.past.length > MAX_STEPS) stacks.past.shift()
      }
      lastRecord.current = now
      stacks.future.length = 0
      showSteps()
    },
    undo: (current) => move(stacks.past, stacks.future, current),
    redo: (current) => move(stacks.future, stacks.past, current),
  }
}

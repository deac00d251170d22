import { createAtom, type ReadonlyAtom } from '@xstate/store-react'

/** Changes that follow each other within this time are one step. */
const MERGE_WINDOW_MS = 500
const USUAL_STEPS = 100

export interface UndoHistory {
  canUndo: ReadonlyAtom<boolean>
  canRedo: ReadonlyAtom<boolean>
  /** Called before each change. */
  record(): void
  /**
   * Called before a change that the user doesn't make by hand, so that it is a step of its own. Where nothing
   * comes of that, the returned function leaves all steps as they were, as long as no other was taken.
   */
  recordAlone(): () => void
  undo(): void
  redo(): void
}

/** Steps back and forth between whole snapshots of its owner's state. */
export function makeUndoHistory<Snapshot extends object>(
  take: () => Snapshot,
  restore: (snapshot: Snapshot) => void,
  maxSteps = USUAL_STEPS,
): UndoHistory {
  const past = createAtom<Snapshot[]>([])
  const future = createAtom<Snapshot[]>([])
  let lastRecord = Number.NEGATIVE_INFINITY

  const endStep = () => {
    lastRecord = Number.NEGATIVE_INFINITY
  }
  const move = (from: typeof past, to: typeof past) => {
    const snapshot = from.get().at(-1)
    if (!snapshot) return
    from.set(from.get().slice(0, -1))
    to.set([...to.get(), take()])
    endStep()
    restore(snapshot)
  }

  const record = () => {
    const now = performance.now()
    if (now - lastRecord > MERGE_WINDOW_MS) {
      past.set([...past.get(), take()].slice(-maxSteps))
    }
    lastRecord = now
    future.set([])
  }

  return {
    canUndo: createAtom(() => past.get().length > 0),
    canRedo: createAtom(() => future.get().length > 0),
    record,
    recordAlone() {
      const before = [past.get(), future.get()] as const
      endStep()
      record()
      endStep()
      return () => {
        past.set(before[0])
        future.set(before[1])
      }
    },
    undo: () => move(past, future),
    redo: () => move(future, past),
  }
}

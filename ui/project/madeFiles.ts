type Listener = (paths: string[]) => void

/** Whoever tells of files and whoever hears of them need not know each other. */
function makeChannel() {
  const listeners = new Set<Listener>()
  return {
    tell(paths: string[]): void {
      for (const listener of listeners) listener(paths)
    },
    /** Until the returned function is called. */
    hear(listener: Listener): () => void {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}

/** Of files as soon as they are there, so that they are backed up, whatever happens before the others are. */
export const { tell: tellSaved, hear: hearSaved } = makeChannel()

/** For whoever may hear of a file twice. */
export function tellSavedOnce(): Listener {
  const told = new Set<string>()
  return (paths) => {
    const others = paths.filter((path) => !told.has(path))
    for (const path of others) told.add(path)
    if (others.length > 0) tellSaved(others)
  }
}

/** Of all that were made together, once there will be no more of them. */
export const { tell: tellMade, hear: hearMade } = makeChannel()

/** Of files that the user has just deleted where they were made. */
export const { tell: tellDeleted, hear: hearDeleted } = makeChannel()

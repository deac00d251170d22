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

/** Of files that were just made in a project, whatever area makes them, so that they are backed up, for one. */
export const { tell: tellMade, hear: hearMade } = makeChannel()

/** Of files that the user has just deleted where they were made. */
export const { tell: tellDeleted, hear: hearDeleted } = makeChannel()

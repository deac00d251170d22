type Listener = (paths: string[]) => void

const listeners = new Set<Listener>()

/** Tells of files that were just made in a project, so that they are backed up, for one. */
export function tellMade(paths: string[]): void {
  for (const listener of listeners) listener(paths)
}

/** Until the returned function is called, hears of all files that are made, whatever area makes them. */
export function hearMade(listener: Listener): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

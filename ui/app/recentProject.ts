import { useSyncExternalStore } from 'react'

const RECENT_PROJECT_KEY = 'quorvane:recent-project'

let recentId = localStorage.getItem(RECENT_PROJECT_KEY)
const listeners = new Set<() => void>()

/** Remembers the project that was opened last. */
export function setRecentProject(id: string): void {
  if (id === recentId) return
  recentId = id
  localStorage.setItem(RECENT_PROJECT_KEY, id)
  for (const listener of listeners) listener()
}

const subscribe = (listener: () => void) => {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/** The project may be gone meanwhile. */
export const useRecentProjectId = (): string | null =>
  useSyncExternalStore(subscribe, () => recentId)

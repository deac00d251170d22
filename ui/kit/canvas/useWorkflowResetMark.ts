import { useSyncExternalStore } from 'react'
import { createChanges } from './changes'

const changes = createChanges()
const times = new Map<string, number>()

function readTime(key: string | null): number {
  if (!key) return 0
  const known = times.get(key)
  if (known !== undefined) return known
  try {
    const stored = Number(localStorage.getItem(key)) || 0
    times.set(key, stored)
    return stored
  } catch {
    return 0
  }
}

/**
 * Remembers when a workflow was started over, so that its lists can hide what is older and still on
 * the disk. The scope is a folder or a project; without one there is nothing to remember.
 */
export function useWorkflowResetMark(scope: string | null | undefined, workflow: string) {
  const key = scope ? `quorvane:workflow-reset:${scope}:${workflow}` : null
  return {
    /** Milliseconds since the epoch, 0 for never. Show only items later than this. */
    resetAt: useSyncExternalStore(changes.subscribe, () => readTime(key)),
    markReset() {
      if (!key) return
      const now = Date.now()
      times.set(key, now)
      try {
        localStorage.setItem(key, String(now))
      } catch {
        // The mark then holds until the application ends.
      }
      changes.notify()
    },
  }
}

import { createAtom, useAtom } from '@xstate/store-react'
import { z } from 'zod'
import { recall, remember } from '../remember'

/** The marks of this run, by the key under which each is stored. */
const marks = createAtom<Record<string, number>>({})

const storedTime = (key: string): number => recall(key, z.coerce.number().catch(0))

/**
 * Remembers when a workflow was started over, so that its lists can hide what is older and still on
 * the disk. The scope is a folder or a project; without one there is nothing to remember.
 */
export function useWorkflowResetMark(scope: string | null | undefined, workflow: string) {
  const key = scope ? `quorvane:workflow-reset:${scope}:${workflow}` : null
  return {
    /** Milliseconds since the epoch, 0 for never. Show only items later than this. */
    resetAt: useAtom(marks, (times) => (key ? (times[key] ?? storedTime(key)) : 0)),
    markReset() {
      if (!key) return
      const now = Date.now()
      marks.set((times) => ({ ...times, [key]: now }))
      remember(key, String(now)) // else the mark holds until the application ends
    },
  }
}

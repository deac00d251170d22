import { useSelector } from '@xstate/react'
import { createStore } from '@xstate/store'

const RECENT_PROJECT_KEY = 'quorvane:recent-project'

const recentProject = createStore({
  context: { id: localStorage.getItem(RECENT_PROJECT_KEY) },
  on: { opened: (_, { id }: { id: string }) => ({ id }) },
})

/** Remembers the project that was opened last. */
export function setRecentProject(id: string): void {
  recentProject.trigger.opened({ id })
  localStorage.setItem(RECENT_PROJECT_KEY, id)
}

/** The project may be gone meanwhile. */
export const useRecentProjectId = (): string | null =>
  useSelector(recentProject, ({ context }) => context.id)

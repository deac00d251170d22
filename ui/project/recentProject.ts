import { createAtom, useAtom } from '@xstate/store-react'
import { textOrNull } from '../../common/checks'
import { recall, remember } from '../kit/remember'

const RECENT_PROJECT_KEY = 'quorvane:recent-project'

const recentProject = createAtom(recall(RECENT_PROJECT_KEY, textOrNull))

/** Remembers the project that was opened last. */
export function setRecentProject(id: string): void {
  recentProject.set(id)
  remember(RECENT_PROJECT_KEY, id)
}

/** The project may be gone meanwhile. */
export const useRecentProjectId = (): string | null => useAtom(recentProject)

import {
  LEGACY_DIRS,
  type Move,
  movedPath,
  rewriteLegacyPaths,
  withMovedPaths,
} from '../../common/projects'
import { hostPathSeparator, invokeFsExists, joinHostPath } from '../client/ipcClient'
import { remember } from '../kit/remember'

/**
 * Earlier versions named some folders of a project otherwise, and the page's storage still has paths
 * into them. Answers whether any was rewritten; what has read the storage must read it again then.
 */
export async function migrateStoredProjectPaths(projectDir: string): Promise<boolean> {
  const isGone = await Promise.all(
    LEGACY_DIRS.map(async ([oldName]) => {
      const exists = await invokeFsExists(joinHostPath(projectDir, oldName)).catch(() => true)
      return !exists
    }),
  )
  const renamed = LEGACY_DIRS.filter((_, index) => isGone[index])
  return rewriteStorage((stored) =>
    renamed.reduce(
      (text, [oldName, newName]) =>
        rewriteLegacyPaths(text, projectDir, oldName, newName, hostPathSeparator()),
      stored,
    ),
  )
}

/** The same after folders have moved. */
export const followStoredPaths = (moves: Move[]): boolean =>
  moves.length > 0 &&
  rewriteStorage((stored) => withMovedPaths(stored, (path) => movedPath(path, moves)) ?? stored)

function rewriteStorage(rewrite: (stored: string) => string): boolean {
  let changed = false
  for (const key of Object.keys(localStorage)) {
    const stored = localStorage.getItem(key) ?? ''
    const rewritten = rewrite(stored)
    if (rewritten !== stored && remember(key, rewritten)) changed = true
  }
  return changed
}

/** Starts the page again in a project. Nobody works with the old paths until it is gone. */
export async function openAnew(projectId: string): Promise<never> {
  const route = `/projects/${projectId}`
  // The list leads on only when the project is ready, and the new page knows nothing of that.
  if (!location.pathname.startsWith(route)) history.pushState(null, '', route)
  location.reload()
  return new Promise(() => {})
}

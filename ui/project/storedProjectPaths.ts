import { LEGACY_DIRS, rewriteLegacyPaths } from '../../common/projects'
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
  let changed = false
  for (const key of Object.keys(localStorage)) {
    const stored = localStorage.getItem(key) ?? ''
    const rewritten = renamed.reduce(
      (text, [oldName, newName]) =>
        rewriteLegacyPaths(text, projectDir, oldName, newName, hostPathSeparator()),
      stored,
    )
    if (rewritten !== stored && remember(key, rewritten)) changed = true
  }
  return changed
}

import type { ProjectMeta } from '../../common/projects'
import { invokeTakeUpProject } from '../client/ipcClient'
import { followUnsaved, isAllSaved } from './backgroundSaves'
import { mayEndWork } from './mayEndWork'
import { followStoredPaths, openAnew } from './storedProjectPaths'

/** Has a project in the folder where it is now. With an id, the folder must be that project's. */
export async function takeUpProject(dir: string, projectId?: string): Promise<ProjectMeta> {
  const { project, moves } = await followUnsaved(invokeTakeUpProject(dir, projectId))
  if (moves.length === 0 && !projectId) return project
  if (!(await isAllSaved()) && !(await mayEndWork('otherProject', 'saving.loss'))) {
    throw new Error('The latest changes are not saved yet.')
  }
  // Whatever still runs would bring the old paths back.
  addEventListener('pagehide', () => followStoredPaths(moves))
  return openAnew(project.id)
}

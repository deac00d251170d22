import type { ProjectMeta } from '../../common/projects'
import { invokeTakeUpProject } from '../client/ipcClient'
import { followStoredPaths, openAnew } from './storedProjectPaths'

/** Has a project in the folder where it is now. With an id, the folder must be that project's. */
export async function takeUpProject(dir: string, projectId?: string): Promise<ProjectMeta> {
  const { project, moves } = await invokeTakeUpProject(dir, projectId)
  return followStoredPaths(moves) ? openAnew(project.id) : project
}

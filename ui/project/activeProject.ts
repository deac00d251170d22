import { useSelector } from '@xstate/react'
import { useAtom } from '@xstate/store-react'
import { createContext, useContext } from 'react'
import type { StateValueFrom } from 'xstate'
import { isFailure } from '../../common/errors'
import { contestedFolders, missingFolders } from './backgroundSaves'
import type { projectMachine } from './projectMachine'
import { ProjectsContext } from './projectsMachine'
import type { OpenProject } from './work'

export interface ActiveProject {
  id: string
  name: string
  /** Null until the project is ready. */
  dir: string | null
  status: StateValueFrom<typeof projectMachine>
  /** Its folder isn't where it was. */
  isMissing: boolean
  /** Another computer has changed what was to be saved. */
  isContested: boolean
}

/** The project that is open, or about to be; null when none is. */
export function useActiveProject(): ActiveProject | null {
  const actor = ProjectsContext.useSelector(({ context }) => context.activeProjectRef)
  const project = useSelector(actor ?? undefined, (snapshot) => snapshot)
  const missing = useAtom(missingFolders)
  const contested = useAtom(contestedFolders)
  if (!project) return null
  const { projectId, projectName, projectDir, failure } = project.context
  return {
    id: projectId,
    name: projectName,
    dir: projectDir,
    status: project.value,
    isMissing:
      missing.includes(projectDir ?? '') ||
      (isFailure(failure, 'InvalidInputError') && failure.reason === 'folderMissing'),
    isContested: contested.includes(projectDir ?? ''),
  }
}

export const OpenProjectContext = createContext<OpenProject | null>(null)

/** For the tools of a project: that of their page. It is open, and never the one before. */
export function useOpenProject(): OpenProject {
  const project = useContext(OpenProjectContext)
  if (!project) throw new Error('This belongs on the page of a project.')
  return project
}

import { useSelector } from '@xstate/react'
import type { StateValueFrom } from 'xstate'
import { AppMachineContext } from './appMachine'
import type { projectMachine } from './projectMachine'

export interface ActiveProject {
  id: string
  name: string
  /** Null until the project is ready. */
  dir: string | null
  status: StateValueFrom<typeof projectMachine>
}

/** The project that is open, or about to be; null when none is. */
export function useActiveProject(): ActiveProject | null {
  const actor = AppMachineContext.useSelector(({ context }) => context.activeProjectRef)
  const project = useSelector(actor ?? undefined, (snapshot) => snapshot)
  if (!project) return null
  const { projectId, projectName, projectDir } = project.context
  return { id: projectId, name: projectName, dir: projectDir, status: project.value }
}

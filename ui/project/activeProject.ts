import { useSelector } from '@xstate/react'
import type { ContextFrom, StateValueFrom } from 'xstate'
import { AppMachineContext } from '../app/appMachine'
import type { projectMachine } from './projectMachine'

type Actors = Pick<ContextFrom<typeof projectMachine>, 'mediaPoolRef' | 'batchRef'>

/** The folder and the actors are null until the project is ready. */
export interface ActiveProject extends Actors {
  id: string
  name: string
  dir: string | null
  status: StateValueFrom<typeof projectMachine>
}

/** A project that is ready. */
export type OpenProject = { [Part in keyof ActiveProject]: NonNullable<ActiveProject[Part]> }

/** The project that is open, or about to be; null when none is. */
export function useActiveProject(): ActiveProject | null {
  const actor = AppMachineContext.useSelector(({ context }) => context.activeProjectRef)
  const project = useSelector(actor ?? undefined, (snapshot) => snapshot)
  if (!project) return null
  const { projectId, projectName, projectDir, mediaPoolRef, batchRef } = project.context
  return {
    id: projectId,
    name: projectName,
    dir: projectDir,
    status: project.value,
    mediaPoolRef,
    batchRef,
  }
}

const isOpen = (project: ActiveProject | null): project is OpenProject =>
  project !== null && Object.values(project).every((part) => part !== null)

export function useOpenProject(): OpenProject | null {
  const project = useActiveProject()
  return isOpen(project) ? project : null
}

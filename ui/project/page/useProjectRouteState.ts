import { useEffect, useState } from 'react'
import type { ActorRefFrom } from 'xstate'
import type { ProjectMeta } from '../../../common/projects'
import { useActiveProject } from '../activeProject'
import { AppMachineContext, type appMachine } from '../../app/appMachine'
import { logInfo } from '../../client/logging'
import { setRecentProject } from '../recentProject'

export const PROJECT_OPEN_RECOVERY_MS = 10_000

/** `recovery`: it has been opening for so long that the user may want to try again. */
export type ProjectRouteState = 'active' | 'missing' | 'opening' | 'recovery'

interface RouteFacts {
  isReady: boolean
  /** The list of projects has been read. */
  isListKnown: boolean
  isListed: boolean
}

export function projectRouteBaseState({ isReady, isListKnown, isListed }: RouteFacts) {
  if (isReady) return 'active'
  return isListKnown && !isListed ? 'missing' : 'opening'
}

export const projectRouteState = (
  base: ReturnType<typeof projectRouteBaseState>,
  isLate: boolean,
): ProjectRouteState => (base === 'opening' && isLate ? 'recovery' : base)

function requestOpen(app: ActorRefFrom<typeof appMachine>, { id, name }: ProjectMeta) {
  logInfo(`[project-route] requesting ${id}`)
  app.send({ type: 'OPEN_PROJECT', projectId: id, projectName: name })
}

/** Opens the project that the address names, and says how far it is. */
export function useProjectRouteState(projectId: string) {
  const app = AppMachineContext.useActorRef()
  const listed = AppMachineContext.useSelector(({ context }) =>
    context.projectList.find(({ id }) => id === projectId),
  )
  const isListKnown = AppMachineContext.useSelector(
    (state) =>
      state.matches('ready') &&
      !state.matches({ ready: 'loadingProjects' }) &&
      !state.context.isProjectListUnread,
  )
  const activeProject = useActiveProject()
  const project = activeProject?.id === projectId ? activeProject : null
  const isRequested = project !== null

  useEffect(() => {
    if (listed && !isRequested) requestOpen(app, listed)
  }, [app, listed, isRequested])
  useEffect(() => {
    if (listed) setRecentProject(listed.id)
  }, [listed])

  const base = projectRouteBaseState({
    isReady: project?.status === 'ready',
    isListKnown,
    isListed: listed !== undefined,
  })
  const isOpening = base === 'opening'
  const [isLate, setLate] = useState(false)
  if (isLate && !isOpening) setLate(false)
  useEffect(() => {
    if (!isOpening || isLate) return
    const timer = setTimeout(() => setLate(true), PROJECT_OPEN_RECOVERY_MS)
    return () => clearTimeout(timer)
  }, [isOpening, isLate])

  const state = projectRouteState(base, isLate)
  useEffect(() => logInfo(`[project-route] ${projectId} state=${state}`), [projectId, state])

  return {
    state,
    name: listed?.name ?? project?.name ?? projectId,
    hasFailed: project?.status === 'error',
    retry() {
      logInfo(`[project-route] retry ${projectId}`)
      setLate(false)
      app.send({ type: 'CLOSE_PROJECT' })
      if (listed) requestOpen(app, listed)
      else app.send({ type: 'REFRESH_PROJECTS' })
    },
  }
}

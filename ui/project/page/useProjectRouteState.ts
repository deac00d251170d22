import { useEffect, useState } from 'react'
import type { ActorRefFrom } from 'xstate'
import type { ProjectMeta } from '../../../common/projects'
import { logInfo } from '../../client/logging'
import { useActiveProject } from '../activeProject'
import { isAllSaved } from '../backgroundSaves'
import { isListKnown, ProjectsContext, type projectsMachine } from '../projectsMachine'
import { setRecentProject } from '../recentProject'

export const PROJECT_OPEN_RECOVERY_MS = 10_000

/**
 * `missing`: there is no such project. `folderMissing`: there is, but not its folder. `contested`: another
 * computer has changed it too. `recovery`: it has been opening for so long that the user may want to try
 * again.
 */
export type ProjectRouteState =
  'active' | 'missing' | 'folderMissing' | 'contested' | 'opening' | 'recovery'

interface RouteFacts {
  isReady: boolean
  /** The list of projects has been read. */
  isListKnown: boolean
  isListed: boolean
  isFolderMissing: boolean
  isContested: boolean
}

export function projectRouteBaseState(facts: RouteFacts) {
  if (facts.isReady && !facts.isFolderMissing) return facts.isContested ? 'contested' : 'active'
  if (facts.isListKnown && !facts.isListed) return 'missing'
  return facts.isFolderMissing ? 'folderMissing' : 'opening'
}

export const projectRouteState = (
  base: ReturnType<typeof projectRouteBaseState>,
  isLate: boolean,
): ProjectRouteState => (base === 'opening' && isLate ? 'recovery' : base)

function requestOpen(projects: ActorRefFrom<typeof projectsMachine>, { id, name }: ProjectMeta) {
  logInfo(`[project-route] requesting ${id}`)
  projects.send({ type: 'OPEN_PROJECT', projectId: id, projectName: name })
}

/** Opens the project that the address names, and says how far it is. */
export function useProjectRouteState(projectId: string) {
  const projects = ProjectsContext.useActorRef()
  const listed = ProjectsContext.useSelector(({ context }) =>
    context.projectList.find(({ id }) => id === projectId),
  )
  const isKnown = ProjectsContext.useSelector(isListKnown)
  const activeProject = useActiveProject()
  const project = activeProject?.id === projectId ? activeProject : null
  const isRequested = project !== null

  useEffect(() => {
    if (listed && !isRequested) requestOpen(projects, listed)
  }, [projects, listed, isRequested])
  useEffect(() => {
    if (listed) setRecentProject(listed.id)
  }, [listed])

  const base = projectRouteBaseState({
    isReady: project?.status === 'ready',
    isListKnown: isKnown,
    isListed: listed !== undefined,
    isFolderMissing: project?.isMissing ?? false,
    isContested: project?.isContested ?? false,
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

  function openAgain() {
    setLate(false)
    projects.send({ type: 'CLOSE_PROJECT' })
    projects.send({ type: 'REFRESH_PROJECTS' })
    if (listed) requestOpen(projects, listed)
  }
  return {
    state,
    dir: project?.dir ?? null,
    /** Where the project's folder was when it was last found. */
    lastDir: listed?.dir,
    name: listed?.name ?? project?.name ?? projectId,
    hasFailed: project?.status === 'error',
    retry() {
      logInfo(`[project-route] retry ${projectId}`)
      if (project?.status === 'ready') return isAllSaved() // it goes on where its folder is back
      openAgain()
    },
    openAgain,
  }
}

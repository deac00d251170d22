/*
 * Takes the user from the list into a project in two steps: `open` notes the wanted id and asks
 * the projects machine to open it, then effects wait for the active project to match. When it is
 * ready they navigate to it; when it fails they go there only if it is missing, and otherwise show
 * a toast and close it. A created project joins at the waiting step through `goToCreated`.
 */
import { useNavigate } from '@tanstack/react-router'
import { useEffect, useEffectEvent, useState } from 'react'
import { toast } from 'sonner'
import type { ProjectMeta } from '../../../../common/projects'
import { type ActiveProject, useActiveProject } from '../../../project/activeProject'
import { mayEndWork } from '../../../project/mayEndWork'
import { ProjectsContext } from '../../../project/projectsMachine'
import { projectLandingRoute } from '../../../project/tools'
import { useProjectsTexts } from './projectsTexts'

/** Where to go from the list, once the project that the user wants is ready. */
export function projectNavigationTarget(wantedId: string | null, project: ActiveProject | null) {
  const isThere = project?.status === 'ready' && project.id === wantedId
  return isThere ? projectLandingRoute(project.id) : null
}

/** Leads from the list into a project. */
export function useProjectsController() {
  const texts = useProjectsTexts()
  const navigate = useNavigate()
  const projects = ProjectsContext.useActorRef()
  const project = useActiveProject()
  const pendingId = ProjectsContext.useSelector(
    ({ context }) => context.pendingProjectOpen?.projectId,
  )
  const [wantedId, setWantedId] = useState<string | null>(null)
  const isOnTheWay = project !== null && project.id === wantedId

  // Reduced to a string, so that the effect below doesn't run again whenever the project object is
  // replaced.
  const targetId = projectNavigationTarget(wantedId, project)?.params.projectId
  useEffect(() => {
    if (targetId) navigate(projectLandingRoute(targetId))
  }, [navigate, targetId])

  const hasFailed = isOnTheWay && project.status === 'error'
  // Sees the current project and texts without making them dependencies, so a change in them
  // doesn't report the same failure again.
  const giveUp = useEffectEvent(() => {
    if (project?.isMissing) {
      navigate(projectLandingRoute(project.id)) // there the user can show where its folder is
      return
    }
    toast.error(texts.notOpened(project?.name ?? ''))
    projects.send({ type: 'CLOSE_PROJECT' })
  })
  useEffect(() => {
    if (hasFailed) giveUp()
  }, [hasFailed])

  return {
    openingId: pendingId ?? (project?.status === 'loading' ? project.id : null),
    async open({ id, name }: ProjectMeta) {
      // A refusal must leave everything as it was, so the wanted id is set only after this.
      // Picking the project that is already open ends no work and skips the question.
      if (id !== project?.id && !(await mayEndWork('otherProject'))) return
      setWantedId(id)
      projects.send({ type: 'OPEN_PROJECT', projectId: id, projectName: name })
    },
    /** The application opens a new project by itself. */
    goToCreated: setWantedId,
  }
}

import { useNavigate } from '@tanstack/react-router'
import { useEffect, useEffectEvent, useState } from 'react'
import { toast } from 'sonner'
import type { ProjectMeta } from '../../../../common/projects'
import { useHasRoute } from '../../../kit/layout/useHasRoute'
import { type ActiveProject, useActiveProject } from '../../../project/activeProject'
import { mayEndWork } from '../../../project/mayEndWork'
import { ProjectsContext } from '../../../project/projectsMachine'
import { projectLandingRoute } from '../../../project/tools'
import { isDriveAutoBackupChosen } from '../../drive/autoBackup'
import { useProjectsTexts } from './projectsTexts'

/** The project that the user is on the way to. */
interface Destination {
  projectId: string
  /** It is new, and first there is the offer to back it up. */
  offersDrive: boolean
}

/** Where to go from the list, once the project there is ready and nothing has to be asked before. */
export function projectNavigationTarget(
  destination: Destination | null,
  project: ActiveProject | null,
) {
  const isThere = project?.status === 'ready' && project.id === destination?.projectId
  return isThere && !destination.offersDrive ? projectLandingRoute(project.id) : null
}

/** Leads from the list into a project. */
export function useProjectsController() {
  const texts = useProjectsTexts()
  const navigate = useNavigate()
  const projects = ProjectsContext.useActorRef()
  const hasRoute = useHasRoute()
  const project = useActiveProject()
  const pendingId = ProjectsContext.useSelector(
    ({ context }) => context.pendingProjectOpen?.projectId,
  )
  const [destination, setDestination] = useState<Destination | null>(null)
  const isOnTheWay = project !== null && project.id === destination?.projectId

  const targetId = projectNavigationTarget(destination, project)?.params.projectId
  useEffect(() => {
    if (targetId) navigate(projectLandingRoute(targetId))
  }, [navigate, targetId])

  const hasFailed = isOnTheWay && project.status === 'error'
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
      if (id !== project?.id && !(await mayEndWork('otherProject'))) return
      setDestination({ projectId: id, offersDrive: false })
      projects.send({ type: 'OPEN_PROJECT', projectId: id, projectName: name })
    },
    /** The application opens a new project by itself. */
    goToCreated: (projectId: string) =>
      setDestination({
        projectId,
        offersDrive: hasRoute('/google-drive') && !isDriveAutoBackupChosen(),
      }),
    isOfferingDrive: isOnTheWay && project.status === 'ready' && destination.offersDrive,
    answerDriveOffer: () => setDestination(destination && { ...destination, offersDrive: false }),
  }
}

import { useMutation, useQuery } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { textOrNull } from '../../../../common/checks'
import { invokeAppGetDocumentsPath, invokeFsExists, joinHostPath } from '../../../client/ipcClient'
import { recall, remember } from '../../../kit/remember'
import { mayEndWork } from '../../../project/mayEndWork'
import { ProjectsContext } from '../../../project/projectsMachine'
import { changeProjects } from './changeProjects'
import { checkProjectName, defaultProjectName } from './projectName'
import { useProjectsTexts, useRefusalText } from './projectsTexts'

const LAST_PARENT_PATH_KEY = 'quorvane:last-parent-path'

/** The folder that the last new project went to, while it is there, or else the user's documents. */
async function usualParentPath(): Promise<string> {
  const last = recall(LAST_PARENT_PATH_KEY, textOrNull)
  if (last && (await invokeFsExists(last).catch(() => false))) return last
  return invokeAppGetDocumentsPath().catch(() => '')
}

/** What the dialog for a new project holds, from its opening on. */
export function useCreateProjectDialog(onCreated: (projectId: string | null) => void) {
  const actor = ProjectsContext.useActorRef()
  const texts = useProjectsTexts()
  const refusalText = useRefusalText()
  const projects = ProjectsContext.useSelector(({ context }) => context.projectList)
  const names = projects.map((project) => project.name)
  const [name, setName] = useState(defaultProjectName)
  const [pickedPath, setParentPath] = useState<string>()
  const usualPath = useQuery({
    queryKey: ['usual-parent-path'],
    queryFn: usualParentPath,
    gcTime: 0, // the next project may find another one
  })
  const parentPath = pickedPath ?? usualPath.data

  const isSent = useRef(false)
  const create = useMutation({
    mutationFn: (wish: { name: string; parentPath: string }) =>
      changeProjects(actor, { type: 'CREATE_PROJECT', ...wish }),
    onSuccess: onCreated,
    onError: () => {
      isSent.current = false
    },
  })
  const wish = { name: name.trim(), parentPath: parentPath ?? '' }
  // What was said of another name or folder doesn't hold for these.
  const isTried = create.variables?.name === wish.name && create.variables.parentPath === parentPath
  // From its creation on the project itself has the name.
  const isAccepted = create.isPending || create.isSuccess
  const problem = isAccepted ? null : checkProjectName(name, names)
  const canCreate = !problem && wish.parentPath.trim() !== ''

  return {
    name,
    setName,
    problem,
    /** Undefined while it isn't known yet, and empty when there is none. */
    parentPath,
    setParentPath,
    /** Where the project will be; null while something is missing. */
    fullPath: canCreate ? joinHostPath(wish.parentPath, wish.name) : null,
    isPending: create.isPending,
    refusal: isTried && create.error ? refusalText(create.error, texts.notCreated) : null,
    async onSubmit() {
      // The second of two quick presses comes before the first is seen.
      if (isSent.current) return
      isSent.current = true
      // The new project opens in place of the one that is open.
      if (!(await mayEndWork('otherProject'))) {
        isSent.current = false
        return
      }
      remember(LAST_PARENT_PATH_KEY, wish.parentPath)
      create.mutate(wish)
    },
  }
}

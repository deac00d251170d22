/*
 * Looks through the given folders for an existing project and offers to take it up. The query
 * yields the folder along with the name, and the button passes that folder to a mutation, which
 * first asks whether the current work may end and then changes the list of projects. The caller
 * learns the resulting id through `onOpened`.
 */
import { keepPreviousData, useMutation, useQuery } from '@tanstack/react-query'
import { FolderHeart } from 'lucide-react'
import { toast } from 'sonner'
import { invokeFindProject } from '../../../client/ipcClient'
import { Alert, AlertAction, AlertDescription } from '../../../kit/content/Alert'
import { Button } from '../../../kit/controls/Button'
import { mayEndWork } from '../../../project/mayEndWork'
import { ProjectsContext } from '../../../project/projectsMachine'
import { changeProjects } from './changeProjects'
import { useProjectsTexts, useRefusalText } from './projectsTexts'

async function findProject(folders: string[]) {
  // One after another, so the order of the folders decides which project is offered; later ones
  // aren't asked after a hit.
  for (const dir of folders) {
    const project = await invokeFindProject(dir)
    if (project) return { dir, name: project.name }
  }
  // Null and not undefined, which a query function must not return.
  return null
}

interface FoundProjectProps {
  folders: string[]
  onOpened(projectId: string | null): void
}

/** Offers the project that one of the folders has in it, such as one that was removed from the list. */
export function FoundProject({ folders, onOpened }: FoundProjectProps) {
  const texts = useProjectsTexts()
  const refusalText = useRefusalText()
  const projects = ProjectsContext.useActorRef()
  // The previous offer stays while new folders are searched, so the alert doesn't flicker as the
  // path changes. With a `gcTime` of 0 an unused result is dropped, and a reopened dialog searches
  // anew.
  const { data: found } = useQuery({
    queryKey: ['project-in-folder', ...folders],
    queryFn: () => findProject(folders),
    placeholderData: keepPreviousData,
    gcTime: 0,
  })
  const open = useMutation({
    async mutationFn(dir: string) {
      // A refusal here ends the mutation without an error, hence without a toast, and `onOpened`
      // isn't called.
      if (!(await mayEndWork('otherProject'))) return
      onOpened(await changeProjects(projects, { type: 'TAKE_UP_PROJECT', dir }))
    },
    onError: (refusal) => toast.error(refusalText(refusal, texts.notTakenUp)),
  })
  // Covers the first search, a failed one and one that found nothing.
  if (!found) return null
  return (
    <Alert variant="info">
      <FolderHeart />
      <AlertDescription className="wrap-anywhere">{texts.found(found.name)}</AlertDescription>
      <AlertAction>
        <Button
          size="sm"
          variant="outline"
          loading={open.isPending}
          onClick={() => open.mutate(found.dir)}
        >
          {texts.takeUp}
        </Button>
      </AlertAction>
    </Alert>
  )
}

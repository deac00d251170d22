/*
 * Joins the list of projects with its search, sorting and pages, and with the dialog for a new
 * project. The projects come from the shared machine, while the view, which says how to sort,
 * filter and page them, lives here. On each render shownProjects works out the rows from both and
 * from the page size, and the toolbar and the pagination send changes back through changeView.
 * When the list could not be read, an alert with a retry takes their place.
 */
import { useNavigate, useSearch } from '@tanstack/react-router'
import { CircleAlert } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertAction, AlertDescription } from '../../../kit/content/Alert'
import { TablePagination } from '../../../kit/content/TablePagination'
import { Button } from '../../../kit/controls/Button'
import { ProjectsContext } from '../../../project/projectsMachine'
import { CreateProjectDialog } from './CreateProjectDialog'
import { ProjectsTable } from './ProjectsTable'
import { ProjectsToolbar } from './ProjectsToolbar'
import { useProjectsTexts } from './projectsTexts'
import { type ListView, shownProjects } from './shownProjects'
import { usePageSize } from './usePageSize'
import { useProjectsController } from './useProjectsController'

/**
 * Pages count from 0 here and from 1 in TablePagination: page 0 is shown as 1, and a press on 3
 * stores 2.
 */
const INITIAL_VIEW: ListView = { sortField: 'updatedAt', sortDirection: 'desc', query: '', page: 0 }

export function ProjectsPanel() {
  const { i18n } = useTranslation()
  const projects = ProjectsContext.useSelector(({ context }) => context.projectList)
  const isLoading = ProjectsContext.useSelector((state) => state.matches({ list: 'loading' }))
  const isUnread = ProjectsContext.useSelector(({ context }) => context.isProjectListUnread)
  const controller = useProjectsController()
  const [isCreating, setCreating] = useCreatingFromAddress()
  const [view, setView] = useState(INITIAL_VIEW)
  // Merges into the view of this render, so values that change together must come in one call; of
  // two calls in a row the second would undo the first.
  const changeView = (change: Partial<ListView>) => setView({ ...view, ...change })
  const list = useRef<HTMLElement>(null)
  const pageSize = usePageSize(list)
  const { rows, matchCount, page, pageCount } = shownProjects(
    projects,
    view,
    pageSize,
    i18n.language,
  )

  const onCreated = (projectId: string | null) => {
    setCreating(false)
    if (projectId) controller.goToCreated(projectId)
  }
  return (
    <section ref={list} className="flex flex-col gap-4">
      {isUnread ? (
        <ListUnread />
      ) : (
        <>
          <ProjectsToolbar
            projectCount={projects.length}
            view={view}
            onViewChange={changeView}
            onCreate={() => setCreating(true)}
          />
          <ProjectsTable
            projects={rows}
            emptyBecause={isLoading ? 'loading' : projects.length > 0 ? 'noMatches' : 'noProjects'}
            openingId={controller.openingId}
            onOpen={controller.open}
          />
          <TablePagination
            currentPage={page + 1}
            totalPages={pageCount}
            total={matchCount}
            pageSize={pageSize}
            onPageChange={(wanted) => changeView({ page: wanted - 1 })}
          />
        </>
      )}
      <CreateProjectDialog open={isCreating} onOpenChange={setCreating} onCreated={onCreated} />
    </section>
  )
}

/** Whether the dialog for a new project is open. An address may ask for it, but only once. */
function useCreatingFromAddress() {
  const { create = false } = useSearch({ strict: false }) as { create?: true }
  const navigate = useNavigate()
  // Takes the request out of the address and replaces the history entry, so neither going back nor
  // loading the page again opens the dialog a second time.
  useEffect(() => {
    if (create) navigate({ to: '/projects', search: {}, replace: true })
  }, [create, navigate])
  // useState reads create on the first render only, so the dialog stays open when the effect
  // clears the address.
  return useState<boolean>(create)
}

function ListUnread() {
  const texts = useProjectsTexts()
  const projects = ProjectsContext.useActorRef()
  return (
    <Alert variant="error">
      <CircleAlert />
      <AlertDescription>{texts.listUnread}</AlertDescription>
      <AlertAction>
        <Button
          size="sm"
          variant="outline"
          onClick={() => projects.send({ type: 'REFRESH_PROJECTS' })}
        >
          {texts.readAgain}
        </Button>
      </AlertAction>
    </Alert>
  )
}

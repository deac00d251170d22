/*
 * Draws the projects it is given, in the given order, or else one row that says why there are
 * none: still loading, no projects at all or no match for the search. The stats come from a query
 * of their own, apart from the list, so the names can be shown before the counts. Each row gets
 * its stats by id and is told whether it is the one being opened.
 */
import { useQuery } from '@tanstack/react-query'
import { FolderPlus, SearchX } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { ProjectMeta } from '../../../../common/projects'
import {
  Frame,
  Table,
  TableBody,
  TableEmptyRow,
  TableHead,
  TableHeader,
  TableLoadingRow,
  TableRow,
} from '../../../kit/content/Table'
import { projectStatsQuery } from '../../../project/projectStats'
import { ProjectRow } from './ProjectRow'

interface ProjectsTableProps {
  projects: ProjectMeta[]
  /** Why there are none. */
  emptyBecause: 'loading' | 'noProjects' | 'noMatches'
  /**
   * The project that is on its way to being opened; null matches no row, so none shows a spinner.
   */
  openingId: string | null
  onOpen(project: ProjectMeta): void
}

export function ProjectsTable({ projects, emptyBecause, openingId, onOpen }: ProjectsTableProps) {
  const { t } = useTranslation()
  const stats = useQuery(projectStatsQuery)
  // Answers undefined while the query has no data or knows nothing of the project; ProjectRow then
  // shows 0.
  const statsOf = (project: ProjectMeta) => stats.data?.find(({ id }) => id === project.id)
  return (
    <Frame>
      <Table>
        <TableHeader>
          <TableRow>
            <TableHead className="w-full ps-5">{t('projects.colName')}</TableHead>
            <TableHead className="@max-xl:hidden min-w-28">{t('projects.colUpdated')}</TableHead>
            <TableHead className="text-end">{t('projects.videos')}</TableHead>
            <TableHead className="text-end">{t('projects.voices')}</TableHead>
            <TableHead className="text-end">{t('projects.colActions')}</TableHead>
          </TableRow>
        </TableHeader>
        <TableBody>
          {projects.map((project) => (
            <ProjectRow
              key={project.id}
              project={project}
              stats={statsOf(project)}
              isOpening={project.id === openingId}
              onOpen={() => onOpen(project)}
            />
          ))}
          {projects.length === 0 && emptyBecause === 'loading' && <TableLoadingRow colSpan={5} />}
          {projects.length === 0 && emptyBecause === 'noProjects' && (
            <TableEmptyRow colSpan={5} icon={<FolderPlus />} title={t('projects.emptyState')} />
          )}
          {projects.length === 0 && emptyBecause === 'noMatches' && (
            <TableEmptyRow colSpan={5} icon={<SearchX />} title={t('projects.noResults')} />
          )}
        </TableBody>
      </Table>
    </Frame>
  )
}

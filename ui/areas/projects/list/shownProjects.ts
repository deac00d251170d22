import type { ProjectMeta } from '../../../../common/projects'
import { comparable } from '../../../kit/format'

export type SortField = 'updatedAt' | 'createdAt' | 'name'

/** What the user wants to see of the list. */
export interface ListView {
  sortField: SortField
  sortDirection: 'asc' | 'desc'
  /** As typed into the search. */
  query: string
  /** Counted from 0; it may lie behind the last one. */
  page: number
}

/** The projects on one page of the list, with the numbers for its page bar. */
export function shownProjects(
  projects: ProjectMeta[],
  view: ListView,
  pageSize: number,
  language: string,
) {
  const { sortField, sortDirection, query } = view
  const sign = sortDirection === 'asc' ? 1 : -1
  const compare = (one: ProjectMeta, other: ProjectMeta) =>
    sortField === 'name'
      ? one.name.localeCompare(other.name, language)
      : one[sortField] - other[sortField]

  const isMatch = ({ name }: ProjectMeta) => comparable(name).includes(comparable(query))
  const matches = query.trim() ? projects.filter(isMatch) : projects
  const pageCount = Math.max(1, Math.ceil(matches.length / pageSize))
  const page = Math.min(view.page, pageCount - 1)
  const first = page * pageSize
  return {
    rows: matches
      .toSorted((one, other) => sign * compare(one, other))
      .slice(first, first + pageSize),
    matchCount: matches.length,
    page,
    pageCount,
  }
}

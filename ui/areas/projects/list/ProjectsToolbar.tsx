/*
 * Shows how many projects there are and lets the user search, sort and create. It keeps no state:
 * the view comes in as a prop, and a control sends back only the part it changes, which the panel
 * merges into the rest.
 */
import { ArrowDownWideNarrow, ArrowUpNarrowWide, Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { IconAction } from '../../../kit/controls/IconAction'
import { Input } from '../../../kit/controls/Input'
import {
  Select,
  SelectItem,
  SelectPopup,
  SelectTrigger,
  SelectValue,
} from '../../../kit/overlays/Select'
import { useProjectsTexts } from './projectsTexts'
import type { ListView, SortField } from './shownProjects'

interface ProjectsToolbarProps {
  projectCount: number
  view: ListView
  /**
   * A new query sends page 0 along, because the old page may lie beyond the fewer matches: with 12
   * rows a page, page index 3 starts at row 37, past the end of 5 matches. Sorting leaves the page
   * as it is.
   */
  onViewChange(change: Partial<ListView>): void
  onCreate(): void
}

export function ProjectsToolbar(props: ProjectsToolbarProps) {
  const { projectCount, view, onViewChange, onCreate } = props
  const { t } = useTranslation()
  const texts = useProjectsTexts()
  // Icon and label tell the present direction, while a press sends the opposite one.
  const isAscending = view.sortDirection === 'asc'
  // Built on each render, as the labels follow the language; the order here is the order in the
  // menu.
  const sortFields: { value: SortField; label: string }[] = [
    { value: 'updatedAt', label: t('projects.sortUpdated') },
    { value: 'createdAt', label: t('projects.sortCreated') },
    { value: 'name', label: t('projects.sortName') },
  ]
  return (
    <div className="flex flex-wrap items-center gap-2">
      <h2 className="me-auto font-heading font-semibold text-lg">
        {t('projects.title', { count: projectCount })}
      </h2>
      <Input
        type="search"
        aria-label={t('projects.search')}
        placeholder={t('projects.search')}
        className="min-w-30 max-w-56 flex-1 [&_input]:text-ellipsis"
        value={view.query}
        onChange={(event) => onViewChange({ query: event.currentTarget.value, page: 0 })}
      />
      <Select
        items={sortFields}
        value={view.sortField}
        onValueChange={(sortField) => sortField && onViewChange({ sortField })}
      >
        <SelectTrigger aria-label={texts.sortBy} className="w-auto">
          <SelectValue />
        </SelectTrigger>
        <SelectPopup>
          {sortFields.map(({ value, label }) => (
            <SelectItem key={value} value={value}>
              {label}
            </SelectItem>
          ))}
        </SelectPopup>
      </Select>
      <IconAction
        label={t(isAscending ? 'projects.sortAsc' : 'projects.sortDesc')}
        onClick={() => onViewChange({ sortDirection: isAscending ? 'desc' : 'asc' })}
      >
        {isAscending ? <ArrowUpNarrowWide /> : <ArrowDownWideNarrow />}
      </IconAction>
      <Button onClick={onCreate}>
        <Plus />
        {t('projects.createNew')}
      </Button>
    </div>
  )
}

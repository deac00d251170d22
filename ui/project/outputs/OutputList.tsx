/*
 * Puts together the heading, the folder button, an optional button for making more, the table and
 * the page controls for one tool's videos. The files are cut into pages first and grouped
 * afterwards, so `groupsOf` sees just the rows of the page in view. Texts for the table pass
 * through untouched.
 */
import type { LucideIcon } from 'lucide-react'
import type { ProjectFile } from '../../../common/projects'
import { TablePagination } from '../../kit/content/TablePagination'
import { Button } from '../../kit/controls/Button'
import { usePages } from '../../kit/usePages'
import { OpenFolderButton } from '../../media/OpenFolderButton'
import { OutputFilesTable, type OutputFilesTableProps } from './OutputFilesTable'

/**
 * 45 files make three pages, the last with 5.
 */
const PAGE_SIZE = 20

interface OutputListProps extends Omit<OutputFilesTableProps, 'groups'> {
  title: string
  /** Where the files are. */
  folder: string
  /**
   * In the order in which they are to appear, as this component doesn't sort them.
   */
  files: ProjectFile[]
  /** Leads to where more are made. */
  create?: { label: string; icon: LucideIcon; onCreate(): void }
  /** Without it, they stand by themselves. */
  groupsOf?(files: ProjectFile[]): OutputFilesTableProps['groups']
}

/** All that a tool has made in the project, in pages. */
export function OutputList(props: OutputListProps) {
  const { title, folder, files, create, groupsOf, ...table } = props
  // A group that runs over a page's end can get a heading on both pages.
  const { rows, pages } = usePages(files, PAGE_SIZE)
  return (
    <section className="grid grid-cols-1 gap-3">
      <div className="flex flex-wrap items-center gap-2">
        <h2 className="grow font-heading font-semibold text-lg">{title}</h2>
        <OpenFolderButton path={folder} />
        {create && (
          <Button size="sm" onClick={create.onCreate}>
            <create.icon />
            {create.label}
          </Button>
        )}
      </div>
      <OutputFilesTable groups={groupsOf?.(rows) ?? [{ files: rows }]} {...table} />
      <TablePagination {...pages} />
    </section>
  )
}

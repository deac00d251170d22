/*
 * Lists the projects that were changed last, newest first, each in a row that opens it.
 * `RecentProjects` sorts and cuts the list it is given, and marks the first row as the latest,
 * which gives that row the prominent button. The table header is there for screen readers only.
 */
import { Folder } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { ProjectMeta } from '../../../../common/projects'
import { CutText } from '../../../kit/content/CutText'
import {
  Frame,
  Table,
  TableBody,
  TableCell,
  TableHead,
  TableHeader,
  TableRow,
} from '../../../kit/content/Table'
import { Button } from '../../../kit/controls/Button'
import { formatTimeAgo } from '../../../kit/formatTimeAgo'
import { Link } from '../../../kit/Link'
import { projectLandingRoute } from '../../../project/tools'

const SHOWN_PROJECTS = 5

export function RecentProjects({ projects }: { projects: ProjectMeta[] }) {
  const { t } = useTranslation()
  // `toSorted` makes a copy, since the list belongs to the caller and sorting in place would
  // reorder it there too. Projects with the same time keep their order, and a list shorter than
  // the limit is shown whole.
  const recent = projects
    .toSorted((one, other) => other.updatedAt - one.updatedAt)
    .slice(0, SHOWN_PROJECTS)
  return (
    <section className="grid gap-3">
      <div className="flex items-center justify-between">
        <h2 className="font-heading font-semibold text-lg">{t('dashboard.recentTitle')}</h2>
        <Button variant="outline" render={<Link to="/projects" />}>
          {t('dashboard.seeAll')}
        </Button>
      </div>
      <Frame>
        <Table>
          <TableHeader className="sr-only">
            <TableRow>
              <TableHead>{t('projects.colName')}</TableHead>
              <TableHead>{t('projects.colUpdated')}</TableHead>
              <TableHead>{t('projects.colActions')}</TableHead>
            </TableRow>
          </TableHeader>
          <TableBody>
            {recent.map((project, index) => (
              <RecentProjectRow key={project.id} project={project} isLatest={index === 0} />
            ))}
          </TableBody>
        </Table>
      </Frame>
    </section>
  )
}

interface RecentProjectRowProps {
  project: ProjectMeta
  /** Most likely the one to go on with. */
  isLatest: boolean
}

/**
 * The link covers the row through its `after` layer, which is stretched over the nearest
 * positioned ancestor. So the row has to stay `relative` and the button `static`; a positioned
 * button would shrink the area to itself. `w-full max-w-0` gives the name the remaining width
 * without letting a long one widen the table. The label includes the project's name, as the
 * visible text is the same in each row.
 */
function RecentProjectRow({ project, isLatest }: RecentProjectRowProps) {
  const open = useTranslation().t('dashboard.open')
  return (
    <TableRow className="relative hover:[&>td]:bg-accent!">
      <TableCell className="w-full max-w-0">
        <span className="flex items-center gap-3">
          <span className="rounded-lg bg-primary/12 p-2 text-primary">
            <Folder aria-hidden className="size-4" />
          </span>
          <CutText className="font-medium leading-5">{project.name}</CutText>
        </span>
      </TableCell>
      <TableCell className="text-muted-foreground">{formatTimeAgo(project.updatedAt)}</TableCell>
      <TableCell className="text-end">
        {/* The whole row leads there. */}
        <Button
          size="sm"
          variant={isLatest ? 'default' : 'ghost'}
          className="static after:absolute after:inset-0 after:size-auto after:translate-none"
          aria-label={`${open}: ${project.name}`}
          render={<Link {...projectLandingRoute(project.id)} />}
        >
          {open}
        </Button>
      </TableCell>
    </TableRow>
  )
}

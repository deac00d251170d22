import { useRouterState } from '@tanstack/react-router'
import { ChevronRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { cn } from '../../kit/cn'
import { CutText } from '../../kit/content/CutText'
import { ProjectsContext } from '../../project/projectsMachine'
import { PROJECT_TOOLS } from '../areas'

/** Where a segment of the path isn't the name of its text. */
const BREADCRUMB_KEYS: Record<string, string> = {
  'google-drive': 'nav.googleDrive',
  'tiktok-profiles': 'nav.tiktokProfiles',
}

/** Says where the user is. In a narrow header the first ones fold into one, rather than all be cut. */
export function Breadcrumbs() {
  const { t } = useTranslation()
  const projects = ProjectsContext.useSelector(({ context }) => context.projectList)
  // Not before the screen is there.
  const path = useRouterState({
    select: ({ resolvedLocation, location }) => (resolvedLocation ?? location).pathname,
  })
  const segments = path.split('/').filter(Boolean)

  const textOf = (segment: string, index: number) => {
    if (segments[0] === 'projects') {
      if (index === 1) return projects.find(({ id }) => id === segment)?.name ?? segment
      const tool = PROJECT_TOOLS.find(({ id }) => id === segment)
      if (tool) return t(tool.nameKey)
    }
    const key = BREADCRUMB_KEYS[segment] ?? `nav.${segment}`
    return t(key as 'nav.home', { defaultValue: segment })
  }

  const crumbs = [t('nav.home'), ...segments.map(textOf)]
  const last = crumbs.length - 1
  return (
    <nav data-slot="breadcrumbs" aria-label={t('nav.breadcrumb')} className="min-w-0">
      <ol className="flex items-center gap-1.5 text-sm">
        {last > 1 && (
          <li title={crumbs.slice(0, last).join(' › ')} className="@4xl/header:hidden">
            …
          </li>
        )}
        {crumbs.map((text, depth) => (
          <li
            // biome-ignore lint/suspicious/noArrayIndexKey: a crumb is its depth
            key={depth}
            className={cn(
              'flex min-w-12 items-center gap-1.5',
              depth < last - 1 && '@max-4xl/header:hidden',
              depth > 0 && depth === last - 1 && '@max-2xl/header:hidden',
              // A project's name keeps its room the longest.
              depth > 2 ? 'shrink-10000' : depth === 2 && 'shrink',
            )}
          >
            {depth > 0 && (
              <ChevronRight aria-hidden className="size-3.5 shrink-0 text-muted-foreground" />
            )}
            <CutText>{text}</CutText>
          </li>
        ))}
      </ol>
    </nav>
  )
}

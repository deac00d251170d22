/*
 * Shows the current project on a button and opens a menu of the latest projects, with a way to the
 * full list. Choosing one only navigates to its landing route; nothing is stored here, and the new
 * current project comes back in through the props.
 */
import { useNavigate } from '@tanstack/react-router'
import { ArrowLeftRight, Check, ChevronsUpDown, Folder } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import type { ProjectMeta } from '../../../common/projects'
import { DriveChip, DriveOnlyHere } from '../../areas/drive/DriveChip'
import { CutText } from '../../kit/content/CutText'
import { SidebarMenu, SidebarMenuButton, SidebarMenuItem } from '../../kit/layout/SidebarMenu'
import { useSidebar } from '../../kit/layout/SidebarProvider'
import { useHasRoute } from '../../kit/layout/useHasRoute'
import {
  Menu,
  MenuGroup,
  MenuItem,
  MenuLabel,
  MenuPopup,
  MenuSeparator,
  MenuTrigger,
} from '../../kit/overlays/Menu'
import { projectLandingRoute } from '../../project/tools'

/**
 * Keeps the menu short. Of 12 projects the first 8 are listed, and the other 4 are reached through
 * the project list.
 */
const LISTED_PROJECTS = 8

interface ProjectSwitcherProps {
  project: ProjectMeta
  /** The latest one first. */
  projects: ProjectMeta[]
}

/**
 * Relies on the order of `projects` and doesn't sort. The current project need not be among those
 * listed: if it is the ninth, the button still names it, but no item in the menu bears the check
 * mark.
 */
export function ProjectSwitcher({ project, projects }: ProjectSwitcherProps) {
  const { t } = useTranslation()
  const { isMobile } = useSidebar()
  const hasRoute = useHasRoute()
  const navigate = useNavigate()
  // Without the landing route neither the button nor its items would lead anywhere, so the whole
  // switcher is left out. The return has to stay below the hooks, which React needs to be called
  // in the same order on each drawing.
  if (!hasRoute(projectLandingRoute(project.id).to)) return null
  // `aria-current` tells screen readers what the check mark shows to the eye. The entry for the
  // full list depends on its own route and takes its separator along when it is absent.
  // `DriveOnlyHere` stands outside the `Menu`, so it doesn't depend on the popup being open.
  return (
    <SidebarMenu className="mt-2">
      <SidebarMenuItem>
        <Menu>
          <MenuTrigger render={<SidebarMenuButton size="lg" className="border" />}>
            <span className="flex narrow:hidden size-8 shrink-0 items-center justify-center rounded-md bg-sidebar-primary text-sidebar-primary-foreground">
              <Folder className="size-4" />
            </span>
            <span className="grid min-w-0 flex-1 leading-tight">
              <CutText className="font-medium">{project.name}</CutText>
              <span className="flex items-center gap-1.5 text-muted-foreground text-xs">
                {t('nav.currentProject')}
                <DriveChip projectId={project.id} />
              </span>
            </span>
            <ChevronsUpDown />
          </MenuTrigger>
          <MenuPopup side={isMobile ? 'bottom' : 'right'} align="start" className="w-64">
            <MenuGroup>
              <MenuLabel>{t('nav.projects')}</MenuLabel>
              {projects.slice(0, LISTED_PROJECTS).map(({ id, name }) => (
                <MenuItem
                  key={id}
                  aria-current={id === project.id}
                  onClick={() => navigate(projectLandingRoute(id))}
                >
                  <Tile>
                    <Folder />
                  </Tile>
                  <CutText className="flex-1">{name}</CutText>
                  {id === project.id && <Check />}
                </MenuItem>
              ))}
            </MenuGroup>
            {hasRoute('/projects') && (
              <>
                <MenuSeparator />
                <MenuItem
                  className="text-muted-foreground"
                  onClick={() => navigate({ to: '/projects' })}
                >
                  <Tile>
                    <ArrowLeftRight />
                  </Tile>
                  {t('nav.switchProject')}
                </MenuItem>
              </>
            )}
          </MenuPopup>
        </Menu>
        <DriveOnlyHere projectId={project.id} />
      </SidebarMenuItem>
    </SidebarMenu>
  )
}

/**
 * A bordered square of fixed size around an item's icon, so that names line up whichever icon
 * precedes them. It sets the icon size through CSS variables, and `shrink-0` keeps a long project
 * name from squeezing it.
 */
const Tile = ({ children }: { children: ReactNode }) => (
  <span className="flex size-6 shrink-0 items-center justify-center rounded-md border [--icon-size-wide:14px] [--icon-size:14px]">
    {children}
  </span>
)

/*
 * Draws the link to the project list, the switcher, and the tools of one project in up to three
 * groups. It first settles which project is meant, then which tools are on offer, and then splits
 * those by kind. Each group gets the project's id for its links and signs, so all of them point to
 * the same project. With an empty project list only the link remains.
 */
import { format } from 'date-fns'
import { Folders } from 'lucide-react'
import { type ReactNode, useContext } from 'react'
import { useTranslation } from 'react-i18next'
import { Badge } from '../../kit/controls/Badge'
import { NavGroup } from '../../kit/layout/NavGroup'
import { NavItem } from '../../kit/layout/NavItem'
import { SidebarGroup } from '../../kit/layout/Sidebar'
import { SidebarMenu } from '../../kit/layout/SidebarMenu'
import { useHasRoute } from '../../kit/layout/useHasRoute'
import { FeatureFlagsContext } from '../../online/featureFlags'
import { isLegacyTool, useLegacyToolsWindow } from '../../project/legacyTools'
import { ProjectsContext } from '../../project/projectsMachine'
import { useRecentProjectId } from '../../project/recentProject'
import { isWorkflowTool, type ProjectTool } from '../../project/tools'
import { PROJECT_TOOLS } from '../areas'
import { ProjectSwitcher } from './ProjectSwitcher'
import { ToolSign } from './ToolSign'

/** The way to the projects, and into the tools of the open or else the latest one. */
export function ProjectNav({ projectId }: { projectId?: string }) {
  const { t } = useTranslation()
  const hasRoute = useHasRoute()
  const flags = useContext(FeatureFlagsContext)
  const legacyWindow = useLegacyToolsWindow()
  const recentId = useRecentProjectId()
  const projectList = ProjectsContext.useSelector(({ context }) => context.projectList)
  // The list belongs to the projects machine's state, so it is copied by `toSorted`; an in-place
  // `sort` would change that state behind its back. Latest first is also the order that
  // `ProjectSwitcher` expects.
  const projects = projectList.toSorted((one, other) => other.updatedAt - one.updatedAt)
  // The id from the caller wins over the remembered one, even if it isn't in the list; the
  // remembered id is then not tried, and the most recently updated project steps in. For instance,
  // with projects updated at 300 and 200 and a remembered id that has since been deleted, the one
  // of 300 is shown. `project` is undefined only for an empty list.
  const wantedId = projectId ?? recentId
  const project = projects.find(({ id }) => id === wantedId) ?? projects[0]

  // A tool needs its route, and its flag if it has one; a flag that isn't set counts as off.
  // Filtering here once keeps the three groups to the same rule and in the order of
  // `PROJECT_TOOLS`.
  const offered = PROJECT_TOOLS.filter(
    ({ routeTo, flag }) => hasRoute(routeTo) && (!flag || flags[flag]),
  )
  // The second group takes what is neither workflow nor legacy. The legacy group is hidden by
  // handing it an empty list once its window is closed, but its badge is built regardless, so
  // `closesAt` has to be a valid date even then: `format` throws on an invalid one.
  return (
    <>
      <SidebarGroup>
        <SidebarMenu>
          <NavItem to="/projects" exact icon={Folders} label={t('nav.projectList')} />
        </SidebarMenu>
        {project && <ProjectSwitcher project={project} projects={projects} />}
      </SidebarGroup>
      {project && (
        <>
          <ToolNavGroup
            label={t('nav.workflowGroup')}
            badge={<Badge variant="info">{t('nav.newBadge')}</Badge>}
            tools={offered.filter(isWorkflowTool)}
            projectId={project.id}
          />
          <ToolNavGroup
            label={t('nav.toolsGroup')}
            tools={offered.filter((tool) => !isWorkflowTool(tool) && !isLegacyTool(tool.id))}
            projectId={project.id}
          />
          <ToolNavGroup
            label={t('nav.legacyGroup')}
            badge={
              <Badge variant="warning">
                {t('nav.legacyBadge', { date: format(legacyWindow.closesAt, 'dd/MM') })}
              </Badge>
            }
            tools={legacyWindow.available ? offered.filter(({ id }) => isLegacyTool(id)) : []}
            projectId={project.id}
          />
        </>
      )}
    </>
  )
}

interface ToolNavGroupProps {
  label: string
  badge?: ReactNode
  tools: ProjectTool[]
  projectId: string
}

/**
 * A group without tools vanishes along with its label and badge, which the callers rely on instead
 * of checking for themselves. `menuNameKey` is an optional name for the sidebar; without it the
 * tool's usual name is used.
 */
function ToolNavGroup({ label, badge, tools, projectId }: ToolNavGroupProps) {
  const { t } = useTranslation()
  if (tools.length === 0) return null
  return (
    <NavGroup
      label={
        <>
          {label}
          {badge}
        </>
      }
    >
      {tools.map(({ id, routeTo, icon, nameKey, menuNameKey = nameKey }) => (
        <NavItem
          key={id}
          to={routeTo}
          params={{ projectId }}
          icon={icon}
          label={t(menuNameKey)}
          sign={<ToolSign toolId={id} projectId={projectId} />}
        />
      ))}
    </NavGroup>
  )
}

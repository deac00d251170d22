import { useMatchRoute } from '@tanstack/react-router'
import type { LucideIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { Link } from '../Link'
import { SidebarMenuButton, SidebarMenuItem } from './SidebarMenu'
import { useHasRoute } from './useHasRoute'

interface NavItemProps {
  to: string
  params?: { projectId: string }
  /** Not active on the pages below its own. */
  exact?: boolean
  icon: LucideIcon
  label: string
  /** Stands beside the label, and beside the icon where there is no room for more. */
  sign?: ReactNode
}

/** A link of the sidebar. */
export function NavItem({ to, params, exact = false, icon: Icon, label, sign }: NavItemProps) {
  const hasRoute = useHasRoute()
  const matchRoute = useMatchRoute()
  if (!hasRoute(to)) return null
  return (
    <SidebarMenuItem>
      <SidebarMenuButton
        isActive={matchRoute({ to, params, fuzzy: !exact }) !== false}
        tooltip={label}
        render={<Link to={to} params={params} activeOptions={{ exact, includeSearch: false }} />}
      >
        <Icon />
        <span className="min-w-0 flex-1 truncate">{label}</span>
        {sign && (
          <span className="shrink-0 group-data-[collapsible=icon]/sidebar:absolute group-data-[collapsible=icon]/sidebar:top-0.5 group-data-[collapsible=icon]/sidebar:right-0.5">
            {sign}
          </span>
        )}
      </SidebarMenuButton>
    </SidebarMenuItem>
  )
}

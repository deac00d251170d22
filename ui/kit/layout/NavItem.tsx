import { useMatchRoute } from '@tanstack/react-router'
import type { LucideIcon } from 'lucide-react'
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
}

/** A link of the sidebar. */
export function NavItem({ to, params, exact = false, icon: Icon, label }: NavItemProps) {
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
        <span>{label}</span>
      </SidebarMenuButton>
    </SidebarMenuItem>
  )
}

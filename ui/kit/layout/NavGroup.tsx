import type { ReactNode } from 'react'
import { SidebarGroup, SidebarGroupContent, SidebarGroupLabel } from './Sidebar'
import { SidebarMenu } from './SidebarMenu'

/** Links of the sidebar under a label. */
export const NavGroup = ({ label, children }: { label: ReactNode; children: ReactNode }) => (
  <SidebarGroup>
    <SidebarGroupLabel>{label}</SidebarGroupLabel>
    <SidebarGroupContent>
      <SidebarMenu>{children}</SidebarMenu>
    </SidebarGroupContent>
  </SidebarGroup>
)

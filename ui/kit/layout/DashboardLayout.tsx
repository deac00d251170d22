import { Separator } from '@base-ui/react/separator'
import type { ReactNode } from 'react'
import { AppSidebar } from '../../app/frame/AppSidebar'
import { Breadcrumbs } from '../../app/frame/Breadcrumbs'
import { DriveUploadBadge } from '../../drive/DriveUploadBadge'
import { cn } from '../cn'
import { SidebarInset, SidebarTrigger } from './Sidebar'
import { SidebarProvider } from './SidebarProvider'

interface DashboardLayoutProps {
  children: ReactNode
  /** The open project, whose tools the sidebar offers. */
  projectId?: string
  mainClassName?: string
}

/** The frame of every signed-in screen. */
export const DashboardLayout = ({ children, projectId, mainClassName }: DashboardLayoutProps) => (
  // Contained, so that what is fixed to the window's edges stays within the frame.
  <SidebarProvider className="h-full min-h-0 contain-content">
    <AppSidebar projectId={projectId} />
    <SidebarInset>
      <header className="flex h-14 shrink-0 items-center gap-2 border-b px-4">
        <SidebarTrigger />
        <Separator orientation="vertical" className="me-2 w-px self-stretch bg-border" />
        <Breadcrumbs />
        {/* Screens put their own actions into these two. */}
        <div id="dashboard-topbar-inline" className="flex shrink-0 items-center gap-2" />
        <div id="dashboard-topbar-extra" className="ms-auto flex shrink-0 items-center gap-2" />
      </header>
      <div className={cn('min-h-0 flex-1 overflow-auto p-6', mainClassName)}>{children}</div>
      <DriveUploadBadge />
    </SidebarInset>
  </SidebarProvider>
)

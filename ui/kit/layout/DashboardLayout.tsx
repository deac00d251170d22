import { Separator } from '@base-ui/react/separator'
import type { ReactNode } from 'react'
import { SidebarInset, SidebarTrigger } from './Sidebar'
import { SidebarProvider } from './SidebarProvider'

interface DashboardLayoutProps {
  sidebar: ReactNode
  /** Stands in the header and says where the user is. */
  breadcrumbs: ReactNode
  /** Stands in the header for a while, and moves nothing else there. */
  status?: ReactNode
  /** The screen. */
  children: ReactNode
}

/**
 * The frame of every signed-in screen: the sidebar, the header and the place for the screen. One that is marked
 * with `data-fills-frame` has all of it. Each part asks its neighbours for that: if the frame itself asked for it, and
 * then styled what is inside, the whole page would be styled anew with each change.
 */
export const DashboardLayout = (props: DashboardLayoutProps) => (
  // Contained, so that what is fixed to the window's edges stays within the frame.
  <SidebarProvider className="*:data-[slot=sidebar]:has-[+main>*>[data-fills-frame]]:hidden h-full min-h-0 contain-content">
    {props.sidebar}
    <SidebarInset>
      <header className="@container/header has-[+*>[data-fills-frame]]:hidden flex h-14 low:h-11 shrink-0 items-center gap-2 border-b px-4">
        <SidebarTrigger />
        <Separator orientation="vertical" className="me-2 w-px self-stretch bg-border" />
        {props.breadcrumbs}
        {/* Screens put their own actions into these two. */}
        <div id="dashboard-topbar-inline" className="flex shrink-0 items-center gap-2" />
        <div className="ms-auto flex shrink-0 items-center gap-2">
          {props.status}
          <div id="dashboard-topbar-extra" className="flex items-center gap-2" />
        </div>
      </header>
      <div
        data-slot="screen"
        className="min-h-0 flex-1 overflow-auto p-6 narrow:has-data-[slot=canvas]:p-2 outline-none has-[>[data-fills-frame]]:p-0 focus-visible:outline-hidden forced-colors:focus-visible:-outline-offset-2 focus-visible:inset-shadow-[0_2px_var(--ring)]"
      >
        {props.children}
      </div>
    </SidebarInset>
  </SidebarProvider>
)

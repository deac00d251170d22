/*
 * Lays the news of work, the sidebar, the breadcrumbs and the upload badge around the outlet,
 * where the router draws the current screen. News, breadcrumbs and badge each have a FramePart of
 * their own, so that one failing leaves the others.
 */
import { Outlet, useParams } from '@tanstack/react-router'
import { DriveUploadBadge } from '../../areas/drive/DriveUploadBadge'
import { DashboardLayout } from '../../kit/layout/DashboardLayout'
import { AppSidebar } from './AppSidebar'
import { Breadcrumbs } from './Breadcrumbs'
import { FramePart } from './FramePart'
import { WorkNews } from './WorkNews'

/** The frame of every signed-in screen. It stays while the screens in it change. */
export function SignedInFrame() {
  // Not bound to one route, so it is undefined on screens outside a project.
  const { projectId } = useParams({ strict: false })
  return (
    <>
      <FramePart>
        <WorkNews />
      </FramePart>
      <DashboardLayout
        sidebar={<AppSidebar projectId={projectId} />}
        breadcrumbs={
          <FramePart>
            <Breadcrumbs />
          </FramePart>
        }
        status={
          <FramePart>
            <DriveUploadBadge />
          </FramePart>
        }
      >
        <Outlet />
      </DashboardLayout>
    </>
  )
}

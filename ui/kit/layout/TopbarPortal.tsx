import { type ReactNode, useLayoutEffect, useState } from 'react'
import { createPortal } from 'react-dom'

/** The place beside the breadcrumbs; without a `hostId`, children stand at the header's right end. */
export const topbarInlineHostId = 'dashboard-topbar-inline'

/** Draws a screen's own actions in the header of the dashboard. */
export function TopbarPortal({
  hostId = 'dashboard-topbar-extra',
  children,
}: {
  hostId?: string
  children: ReactNode
}) {
  const [host, setHost] = useState<HTMLElement | null>(null)
  // Header and screen may appear together, so the host is there only once both are drawn.
  useLayoutEffect(() => setHost(document.getElementById(hostId)), [hostId])
  return host && createPortal(children, host)
}

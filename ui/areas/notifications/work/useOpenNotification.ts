import { useQueryClient } from '@tanstack/react-query'
import { useNavigate } from '@tanstack/react-router'
import { useCallback } from 'react'
import type { NotificationItem } from '../../../../common/notifications'
import { invokeShellOpenUrl } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { markNotificationRead, notificationsQueryKey } from '../notifications'

/** Goes where a notification leads, and marks it as read meanwhile. */
export function useOpenNotification() {
  const navigate = useNavigate()
  const queryClient = useQueryClient()
  return useCallback(
    ({ id, link }: { id: string | null; link: NotificationItem['link'] }) => {
      if (id !== null) {
        markNotificationRead(id)
          .catch(() => {})
          .then(() => queryClient.invalidateQueries({ queryKey: notificationsQueryKey }))
      }
      if (link?.startsWith('https://')) inBackground(invokeShellOpenUrl(link))
      else navigate({ href: routeOf(link ?? '/notifications') })
    },
    [navigate, queryClient],
  )
}

/**
 * With a single slash in front, the address of a website becomes a route that doesn't exist. What
 * follows a `#` is left out: there the page looks for the key of this run when it loads.
 */
const routeOf = (link: string) => `/${link.replace(/^[\s\\/]+|#.*/gs, '')}`

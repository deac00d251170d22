/*
 * Renders nothing and links host events to the page. On mounting it starts the registration; a
 * received message refreshes the cached notifications, and a clicked one goes the same way as a
 * click on a row of the inbox.
 */
import { useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'
import { onHostEvent } from '../../../client/ipcClient'
import { notificationsQueryKey } from '../notifications'
import { parsePushPayload, registerPushWithRetry } from '../push'
import { useOpenNotification } from './useOpenNotification'

/** Brings the desktop's notifications and the page together while somebody is signed in. */
export function PushBridge() {
  const queryClient = useQueryClient()
  const openNotification = useOpenNotification()

  useEffect(() => {
    // Not awaited: the end of the session stops the retries, not the unmounting.
    registerPushWithRetry()
  }, [])
  useEffect(
    () =>
      onHostEvent('push:received', () =>
        queryClient.invalidateQueries({ queryKey: notificationsQueryKey }),
      ),
    [queryClient],
  )
  useEffect(
    () =>
      onHostEvent('push:open', (payload) => {
        // Unusable fields come back as null: without an id nothing is marked, and without a link
        // the inbox opens.
        const { notificationId, link } = parsePushPayload(payload)
        openNotification({ id: notificationId, link })
      }),
    [openNotification],
  )
  return null
}

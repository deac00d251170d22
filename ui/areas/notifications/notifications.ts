import { queryOptions } from '@tanstack/react-query'
import type { NotificationsPage } from '../../../common/notifications'
import { fetchServiceJson, type ServiceRequest } from '../../online/serviceRequest'

export const notificationsRequest = <Answer>(path: string, method?: ServiceRequest['method']) =>
  fetchServiceJson<Answer>(path, {
    method,
    logLabel: `[notifications] ${path}`,
    failureText: 'Không tải được thông báo. Thử lại sau ít phút.',
  })

export const fetchNotifications = (page: number, limit: number) =>
  notificationsRequest<NotificationsPage>(`/server/notifications?page=${page}&limit=${limit}`)

export async function fetchUnreadCount(): Promise<number> {
  const path = '/server/notifications/unread-count'
  return (await notificationsRequest<{ count: number }>(path)).count
}

export const markNotificationRead = (id: string) =>
  notificationsRequest(`/server/notifications/${encodeURIComponent(id)}/read`, 'POST')

export const markAllNotificationsRead = () =>
  notificationsRequest('/server/notifications/read-all', 'POST')

/** Invalidate it after every change: it covers the unread count and all pages of the inbox. */
export const notificationsQueryKey = ['notifications']

export const unreadNotificationsQuery = queryOptions({
  queryKey: [...notificationsQueryKey, 'unread'],
  queryFn: fetchUnreadCount,
  staleTime: 60_000,
  refetchInterval: 300_000,
})

export const notificationsInboxQuery = (page: number, limit: number) =>
  queryOptions({
    queryKey: [...notificationsQueryKey, 'inbox', page, limit],
    queryFn: () => fetchNotifications(page, limit),
    staleTime: 30_000,
  })

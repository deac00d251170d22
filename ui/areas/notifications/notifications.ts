/*
 * Holds the requests to the notifications service and the queries built on them. Requests share
 * one helper for the log label, the failure text and the check of the answer's form. The query
 * keys start with a common prefix, so that one invalidation after a change reaches the count and
 * the list together.
 */
import { queryOptions } from '@tanstack/react-query'
import { z } from 'zod'
import { number } from '../../../common/checks'
import { notificationsPage } from '../../../common/notifications'
import { fetchServiceJson, type ServiceRequest } from '../../online/serviceRequest'

export const notificationsRequest = <Answer>(
  path: string,
  form: z.ZodType<Answer>,
  method?: ServiceRequest['method'],
) =>
  fetchServiceJson(path, form, {
    method,
    logLabel: `[notifications] ${path}`,
    failureText: 'Không tải được thông báo. Thử lại sau ít phút.',
  })

export const fetchNotifications = (page: number, limit: number) =>
  notificationsRequest(`/server/notifications?page=${page}&limit=${limit}`, notificationsPage)

export async function fetchUnreadCount(): Promise<number> {
  const path = '/server/notifications/unread-count'
  return (await notificationsRequest(path, z.object({ count: number }))).count
}

/**
 * An id such as 'a/b c' becomes 'a%2Fb%20c' and so stays one segment of the path.
 */
export const markNotificationRead = (id: string) =>
  notificationsRequest(`/server/notifications/${encodeURIComponent(id)}/read`, z.unknown(), 'POST')

export const markAllNotificationsRead = () =>
  notificationsRequest('/server/notifications/read-all', z.unknown(), 'POST')

/** Invalidate it after every change: it covers the unread count and all pages of the inbox. */
export const notificationsQueryKey = ['notifications']

/**
 * Asked again every five minutes while something uses it; within a minute of an answer, a newly
 * mounted user of it makes no request.
 */
export const unreadNotificationsQuery = queryOptions({
  queryKey: [...notificationsQueryKey, 'unread'],
  queryFn: fetchUnreadCount,
  staleTime: 60_000,
  refetchInterval: 300_000,
})

export const notificationsInboxQuery = (page: number, limit: number) =>
  queryOptions({
    queryKey: [...notificationsQueryKey, 'inbox', page, limit],
    // Page and limit are in the key as well, so pages are cached apart.
    queryFn: () => fetchNotifications(page, limit),
    staleTime: 30_000,
  })

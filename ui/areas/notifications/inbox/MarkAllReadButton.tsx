/*
 * Marks the whole inbox as read with one press. A success invalidates the key that the unread
 * count and the inbox pages share, so both are fetched again; a failure shows a toast and leaves
 * what is cached as it was.
 */
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query'
import { CheckCheck } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import { useTexts } from '../../../i18n/useTexts'
import { Button } from '../../../kit/controls/Button'
import {
  markAllNotificationsRead,
  notificationsQueryKey,
  unreadNotificationsQuery,
} from '../notifications'

const TEXTS = {
  vi: { notMarked: 'Không đánh dấu được thông báo. Thử lại sau ít phút.' },
  en: { notMarked: "Couldn't mark the notifications as read. Try again in a few minutes." },
}

export function MarkAllReadButton() {
  const { t } = useTranslation()
  const texts = useTexts(TEXTS)
  const queryClient = useQueryClient()
  // Undefined until the count has loaded. The button is marked as disabled at exactly 0, so an
  // unknown count doesn't disable it.
  const { data: unread } = useQuery(unreadNotificationsQuery)
  // The mutation awaits the promise that onSuccess returns, which is why isPending outlasts the
  // request itself.
  const { mutate, isPending } = useMutation({
    mutationFn: markAllNotificationsRead,
    // Busy until the list shows it.
    onSuccess: () => queryClient.invalidateQueries({ queryKey: notificationsQueryKey }),
    onError: () => toast.error(texts.notMarked),
  })
  return (
    <Button
      variant="outline"
      loading={isPending}
      aria-disabled={unread === 0}
      onClick={() => mutate()}
    >
      <CheckCheck />
      {t('notifications.markAllRead')}
    </Button>
  )
}

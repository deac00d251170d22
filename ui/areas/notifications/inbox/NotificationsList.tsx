import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { Bell } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { EmptyState } from '../../../kit/content/Empty'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { Skeleton } from '../../../kit/content/Skeleton'
import { Button } from '../../../kit/controls/Button'
import { notificationsInboxQuery } from '../notifications'
import { useOpenNotification } from '../work/useOpenNotification'
import { NotificationRow } from './NotificationRow'

const NOTIFICATIONS_PAGE_SIZE = 10

export function NotificationsList() {
  const { t } = useTranslation()
  const openNotification = useOpenNotification()
  const [page, setPage] = useState(1)
  const query = useQuery({
    ...notificationsInboxQuery(page, NOTIFICATIONS_PAGE_SIZE),
    placeholderData: keepPreviousData, // else the pager would go away under the pointer
  })

  if (query.isError) return <LoadFailure query={query}>{t('notifications.loadError')}</LoadFailure>
  const { data } = query
  if (!data) return <LoadingRows />
  if (data.items.length === 0 && page === 1) {
    return (
      <EmptyState
        icon={<Bell />}
        title={t('notifications.emptyTitle')}
        description={t('notifications.emptyDesc')}
      />
    )
  }
  return (
    <section className="flex flex-col gap-2">
      {data.items.map((item) => (
        <NotificationRow key={item.id} item={item} onOpen={openNotification} />
      ))}
      <Pager
        page={page}
        pageCount={Math.max(1, Math.ceil(data.total / NOTIFICATIONS_PAGE_SIZE))}
        onPageChange={setPage}
      />
    </section>
  )
}

const LoadingRows = () => (
  <div aria-busy className="flex flex-col gap-2">
    {['first', 'second', 'third'].map((row) => (
      <Skeleton key={row} className="h-20 rounded-xl" />
    ))}
  </div>
)

interface PagerProps {
  page: number
  pageCount: number
  onPageChange(page: number): void
}

function Pager({ page, pageCount, onPageChange }: PagerProps) {
  const { t } = useTranslation()
  if (pageCount === 1) return null
  return (
    <nav className="flex items-center justify-end gap-2 text-muted-foreground text-sm tabular-nums">
      {t('notifications.pageOf', { page, total: pageCount })}
      <Button
        variant="outline"
        size="sm"
        disabled={page <= 1}
        onClick={() => onPageChange(page - 1)}
      >
        {t('notifications.prev')}
      </Button>
      <Button
        variant="outline"
        size="sm"
        disabled={page >= pageCount}
        onClick={() => onPageChange(page + 1)}
      >
        {t('notifications.next')}
      </Button>
    </nav>
  )
}

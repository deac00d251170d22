/*
 * Shows the inbox page by page. The page number lives here and goes into the query, whose answer
 * decides between failure, loading rows, the empty state and the rows with their pager. Clicks on
 * a row go to the shared open handler, which also marks it as read.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { Bell } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { EmptyState } from '../../../kit/content/Empty'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { Pager } from '../../../kit/content/Pager'
import { Skeleton } from '../../../kit/content/Skeleton'
import { notificationsInboxQuery } from '../notifications'
import { useOpenNotification } from '../work/useOpenNotification'
import { NotificationRow } from './NotificationRow'

/**
 * Serves both the request and the number of pages below, which must agree.
 */
const NOTIFICATIONS_PAGE_SIZE = 10

export function NotificationsList() {
  const { t } = useTranslation()
  const openNotification = useOpenNotification()
  // Counts from 1, as do the service's pages and the pager.
  const [page, setPage] = useState(1)
  const query = useQuery({
    ...notificationsInboxQuery(page, NOTIFICATIONS_PAGE_SIZE),
    placeholderData: keepPreviousData, // else the pager would go away under the pointer
  })

  // Comes before the look at the data, so a failed refetch replaces rows that had loaded earlier.
  if (query.isError) return <LoadFailure query={query}>{t('notifications.loadError')}</LoadFailure>
  const { data } = query
  if (!data) return <LoadingRows />
  // An empty later page doesn't mean an empty inbox, hence the check of the page.
  if (data.items.length === 0 && page === 1) {
    return (
      <EmptyState
        icon={<Bell />}
        title={t('notifications.emptyTitle')}
        description={t('notifications.emptyDesc')}
      />
    )
  }
  // 25 notifications make ceil(2.5) = 3 pages; up to 10 make one, and the pager is left out.
  const totalPages = Math.ceil(data.total / NOTIFICATIONS_PAGE_SIZE)
  return (
    <section className="flex flex-col gap-2">
      {data.items.map((item) => (
        <NotificationRow key={item.id} item={item} onOpen={openNotification} />
      ))}
      {totalPages > 1 && (
        <Pager
          texts="notifications"
          align="end"
          label={t('notifications.pageOf', { page, total: totalPages })}
          currentPage={page}
          totalPages={totalPages}
          onPageChange={setPage}
        />
      )}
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

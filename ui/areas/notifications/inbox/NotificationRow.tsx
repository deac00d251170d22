/*
 * Draws one notification as a single wide button that hands its item back to the caller when
 * clicked. Whether it has been read decides the background, the dot and the weight of the title;
 * the row keeps no state of its own, so a change shows once the caller passes a new item.
 */
import type { NotificationItem } from '../../../../common/notifications'
import { cn } from '../../../kit/cn'
import { CutText } from '../../../kit/content/CutText'
import { formatDateAndTime } from '../../../kit/formatDate'

interface NotificationRowProps {
  item: NotificationItem
  onOpen(item: NotificationItem): void
}

export function NotificationRow({ item, onOpen }: NotificationRowProps) {
  const { title, body, readAt, createdAt } = item
  // The dot of a read row is made invisible rather than left out, so that titles stay aligned. The
  // screen's tests find unread rows by `font-semibold`.
  const isUnread = readAt === null
  return (
    <button
      type="button"
      className={cn(
        'focus-ring flex w-full items-start gap-3 rounded-xl border p-4 text-start text-sm hover:bg-accent/50',
        isUnread && 'bg-card',
      )}
      onClick={() => onOpen(item)}
    >
      <span
        className={cn('mt-1.5 size-2 shrink-0 rounded-full bg-primary', !isUnread && 'invisible')}
      />
      <span className="flex min-w-0 grow flex-col gap-1">
        <span className="flex items-baseline justify-between gap-3">
          <CutText className={isUnread ? 'font-semibold' : 'font-medium'}>{title}</CutText>
          <time
            dateTime={createdAt}
            className="shrink-0 text-muted-foreground text-xs tabular-nums"
          >
            {formatDateAndTime(createdAt)}
          </time>
        </span>
        {body && (
          <span className="wrap-anywhere whitespace-pre-line text-muted-foreground">{body}</span>
        )}
      </span>
    </button>
  )
}

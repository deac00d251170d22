import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../cn'
import { Button } from '../controls/Button'

interface Pages {
  /** Counted from 1, as every page here. */
  currentPage: number
  totalPages: number
  onPageChange(page: number): void
  /** Another page is still on its way. */
  disabled?: boolean
}

interface PageTurnerProps extends Pages {
  /** What the two buttons say. */
  previous: ReactNode
  next: ReactNode
  /** What stands between them. */
  children: ReactNode
}

/** Leads to the page before and to the one after. */
export function PageTurner(props: PageTurnerProps) {
  const { currentPage, totalPages, onPageChange, disabled, previous, next, children } = props
  return (
    <>
      <Button
        variant="outline"
        size="sm"
        disabled={disabled || currentPage <= 1}
        onClick={() => onPageChange(currentPage - 1)}
      >
        {previous}
      </Button>
      {children}
      <Button
        variant="outline"
        size="sm"
        disabled={disabled || currentPage >= totalPages}
        onClick={() => onPageChange(currentPage + 1)}
      >
        {next}
      </Button>
    </>
  )
}

interface PagerProps extends Pages {
  /** Says which page this is. */
  label: string
  /** The group that names the buttons. */
  texts?: 'affiliateScreen' | 'notifications'
  /** At the end of the row, the label leads; in the middle, it stands between the buttons. */
  align?: 'center' | 'end'
}

/** Page by page, where there is no room for the numbers of `TablePagination`, or no end to them yet. */
export function Pager(props: PagerProps) {
  const { label, texts = 'affiliateScreen', align = 'center', ...pages } = props
  const { t } = useTranslation()
  const isAtEnd = align === 'end'
  return (
    <nav
      aria-label={label}
      className={cn('flex items-center gap-2', isAtEnd ? 'justify-end' : 'justify-center')}
    >
      <PageTurner {...pages} previous={t(`${texts}.prev`)} next={t(`${texts}.next`)}>
        <span
          role="status"
          className={cn('text-muted-foreground text-sm tabular-nums', isAtEnd && 'order-first')}
        >
          {label}
        </span>
      </PageTurner>
    </nav>
  )
}

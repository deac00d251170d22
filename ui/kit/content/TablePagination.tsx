/*
 * Draws the row below a paged table: the range of rows shown, and the page numbers between the
 * buttons for previous and next. It keeps no page of its own: a press calls `onPageChange`, and
 * the row changes once the caller passes a new `currentPage`. `PageTurner` turns its buttons off
 * at both ends.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { cn } from '../cn'
import { Button } from '../controls/Button'
import { PageTurner } from './Pager'

interface TablePaginationProps {
  /** Counted from 1, as every page here. */
  currentPage: number
  /**
   * Not worked out here, so it has to agree with `total` and `pageSize`.
   */
  totalPages: number
  /** The number of rows on all pages. */
  total: number
  pageSize: number
  /**
   * Also called with the current page when its number is pressed.
   */
  onPageChange(page: number): void
  hideRange?: boolean
  className?: string
}

/** Up to five pages around the current one, kept full near both ends. */
export function pageWindow(currentPage: number, totalPages: number): number[] {
  // The inner limit keeps five pages near the end: page 9 of 10 gives min(7, 6) = 6, so 6 to 10.
  // The outer one holds when there are fewer than five: page 1 of 3 gives -1, raised to 1.
  const first = Math.max(1, Math.min(currentPage - 2, totalPages - 4))
  return Array.from({ length: Math.min(totalPages, 5) }, (_, place) => first + place)
}

export function TablePagination(props: TablePaginationProps) {
  const { currentPage, totalPages, total, pageSize, onPageChange, hideRange, className } = props
  const { t } = useTranslation()
  // Stands below the hook, as hooks must run on every render.
  if (totalPages <= 1 || total === 0) return null
  const first = (currentPage - 1) * pageSize + 1
  // The last page may be part full: page 3 of 45 rows by 20 ends at 45.
  const last = Math.min(currentPage * pageSize, total)
  return (
    <div className={cn('flex flex-wrap items-center justify-between gap-3 px-4 py-3', className)}>
      {!hideRange && (
        <span className="text-muted-foreground text-sm tabular-nums">
          {first}-{last} / {total}
        </span>
      )}
      <div className="ms-auto flex items-center gap-2">
        <PageTurner
          currentPage={currentPage}
          totalPages={totalPages}
          onPageChange={onPageChange}
          previous={
            <>
              <ChevronLeft />
              {t('affiliateScreen.prev')}
            </>
          }
          next={
            <>
              {t('affiliateScreen.next')}
              <ChevronRight />
            </>
          }
        >
          <div className="flex gap-1">
            {pageWindow(currentPage, totalPages).map((page) => (
              <Button
                key={page}
                variant={page === currentPage ? 'secondary' : 'ghost'}
                size="sm"
                className="w-8 px-0 tabular-nums"
                aria-current={page === currentPage ? 'page' : undefined}
                onClick={() => onPageChange(page)}
              >
                {page}
              </Button>
            ))}
          </div>
        </PageTurner>
      </div>
    </div>
  )
}

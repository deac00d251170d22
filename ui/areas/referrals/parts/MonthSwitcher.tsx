/*
 * Moves month by month, or switches between one month and all time. It keeps no state: each button
 * reports the month it leads to through onChange, and the caller passes it back in.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { currentMonth, type MonthKey, shiftMonth } from '../../../../common/months'
import { Button } from '../../../kit/controls/Button'
import { formatMonth } from '../../../kit/formatDate'

interface MonthSwitcherProps {
  /** What is shown of the month. */
  name: string
  /** Null for all time. */
  month: MonthKey | null
  onChange(month: MonthKey | null): void
}

export function MonthSwitcher({ name, month, onChange }: MonthSwitcherProps) {
  const { t } = useTranslation()
  const all = t('account.referral.all')
  // Names where the last button leads. From all time it goes to the current month, whichever month
  // was shown before.
  const other = month === null ? formatMonth(currentMonth()) : all
  // Without a month there is nothing to step from, so both arrows are disabled for all time. Going
  // back has no limit here, while going forward ends at the current month.
  const step = (label: string, delta: number, isPossible: boolean) => (
    <Button
      variant="ghost"
      size="icon-sm"
      aria-label={`${label}: ${name}`}
      disabled={month === null || !isPossible}
      onClick={() => month !== null && onChange(shiftMonth(month, delta))}
    >
      {delta < 0 ? <ChevronLeft /> : <ChevronRight />}
    </Button>
  )
  return (
    <div className="flex items-center justify-end gap-1 text-sm">
      {step(t('account.referral.prevMonth'), -1, true)}
      <span aria-live="polite" className="min-w-28 text-center font-medium">
        {month === null ? all : formatMonth(month)}
      </span>
      {step(t('account.referral.nextMonth'), 1, month !== null && month < currentMonth())}
      <Button
        variant="ghost"
        size="sm"
        aria-label={`${other}: ${name}`}
        onClick={() => onChange(month === null ? currentMonth() : null)}
      >
        {other}
      </Button>
    </div>
  )
}

/*
 * Shows the credit balance and animates its changes. The visible number is written straight to the
 * DOM by an effect, while a hidden status element gets the final text from React, so that screen
 * readers aren't given the steps between. Refs carry the last balance and the number now on
 * display from one change to the next.
 */
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../../../kit/cn'
import { Badge } from '../../../kit/controls/Badge'
import { formatCount, isUnlimited } from '../../../kit/format'
import { prefersLessMotion } from '../../../kit/prefersLessMotion'
import { countUp, dissolve } from './creditMotion'

const textOf = (balance: number | null) => (balance === null ? '-' : formatCount(balance))

interface CreditBadgeProps {
  /** Null while nobody knows. */
  balance: number | null
  className?: string
}

/** How many credits the user has left. Each change of it can be seen. */
export function CreditBadge({ balance, className }: CreditBadgeProps) {
  const { t } = useTranslation()
  // The child of the span never changes after the first render, so React has no reason to write
  // over a running motion.
  const [first] = useState(textOf(balance)) // React leaves it to the motion from then on
  const number = useRef<HTMLSpanElement>(null)
  const last = useRef(balance)
  // May differ from the balance while a motion runs. An unknown balance counts as 0 here.
  const shown = useRef(balance ?? 0)

  useEffect(() => {
    const element = number.current
    const before = last.current
    // Updated before any return, so the next change is compared with this balance. On mount both
    // are equal and nothing moves.
    last.current = balance
    if (!element || before === balance) return
    const show = (value: number) => {
      shown.current = value
      element.textContent = formatCount(value)
    }
    // There is nothing to count between when either side is unknown or the new balance is
    // unlimited, so the text is set at once.
    if (balance === null || before === null || isUnlimited(balance) || prefersLessMotion()) {
      shown.current = balance ?? 0
      element.textContent = textOf(balance)
      return
    }
    // Starts from the number on display: if a rise to 1500 is interrupted at 1200, the next one
    // goes on from 1200. What is returned serves React as the cleanup before the next change and
    // on unmount.
    if (balance > before) return countUp(shown.current, balance, show)
    // A fall starts from the full old balance, even if an earlier motion hadn't reached it.
    show(before)
    return dissolve(element, before, balance, show)
  }, [balance])

  return (
    <Badge
      variant={balance === 0 ? 'error' : 'info'}
      className={cn('h-auto gap-1.5 rounded-full px-2.5 py-1 text-xs sm:h-auto', className)}
    >
      <span className="flex items-baseline gap-1 tabular-nums">
        <span aria-hidden className="relative">
          <span ref={number} className="inline-block font-semibold">
            {first}
          </span>
        </span>
        <span role="status" className="sr-only">
          {textOf(balance)}
        </span>
        {t('voice.credits.label')}
      </span>
    </Badge>
  )
}

/*
 * Shared pieces for the cards of the assistant's panel: the frame, the button that starts
 * something slow, the box for a failure, and a hook that scrolls to a result. A card passes the
 * same busy state to the button and the hook. The button then offers to cancel, and the hook
 * remembers that a result is due and shows it when the work is over.
 */
import type { LucideIcon } from 'lucide-react'
import { type ReactNode, type RefObject, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../../../../kit/cn'
import { Button } from '../../../../kit/controls/Button'
import { Spinner } from '../../../../kit/controls/Spinner'

interface AiCardProps {
  icon: LucideIcon
  title: string
  subtitle?: string
  className?: string
  children: ReactNode
}

/** One of the things that the assistant can do. */
export const AiCard = ({ icon: Icon, title, subtitle, className, children }: AiCardProps) => (
  <section
    aria-label={title}
    className={cn('flex flex-col gap-3 rounded-xl border border-input p-3', className)}
  >
    <header className="grid gap-1">
      <h3 className="flex items-center gap-2 font-medium text-sm">
        <Icon aria-hidden className="size-4 text-primary" />
        {title}
      </h3>
      {subtitle && <p className="text-muted-foreground text-xs">{subtitle}</p>}
    </header>
    {children}
  </section>
)

interface AskButtonProps {
  icon: LucideIcon
  children: string
  /**
   * While this is set, the button can't be pressed again and the one to cancel stands beside it.
   */
  isBusy: boolean
  disabled: boolean
  onAsk(): void
  onCancel(): void
}

/** What takes a while can be cancelled. */
export function AskButton({
  icon: Icon,
  isBusy,
  disabled,
  onAsk,
  onCancel,
  children,
}: AskButtonProps) {
  const { t } = useTranslation()
  return (
    <div className="flex gap-2">
      <Button variant="secondary" className="grow" disabled={isBusy || disabled} onClick={onAsk}>
        {isBusy ? <Spinner /> : <Icon />}
        {children}
      </Button>
      {isBusy && (
        <Button variant="outline" onClick={onCancel}>
          {t('common.cancel')}
        </Button>
      )}
    </div>
  )
}

/** The place of what comes of a press. It comes into sight then, for the panel is often lower than a card. */
export function useOutcomeInSight(
  isBusy: boolean,
  isWhole = true,
): RefObject<HTMLDivElement | null> {
  const outcome = useRef<HTMLDivElement>(null)
  // Kept in a ref because changing it must not draw the card again. It is false at first, so a
  // result that is already there when the card opens does not move the panel.
  const isAwaited = useRef(false)
  // Runs after each render, without a list of dependencies. If the work ends while the result is
  // not yet whole, the wait goes on until a later render has it whole.
  useEffect(() => {
    if (isBusy) isAwaited.current = true
    if (isBusy || !isAwaited.current || !isWhole) return
    // Cleared before scrolling, so later renders leave the user's own scrolling alone until the
    // next press.
    isAwaited.current = false
    outcome.current?.scrollIntoView({ block: 'nearest' })
  })
  return outcome
}

/** Why something wasn't done. */
export const Problem = ({ children }: { children: string }) => (
  <p
    role="alert"
    className="whitespace-pre-wrap rounded-lg bg-destructive/8 px-3 py-2 text-destructive-foreground text-sm"
  >
    {children}
  </p>
)

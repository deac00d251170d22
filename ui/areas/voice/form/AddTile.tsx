/*
 * Draws a dashed, full-width button with an icon, a title and a hint, and leaves what a press does
 * to its parent.
 */
import type { LucideIcon } from 'lucide-react'
import { cn } from '../../../kit/cn'
import { handOnFocus } from '../../../kit/handOnFocus'

interface AddTileProps {
  icon: LucideIcon
  title: string
  hint: string
  /**
   * Set on the native button, so a press does nothing and the focus skips it.
   */
  disabled: boolean
  className?: string
  /**
   * Called with no promise about arguments, so a handler shouldn't rely on the click event.
   */
  onClick(): void
}

/** A place that is still empty; a press fills it. */
export const AddTile = ({
  icon: Icon,
  title,
  hint,
  disabled,
  className,
  onClick,
}: AddTileProps) => (
  <button
    ref={handOnFocus}
    type="button"
    disabled={disabled}
    onClick={onClick}
    className={cn(
      'focus-ring disabled-look flex w-full items-center gap-3 rounded-xl border border-input border-dashed p-3 text-start transition-colors hover:border-primary hover:bg-primary/4',
      className,
    )}
  >
    <Icon aria-hidden className="size-5 shrink-0 text-muted-foreground" />
    <span className="grid gap-0.5">
      <span className="font-medium text-sm">{title}</span>
      <span className="text-muted-foreground text-xs">{hint}</span>
    </span>
  </button>
)

/*
 * Gives the headless checkbox its frame and its mark. The state that the headless indicator hands
 * to its render function picks the icon, so no prop for it is needed here.
 */
import { Checkbox as Headless } from '@base-ui/react/checkbox'
import { Check, Minus } from 'lucide-react'
import { cn } from '../cn'
import type { PartProps } from '../styled'

/**
 * The icon is a dash while indeterminate and a tick otherwise; unchecked needs no case, since
 * data-unchecked hides the whole indicator.
 */
export const Checkbox = ({ className, ...props }: PartProps<typeof Headless.Root>) => (
  <Headless.Root
    data-slot="checkbox"
    className={cn(
      'focus-ring disabled-look choice-frame relative inline-flex size-4.5 shrink-0 rounded-[4px] sm:size-4',
      className,
    )}
    {...props}
  >
    <Headless.Indicator
      data-slot="checkbox-indicator"
      className="absolute -inset-px flex items-center justify-center rounded-[4px] text-primary-foreground data-checked:bg-primary data-indeterminate:text-foreground data-unchecked:hidden"
      render={(indicator, state) => (
        <span {...indicator}>
          {state.indeterminate ? (
            <Minus className="size-3.5 sm:size-3" strokeWidth={3} />
          ) : (
            <Check className="size-3.5 sm:size-3" strokeWidth={3} />
          )}
        </span>
      )}
    />
  </Headless.Root>
)

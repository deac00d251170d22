/*
 * Gives the headless radio group and its radios their look. Which radio is checked is up to the
 * group, whose value and handler pass through with the other props.
 */
import { Radio as Headless } from '@base-ui/react/radio'
import { RadioGroup as HeadlessGroup } from '@base-ui/react/radio-group'
import { cn } from '../cn'
import type { PartProps } from '../styled'

type RadioGroupProps<Value> = Omit<HeadlessGroup.Props<Value>, 'className'> & {
  className?: string
}

/**
 * Value ties the type of the value to that of the handler, so callers get their own union back.
 */
export const RadioGroup = <Value,>({ className, ...props }: RadioGroupProps<Value>) => (
  <HeadlessGroup
    data-slot="radio-group"
    className={cn('flex flex-col gap-3', className)}
    {...props}
  />
)

/**
 * The dot is a pseudo-element of the indicator, which is hidden while unchecked.
 */
export const Radio = ({ className, ...props }: PartProps<typeof Headless.Root>) => (
  <Headless.Root
    data-slot="radio"
    className={cn(
      'focus-ring disabled-look choice-frame relative inline-flex size-4.5 shrink-0 rounded-full sm:size-4',
      className,
    )}
    {...props}
  >
    <Headless.Indicator
      data-slot="radio-indicator"
      className="absolute -inset-px flex items-center justify-center rounded-full bg-primary before:size-2 before:rounded-full before:bg-primary-foreground data-unchecked:hidden sm:before:size-1.5"
    />
  </Headless.Root>
)

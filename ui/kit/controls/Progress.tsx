import { Progress as Headless } from '@base-ui/react/progress'
import { cn } from '../cn'
import type { PartProps } from '../styled'

/** `value` runs from 0 to 100; null while nobody knows how long it takes. */
export const Progress = ({ className, ...props }: PartProps<typeof Headless.Root>) => (
  <Headless.Root
    data-slot="progress"
    className={cn('w-full', className)}
    getAriaValueText={(percent) => percent ?? ''} // else English words while there is no value
    {...props}
  >
    <Headless.Track
      data-slot="progress-track"
      className="block h-1.5 w-full overflow-hidden rounded-full bg-input/40 forced-colors:outline"
    >
      <Headless.Indicator
        data-slot="progress-indicator"
        className="h-full rounded-full bg-primary transition-[width] duration-300 data-indeterminate:w-2/5 data-indeterminate:animate-sweep motion-reduce:data-indeterminate:mx-auto"
      />
    </Headless.Track>
  </Headless.Root>
)

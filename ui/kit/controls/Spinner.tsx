import { Loader } from 'lucide-react'
import type { ComponentProps } from 'react'
import { cn } from '../cn'

/** Moves from spoke to spoke: turning smoothly would take half of a processor core from FFmpeg. */
export const Spinner = ({ className, ...props }: ComponentProps<typeof Loader>) => (
  <Loader aria-hidden className={cn('animate-[spin_1s_steps(8)_infinite]', className)} {...props} />
)

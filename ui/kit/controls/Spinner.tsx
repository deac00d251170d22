import { LoaderCircle } from 'lucide-react'
import type { ComponentProps } from 'react'
import { cn } from '../cn'

export const Spinner = ({ className, ...props }: ComponentProps<typeof LoaderCircle>) => (
  <LoaderCircle aria-hidden className={cn('animate-spin', className)} {...props} />
)

import { cn } from '../cn'

/** A text on one line: where there is no room for all of it, the pointer finds the rest. */
export const CutText = ({ children, className }: { children: string; className?: string }) => (
  <span title={children} className={cn('truncate', className)}>
    {children}
  </span>
)

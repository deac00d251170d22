import { cn } from '../cn'

/** Clips from one phone differ at the end of their names. */
const KEPT = 12

/** The name of a file on one line: where there is no room for all of it, the middle is left out. */
export const FileName = ({ children, className }: { children: string; className?: string }) => (
  <span title={children} className={cn('flex min-w-0 whitespace-pre', className)}>
    <span className="truncate">{children.slice(0, -KEPT)}</span>
    <span>{children.slice(-KEPT)}</span>
  </span>
)

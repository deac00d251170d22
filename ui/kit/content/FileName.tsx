import { cn } from '../cn'

/** Clips from one phone differ at the end of their names. */
const KEPT = 12

/** The name of a file on one line: where there is no room for all of it, the middle is left out. */
export function FileName({ children, className }: { children: string; className?: string }) {
  // A cut between the units of a text may split an emoji, or part a letter from its accent.
  const characters = [...children.normalize()]
  return (
    <span title={children} className={cn('flex min-w-0 whitespace-pre', className)}>
      <span className="overflow-hidden text-ellipsis">{characters.slice(0, -KEPT).join('')}</span>
      <span>{characters.slice(-KEPT).join('')}</span>
    </span>
  )
}

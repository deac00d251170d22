import { cn } from '../cn'

/** Clips from one phone differ at the end of their names. */
const KEPT = 12

/** What stands before that is never narrower than the dots in its place. */
const LEAST_BEFORE = 5

/**
 * The name of a file on one line: where there is no room for all of it, the middle is left out, and then also
 * what stands before.
 */
export function FileName({ children, className }: { children: string; className?: string }) {
  // A cut between the units of a text may split an emoji, or part a letter from its accent.
  const characters = [...children.normalize()]
  const cut = Math.max(LEAST_BEFORE, characters.length - KEPT)
  return (
    // Both parts overlap by the width of the dots. Where not even that is left for the first, the second
    // gets a line of its own, which is the one that is seen, and has its dots on the left.
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: else a button around it is named with a gap in the middle
    <span
      title={children}
      aria-label={children}
      className={cn(
        'flex h-lh min-w-0 flex-wrap content-end overflow-hidden whitespace-pre',
        className,
      )}
    >
      {/* Browsers leave the first character beside the dots: this one is not seen. */}
      <span className="-me-[1em] max-w-max grow basis-[1em] overflow-hidden text-ellipsis before:content-['\200b']">
        {characters.slice(0, cut).join('')}
      </span>
      <span
        dir="rtl"
        className="min-w-0 overflow-hidden text-ellipsis after:inline-block after:w-[1em]"
      >
        <bdi dir="ltr">{characters.slice(cut).join('')}</bdi>
      </span>
    </span>
  )
}

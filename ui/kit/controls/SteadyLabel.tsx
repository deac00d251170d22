import type { ReactNode } from 'react'

interface SteadyLabelProps {
  icon: ReactNode
  /** The longest that the button says at any time. */
  longest: string
  children: ReactNode
}

/** What a button says, with room for all that it says: nothing beside it moves when that changes. */
export const SteadyLabel = ({ icon, longest, children }: SteadyLabelProps) => (
  <span className="grid justify-items-center tabular-nums">
    <span className="flex items-center gap-1.5">
      {icon}
      {children}
    </span>
    <span
      aria-hidden
      data-text={longest}
      className="invisible flex h-0 gap-1.5 overflow-hidden before:w-4 after:content-[attr(data-text)]"
    />
  </span>
)

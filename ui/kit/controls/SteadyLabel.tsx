import type { ReactNode } from 'react'
import { Spinner } from './Spinner'

interface SteadyLabelProps {
  icon: ReactNode
  /** What the button says at other times. */
  others: string[]
  children: ReactNode
}

/** What a button says, with room for all that it ever says: nothing beside it moves when that changes. */
export const SteadyLabel = ({ icon, others, children }: SteadyLabelProps) => (
  <span className="grid justify-items-center tabular-nums">
    <span className="flex items-center gap-1.5">
      {icon}
      {children}
    </span>
    {others.map((text) => (
      <span
        key={text}
        aria-hidden
        data-text={text}
        className="invisible flex h-0 gap-1.5 overflow-clip before:w-4 after:content-[attr(data-text)]"
      />
    ))}
  </span>
)

interface BusyLabelProps {
  isBusy: boolean
  icon: ReactNode
  /** What the button says while it works. */
  busy: string
  children: string
}

/** What a button says that works for a while. */
export const BusyLabel = ({ isBusy, icon, busy, children }: BusyLabelProps) => (
  <SteadyLabel icon={isBusy ? <Spinner /> : icon} others={[busy, children]}>
    {isBusy ? busy : children}
  </SteadyLabel>
)

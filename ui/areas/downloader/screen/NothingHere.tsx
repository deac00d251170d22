import type { ReactNode } from 'react'

interface NothingHereProps {
  icon?: ReactNode
  children: string
}

/** The place of what the user has yet to ask for. */
export const NothingHere = ({ icon, children }: NothingHereProps) => (
  <div className="grid justify-items-center gap-3 rounded-2xl border border-dashed px-6 py-12 text-center text-muted-foreground text-sm [&_svg]:size-8">
    {icon}
    <p className="text-balance">{children}</p>
  </div>
)

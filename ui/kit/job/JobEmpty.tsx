import type { ReactNode } from 'react'
import { JobFan } from './JobFan'

/** Where a workflow's results will be: before there are any, it says so. */
export const JobEmpty = ({ children }: { children: ReactNode }) => (
  <div className="m-auto grid justify-items-center gap-3 text-center">
    <JobFan open={0.35} />
    <p className="max-w-64 text-balance text-muted-foreground text-sm">{children}</p>
  </div>
)

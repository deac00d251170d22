import type { ReactNode, Ref } from 'react'
import { Fan, type FanPose } from '../brand/Fan'
import { cn } from '../cn'

interface JobHeaderProps extends FanPose {
  title: string
  ref?: Ref<HTMLDivElement>
  /** Sets the height. */
  className: string
  /** What can be done with all results. */
  children?: ReactNode
}

/** Stands above the results of a job: what they are, beside the fan. */
export const JobHeader = ({ title, ref, className, children, ...pose }: JobHeaderProps) => (
  <div ref={ref} className={cn('fan-stage shrink-0', className)}>
    <Fan {...pose} />
    <div className="fan-words">
      <div className="grid justify-items-start py-2 pl-4">
        <h3 className="display-title text-2xl">{title}</h3>
        <div className="flex flex-wrap gap-x-2 *:mt-3">{children}</div>
      </div>
    </div>
  </div>
)

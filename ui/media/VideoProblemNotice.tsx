/*
 * Shows one notice for two cases, told apart by whether the problem carries a percent. Without it
 * there is a file icon; with it, a progress bar, the percentage and the time left. The checks
 * compare with undefined, so 0 still counts as progress. Rounding down turns 99.7 into 99 %, so
 * 100 % isn't shown early.
 */
import { FileX } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { Progress } from '../kit/controls/Progress'
import { TimeLeft } from '../kit/job/JobWorking'
import { DialogNotice } from '../kit/overlays/Dialog'
import type { VideoProblem } from './useWatchableVideo'

interface VideoProblemNoticeProps extends ComponentProps<typeof DialogNotice> {
  problem: VideoProblem
  /** What the user can do about it. */
  children?: ReactNode
}

/** Stands where a player has nothing to show. */
export const VideoProblemNotice = ({
  problem: { text, percent },
  children,
  ...props
}: VideoProblemNoticeProps) => (
  <DialogNotice {...props}>
    {percent === undefined && <FileX aria-hidden className="size-8" />}
    <span className="max-w-96">{text}</span>
    {children}
    {percent !== undefined && (
      <div className="grid w-60 max-w-full gap-2 tabular-nums">
        <Progress value={percent} aria-label={text} />
        <p className="flex justify-between gap-4">
          <span>{Math.floor(percent)} %</span>
          <span>
            <TimeLeft percent={percent} />
          </span>
        </p>
      </div>
    )}
  </DialogNotice>
)

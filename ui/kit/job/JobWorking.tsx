import { useTranslation } from 'react-i18next'
import { Button } from '../controls/Button'
import { Progress } from '../controls/Progress'
import { JobFan } from './JobFan'
import { useTimeLeft } from './useTimeLeft'

interface JobWorkingProps {
  done: number
  total: number
  /** What is counted, such as "videos done". */
  unit: string
  /** What happens at the moment. */
  step: string
  /** Which part of the job that belongs to, where each has a pace of its own: the time left begins anew with it. */
  part?: string
  /** Of the whole job, from 0 to 100. */
  percent: number
  /** The label of the button that ends the job. */
  cancel: string
  isCancelling: boolean
  onCancel(): void
}

/** A job under way: what is done, and what is left. The fan's frames get their pictures meanwhile. */
export const JobWorking = (props: JobWorkingProps) => (
  <div className="m-auto grid w-full justify-items-center gap-4 text-center">
    <JobFan filled={(props.percent / 100) * 4} />
    <p className="font-medium text-sm">
      <strong className="display-title block text-5xl tabular-nums">
        {props.done}
        <span className="text-muted-foreground text-3xl"> / {props.total}</span>
      </strong>
      {props.unit}
    </p>
    <div className="grid w-full max-w-96 gap-2">
      <Progress value={props.percent} aria-label={props.step} />
      <p className="flex justify-between gap-4 text-muted-foreground text-sm">
        <span className="truncate">{props.step}</span>
        <span className="shrink-0 tabular-nums">
          <TimeLeft key={props.part} percent={props.percent} />
        </span>
      </p>
    </div>
    <Button
      variant="ghost"
      size="sm"
      className="text-muted-foreground"
      disabled={props.isCancelling}
      onClick={props.onCancel}
    >
      {props.cancel}
    </Button>
  </div>
)

/** Of work that is this far, in percent. */
export function TimeLeft({ percent }: { percent: number }) {
  const { t } = useTranslation()
  const seconds = useTimeLeft(percent)
  if (seconds === null) return null
  return seconds < 60
    ? t('progress.secondsRemaining', { seconds })
    : t('progress.minutesRemaining', { minutes: Math.ceil(seconds / 60) })
}

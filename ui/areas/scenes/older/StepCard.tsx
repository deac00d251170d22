/*
 * Gives the steps of the page one common look: a card with a numbered heading, a hint, an optional
 * action and the content below.
 */
import type { ReactNode } from 'react'
import {
  Card,
  CardAction,
  CardDescription,
  CardHeader,
  CardPanel,
  CardTitle,
} from '../../../kit/controls/Card'

interface StepCardProps {
  /**
   * Only shown, never worked out here: the caller must keep the numbers in sequence when a step
   * comes or goes.
   */
  step: number
  title: string
  hint: string
  /** Stands beside the title. */
  action?: ReactNode
  /**
   * Laid out in a column with even gaps, so parts that render nothing leave no space behind.
   */
  children: ReactNode
}

/** One of the steps that follow each other down the page. */
export const StepCard = ({ step, title, hint, action, children }: StepCardProps) => (
  <Card className="min-w-0" render={<section />}>
    <CardHeader>
      <CardTitle>
        <h2 className="flex items-center gap-2.5">
          <span className="grid size-8 shrink-0 place-items-center rounded-lg bg-primary/12 text-base text-primary tabular-nums">
            {step}
          </span>
          {title}
        </h2>
      </CardTitle>
      <CardDescription>{hint}</CardDescription>
      {action && <CardAction className="flex items-center gap-2">{action}</CardAction>}
    </CardHeader>
    <CardPanel className="flex min-w-0 flex-col gap-4">{children}</CardPanel>
  </Card>
)

import type { ComponentProps } from 'react'
import { Button } from '../controls/Button'
import type { CanvasView } from './canvasView'
import { useIsInView, useLeadToStep } from './useLeadToStep'

export interface LeadButtonProps<Id extends string>
  extends Omit<ComponentProps<typeof Button>, 'onClick'> {
  to: Id
  /** What a press does besides. */
  onLead?(): void
}

/** Leads to a step while that is out of view. */
export function LeadButton<Id extends string>({
  to,
  viewOf,
  onLead,
  ...props
}: LeadButtonProps<Id> & { viewOf(id: Id): CanvasView }) {
  const isInView = useIsInView(to, viewOf(to))
  const leadTo = useLeadToStep(viewOf)
  if (isInView) return null
  function lead() {
    onLead?.()
    leadTo(to)
  }
  return <Button size="sm" variant="outline" onClick={lead} {...props} />
}

import type { ComponentProps } from 'react'
import { Button } from '../../../kit/controls/Button'
import { type StepId, useIsInView, useLeadTo } from './useLeadTo'

interface LeadButtonProps extends Omit<ComponentProps<typeof Button>, 'onClick'> {
  to: StepId
  /** What a press does besides. */
  onLead?(): void
}

/** Leads to a step while that is out of view. */
export function LeadButton({ to, onLead, ...props }: LeadButtonProps) {
  const isInView = useIsInView(to)
  const leadTo = useLeadTo()
  if (isInView) return null
  function lead() {
    onLead?.()
    leadTo(to)
  }
  return <Button size="sm" variant="outline" onClick={lead} {...props} />
}

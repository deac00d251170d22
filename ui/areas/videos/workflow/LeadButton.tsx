/*
 * Ties the shared lead button to this workflow's steps through `viewOf`.
 */
import { LeadButton as Lead, type LeadButtonProps } from '../../../kit/canvas/LeadButton'
import { type StepId, viewOf } from './useLeadTo'

export const LeadButton = (props: LeadButtonProps<StepId>) => <Lead viewOf={viewOf} {...props} />

import { LeadButton as Lead, type LeadButtonProps } from '../../../kit/canvas/LeadButton'
import { type StepId, sceneOf } from './useLeadTo'

export const LeadButton = (props: LeadButtonProps<StepId>) => <Lead sceneOf={sceneOf} {...props} />

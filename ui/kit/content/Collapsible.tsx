/*
 * Styles the headless collapsible parts of Base UI; only the trigger and the panel get classes.
 */
import { Collapsible as Headless } from '@base-ui/react/collapsible'
import { styled } from '../styled'

export const Collapsible = styled(Headless.Root, 'collapsible', '')
export const CollapsibleTrigger = styled(Headless.Trigger, 'collapsible-trigger', 'focus-ring')
/**
 * CSS needs a definite height to animate to, so the panel moves between 0 and the height that Base
 * UI puts in this variable.
 */
export const CollapsiblePanel = styled(
  Headless.Panel,
  'collapsible-panel',
  'h-(--collapsible-panel-height) overflow-hidden transition-[height] duration-200 data-ending-style:h-0 data-starting-style:h-0',
)

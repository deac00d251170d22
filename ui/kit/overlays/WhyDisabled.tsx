import type { ReactNode } from 'react'
import { CANVAS_CONTROL } from '../canvas/markers'
import { Tooltip, TooltipPopup, TooltipTrigger } from './Tooltip'

interface WhyDisabledProps {
  reason: string
  /** The disabled button. */
  children: ReactNode
}

/** A disabled button notices neither pointer nor keyboard; the element around it does. */
export const WhyDisabled = ({ reason, children }: WhyDisabledProps) => (
  <Tooltip>
    <TooltipTrigger
      render={
        <span
          role="note"
          aria-label={reason}
          // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard finds the reason here
          tabIndex={0}
          className={`focus-ring inline-block rounded-lg ${CANVAS_CONTROL}`}
        />
      }
    >
      {children}
    </TooltipTrigger>
    <TooltipPopup>{reason}</TooltipPopup>
  </Tooltip>
)

import type { ReactNode } from 'react'
import { Tooltip, TooltipPopup, TooltipTrigger } from '../overlays/Tooltip'
import { Button } from './Button'

interface IconActionProps {
  label: string
  onClick?(): void
  disabled?: boolean
  /** The icon. */
  children: ReactNode
}

/** An icon button whose tooltip says what it does. */
export const IconAction = ({ label, onClick, disabled = false, children }: IconActionProps) => (
  <Tooltip>
    <TooltipTrigger
      render={
        <Button
          variant="ghost"
          size="icon"
          aria-label={label}
          onClick={onClick}
          disabled={disabled}
        />
      }
    >
      {children}
    </TooltipTrigger>
    <TooltipPopup>{label}</TooltipPopup>
  </Tooltip>
)

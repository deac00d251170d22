import type { ReactNode } from 'react'
import { labelFor } from '../format'
import { Tooltip, TooltipPopup, TooltipTrigger } from '../overlays/Tooltip'
import { Button, type ButtonProps } from './Button'

interface IconActionProps {
  label: string
  /** Tells it from others in a list. */
  name?: string
  /** What to press instead. */
  keys?: string
  size?: ButtonProps['size']
  type?: ButtonProps['type']
  onClick?(): void
  disabled?: boolean
  'aria-disabled'?: boolean
  /** The icon. */
  children: ReactNode
}

/** An icon button whose tooltip says what it does. */
export const IconAction = ({
  label,
  name,
  keys,
  size = 'icon',
  type = 'button',
  onClick,
  disabled = false,
  'aria-disabled': isOff,
  children,
}: IconActionProps) => (
  <Tooltip>
    <TooltipTrigger
      render={
        <Button
          variant="ghost"
          size={size}
          type={type}
          aria-label={labelFor(label, name)}
          onClick={onClick}
          disabled={disabled}
          aria-disabled={isOff}
        />
      }
    >
      {children}
    </TooltipTrigger>
    <TooltipPopup>{keys ? `${label} (${keys})` : label}</TooltipPopup>
  </Tooltip>
)

import { ChevronLeft } from 'lucide-react'
import { Button, type ButtonProps } from './Button'

/** Leads back to where the user came from within a screen. */
export const BackButton = ({ children, ...props }: ButtonProps) => (
  <Button variant="ghost" size="sm" className="-ms-2 justify-self-start" {...props}>
    <ChevronLeft />
    {children}
  </Button>
)

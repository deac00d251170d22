import { cn } from '../cn'

/** The name as it is always written. It takes the color of the text around it. */
export const Logo = ({ className }: { className?: string }) => (
  <svg
    role="img"
    aria-label="Quorvane Tools"
    viewBox="0 0 470 88"
    className={cn('h-8 w-auto', className)}
  >
    <use href="/wordmark.svg#wordmark" />
  </svg>
)

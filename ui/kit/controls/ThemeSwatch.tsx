import { cn } from '../cn'
import type { Theme } from '../theme'

const HALVES: Record<Theme, ('light' | 'dark')[]> = {
  light: ['light'],
  dark: ['dark'],
  system: ['light', 'dark'],
}

/** A window of the application in little; "system" is half light, half dark. */
export const ThemeSwatch = ({ value }: { value: Theme }) => (
  <span
    aria-hidden
    data-slot="theme-swatch"
    className="flex h-12 w-16 overflow-hidden rounded-md border border-input"
  >
    {HALVES[value].map((look) => (
      // The tokens of a theme hold in whatever has its class.
      <span
        key={look}
        className={cn(look, 'flex flex-1 flex-col gap-1.5 overflow-hidden bg-background p-2')}
      >
        <span className="h-4 w-12 shrink-0 rounded-xs bg-border" />
        <span className="h-1.5 w-8 shrink-0 rounded-full bg-foreground/40" />
      </span>
    ))}
  </span>
)

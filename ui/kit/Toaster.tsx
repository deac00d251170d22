import { Toaster as Sonner } from 'sonner'
import { useTheme } from './layout/theme'

/** Shows what `toast` of sonner is given. One for the whole page. */
export const Toaster = () => (
  <Sonner
    theme={useTheme().theme}
    position="bottom-center"
    toastOptions={{
      classNames: {
        toast:
          'highlight! rounded-xl! border! border-border! bg-popover! text-popover-foreground! font-sans! shadow-lg!',
        description: 'text-muted-foreground!',
        success: '[&_[data-icon]]:text-success',
        error: '[&_[data-icon]]:text-destructive',
      },
    }}
  />
)

/*
 * Draws a small label, by default in a `span`. The variant sets its colors and the size its
 * height, and `useStyled` joins these classes with the caller's props.
 */
import type { useRender } from '@base-ui/react/use-render'
import { cva, type VariantProps } from 'class-variance-authority'
import { useStyled } from '../styled'

/**
 * Classes under `[&:is(a,button)]` take effect only where the badge is rendered as a link or a
 * button, so a plain label gets no pointer or focus ring. The least width equals the height, so a
 * single digit is no narrower than it is high. The tinted variants from `error` on do not change
 * on hover.
 */
export const badgeVariants = cva(
  'control-icons inline-flex shrink-0 items-center justify-center gap-1 whitespace-nowrap rounded-sm border border-transparent font-medium [--icon-size-wide:12px] [--icon-size:14px] [&:is(a,button)]:touch-area [&:is(a,button)]:focus-ring [&:is(a,button)]:cursor-pointer',
  {
    variants: {
      variant: {
        default: 'bg-primary text-primary-foreground [&:is(a,button):hover]:bg-primary/90',
        secondary: 'bg-secondary text-secondary-foreground [&:is(a,button):hover]:bg-secondary/90',
        outline:
          'border-input/50 bg-background text-foreground dark:bg-input/16 [&:is(a,button):hover]:bg-accent/50 dark:[&:is(a,button):hover]:bg-input/24',
        destructive: 'bg-destructive text-white [&:is(a,button):hover]:bg-destructive/90',
        error: 'bg-destructive/8 text-destructive-foreground dark:bg-destructive/16',
        info: 'bg-info/8 text-info-foreground dark:bg-info/16',
        success: 'bg-success/8 text-success-foreground dark:bg-success/16',
        warning: 'bg-warning/8 text-warning-foreground dark:bg-warning/16',
      },
      size: {
        default: 'h-5.5 min-w-5.5 px-[3px] text-sm sm:h-4.5 sm:min-w-4.5 sm:text-xs',
        lg: 'h-6.5 min-w-6.5 px-[5px] text-base sm:h-5.5 sm:min-w-5.5 sm:text-sm',
        sm: 'h-5 min-w-5 rounded-[4px] px-[3px] text-xs sm:h-4 sm:min-w-4 sm:text-[10px]',
      },
    },
    defaultVariants: { variant: 'default', size: 'default' },
  },
)

/**
 * `variant` and `size` are taken out here, so that they end up as classes and not as attributes of
 * the element.
 */
export const Badge = ({
  variant,
  size,
  ...props
}: useRender.ComponentProps<'span'> & VariantProps<typeof badgeVariants>) =>
  useStyled('span', 'badge', badgeVariants({ variant, size }), props)

/*
 * Builds a message box as a grid, with blocks for its title, description and action. The parts
 * pass no props to each other: the grid finds an icon or an action by selector and adds a column
 * for it, and the blocks move over when an svg comes before them.
 */
import type { useRender } from '@base-ui/react/use-render'
import { cva, type VariantProps } from 'class-variance-authority'
import { styledBlock, useStyled } from '../styled'

/**
 * The icon column depends on an svg that is a direct child; one wrapped in another element gets
 * neither the column nor the variant's colour.
 */
const alertVariants = cva(
  'relative grid w-full content-start items-start gap-x-2 gap-y-0.5 rounded-xl border px-3.5 py-3 text-card-foreground text-sm has-[>svg]:grid-cols-[16px_1fr] sm:has-data-[slot=alert-action]:grid-cols-[1fr_auto] sm:has-[>svg]:has-data-[slot=alert-action]:grid-cols-[16px_1fr_auto] [&>svg]:h-lh [&>svg]:w-4',
  {
    variants: {
      variant: {
        default: '[&>svg]:text-muted-foreground dark:bg-input/16',
        error: 'border-destructive/32 bg-destructive/4 [&>svg]:text-destructive',
        info: 'border-info/32 bg-info/4 [&>svg]:text-info',
        success: 'border-success/32 bg-success/4 [&>svg]:text-success',
        warning: 'border-warning/32 bg-warning/4 [&>svg]:text-warning',
      },
    },
    defaultVariants: { variant: 'default' },
  },
)

/**
 * The role stands before the spread, so a caller can replace it, as `CanvasWarning` does with
 * "note".
 */
export const Alert = ({
  variant,
  ...props
}: useRender.ComponentProps<'div'> & VariantProps<typeof alertVariants>) =>
  useStyled('div', 'alert', alertVariants({ variant }), { role: 'alert', ...props })

/**
 * After an icon the text starts in column 2; otherwise grid placement could put it into the narrow
 * icon column.
 */
export const AlertTitle = styledBlock('alert-title', 'font-medium [svg~&]:col-start-2')

export const AlertDescription = styledBlock(
  'alert-description',
  'flex flex-col gap-2.5 text-muted-foreground [svg~&]:col-start-2',
)

/**
 * From the `sm` width up it spans two rows in the last column: the second, or the third when an
 * icon comes before it.
 */
export const AlertAction = styledBlock(
  'alert-action',
  'flex gap-1 max-sm:col-start-2 max-sm:mt-2 sm:-my-1 sm:row-span-2 sm:row-start-1 sm:col-start-2 sm:self-center sm:[svg~&]:col-start-3',
)

/*
 * Styles a button that stays pressed, alone or as one of a group. A group settles its variant and
 * size once and passes them down through a context, and its items read them there, so that all
 * look alike. The group also sets the spacing: outlined toggles are joined into one strip, others
 * stand slightly apart.
 */
import { Toggle as Headless } from '@base-ui/react/toggle'
import { ToggleGroup as HeadlessGroup } from '@base-ui/react/toggle-group'
import { cva, type VariantProps } from 'class-variance-authority'
import { createContext, useContext } from 'react'
import { cn } from '../cn'
import type { PartProps } from '../styled'

/**
 * A pressed toggle is raised by z-1 because in a joined group borders overlap, and a neighbour
 * drawn later would cover its coloured edge.
 */
const toggleVariants = cva(
  'focus-ring disabled-look touch-area control-icons inline-flex shrink-0 select-none items-center justify-center gap-2 whitespace-nowrap rounded-lg border font-medium text-base text-foreground transition-colors hover:bg-accent data-pressed:z-1 data-pressed:border-primary data-disabled:data-pressed:border-input data-pressed:bg-primary/12 data-pressed:text-accent-foreground sm:text-sm',
  {
    variants: {
      variant: {
        default: 'border-transparent',
        outline:
          'border-input/50 bg-background not-data-disabled:not-data-pressed:highlight not-data-disabled:not-data-pressed:shadow-xs dark:not-data-pressed:bg-input/16 dark:not-data-pressed:hover:bg-input/32',
      },
      size: {
        default: 'h-9 min-w-9 px-[7px] sm:h-8 sm:min-w-8',
        lg: 'h-10 min-w-10 px-[9px] sm:h-9 sm:min-w-9',
        sm: 'h-8 min-w-8 px-[5px] sm:h-7 sm:min-w-7',
      },
    },
    defaultVariants: { variant: 'default', size: 'default' },
  },
)

type Look = VariantProps<typeof toggleVariants>
type ToggleProps = PartProps<typeof Headless> & Look

export const Toggle = ({ variant, size, className, ...props }: ToggleProps) => (
  <Headless
    data-slot="toggle"
    className={cn(toggleVariants({ variant, size }), className)}
    {...props}
  />
)

/**
 * Empty outside a group, where an item then keeps the variant and size from its own props.
 */
const GroupLook = createContext<Look>({})

/**
 * Takes the rounding off the sides where toggles meet and pulls each but the first back by 1px, so
 * that two borders lie on one another as a single line. It finds the toggles by the data-slot that
 * Toggle sets, and only as direct children: one wrapped in another element is not joined.
 */
const JOINED =
  'data-[orientation=horizontal]:*:data-[slot=toggle]:not-first:rounded-s-none data-[orientation=horizontal]:*:data-[slot=toggle]:not-first:-ms-px data-[orientation=horizontal]:*:data-[slot=toggle]:not-last:rounded-e-none data-[orientation=vertical]:*:data-[slot=toggle]:not-first:rounded-t-none data-[orientation=vertical]:*:data-[slot=toggle]:not-first:-mt-px data-[orientation=vertical]:*:data-[slot=toggle]:not-last:rounded-b-none'

type ToggleGroupProps = PartProps<typeof HeadlessGroup> & Look

export function ToggleGroup(props: ToggleGroupProps) {
  // The defaults are filled in here, not left to the variants, because the data attributes, the
  // choice of JOINED and the context need the actual values too.
  const { variant = 'default', size = 'default', orientation = 'horizontal', ...others } = props
  const { className, children, ...group } = others
  return (
    <HeadlessGroup
      data-slot="toggle-group"
      data-size={size}
      data-variant={variant}
      orientation={orientation}
      className={cn(
        'flex w-fit *:focus-visible:z-10 data-[orientation=vertical]:flex-col',
        // Neighbours must not lie under each other's touch areas.
        orientation === 'horizontal' ? '[--touch-width:0px]' : '[--touch-height:0px]',
        variant === 'outline' ? JOINED : 'gap-0.5',
        className,
      )}
      {...group}
    >
      <GroupLook value={{ variant, size }}>{children}</GroupLook>
    </HeadlessGroup>
  )
}

/** Looks as its group does. */
export function ToggleGroupItem(props: ToggleProps) {
  // The look is spread last, so the group wins over a variant or size given to the item itself.
  const look = useContext(GroupLook)
  return <Toggle data-size={look.size} data-variant={look.variant} {...props} {...look} />
}

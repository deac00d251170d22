/*
 * Builds a select from a trigger showing the value and a popup holding the options. By default the
 * popup lies over the trigger, and strips with arrows mark the ends of a list that scrolls.
 * Trigger and options are lower from the `sm` width on, where less room is needed than on a small
 * screen.
 */
import { Select as Headless } from '@base-ui/react/select'
import { cva } from 'class-variance-authority'
import { Check, ChevronDown, ChevronsUpDown, ChevronUp } from 'lucide-react'
import { Children, type ComponentProps } from 'react'
import { cn } from '../cn'
import { type PartProps, styled } from '../styled'
import { type Placement, POPUP_SURFACE } from './popup'

export const Select = Headless.Root

/**
 * `min-w-0` lets the value become narrower than its text, so that a long one is truncated instead
 * of pushing the icon aside.
 */
export const SelectValue = styled(
  Headless.Value,
  'select-value',
  'min-w-0 flex-1 truncate data-placeholder:text-muted-foreground',
)

/**
 * The `size` variants differ in height and padding; each is one step lower from `sm` on, as
 * `min-h-9` and `min-h-8` for the default.
 */
const triggerLook = cva(
  'field-frame disabled-look touch-area control-icons min-w-36 cursor-pointer select-none items-center justify-between gap-2 text-start outline-none [--touch-width:0px] data-pressed:shadow-none',
  {
    variants: {
      size: {
        default: 'min-h-9 px-[11px] sm:min-h-8',
        sm: 'min-h-8 gap-1.5 px-[9px] sm:min-h-7',
        lg: 'min-h-10 px-[11px] sm:min-h-9',
      },
    },
  },
)

type SelectTriggerProps = PartProps<typeof Headless.Trigger> & {
  size?: 'default' | 'sm' | 'lg'
}

/**
 * Adds the icon after the children, so callers pass only the value. `size` goes to the classes and
 * not to the headless trigger.
 */
export const SelectTrigger = ({
  size = 'default',
  className,
  children,
  ...props
}: SelectTriggerProps) => (
  <Headless.Trigger
    data-slot="select-trigger"
    className={cn(triggerLook({ size }), className)}
    {...props}
  >
    {children}
    <Headless.Icon data-slot="select-icon">
      <ChevronsUpDown />
    </Headless.Icon>
  </Headless.Trigger>
)

type SelectPopupProps = PartProps<typeof Headless.Popup> &
  Placement & {
    /** Opens over the trigger, the chosen item lying on the trigger's value. */
    alignItemWithTrigger?: boolean
    /** Goes to the list. */
    className?: string
  }

/**
 * What both strips share; each adds its edge and the direction of its gradient, solid at the edge
 * and clear towards the options. The height `h-6` belongs with `scroll-py-6` on the list: change
 * them together.
 */
const SCROLL_STRIP =
  'z-50 flex h-6 w-full cursor-default items-center justify-center from-50% from-popover to-transparent'

/**
 * The minimum height for three options is 3 * 28 + 7 = 91px, just below the 94px of the list
 * itself; from nine options on, the cap of 240px applies. Only direct children are counted, and a
 * fragment counts as one, so options should be passed directly or as an array.
 */
export function SelectPopup(props: SelectPopupProps) {
  // Side and align matter when the list stands beside the trigger; lying over it, the list is
  // placed by the chosen item.
  const { side = 'bottom', align = 'start', sideOffset = 4, alignOffset = 0, ...others } = props
  const { anchor, alignItemWithTrigger = true, className, children, ...popup } = others
  return (
    <Headless.Portal>
      <Headless.Positioner
        data-slot="select-positioner"
        className="z-50 select-none"
        // With less room than this over its trigger, the list opens beside it: a short one is never
        // cut. It must stay below the list's own height, 28 px an option and 10 px around them.
        style={{ minHeight: Math.min(Children.toArray(children).length * 28 + 7, 240) }}
        side={side}
        align={align}
        sideOffset={sideOffset}
        alignOffset={alignOffset}
        anchor={anchor}
        alignItemWithTrigger={alignItemWithTrigger}
      >
        <Headless.Popup
          data-slot="select-popup"
          className={`${POPUP_SURFACE} relative min-w-(--anchor-width) rounded-lg shadow-lg`}
          {...popup}
        >
          <Headless.ScrollUpArrow
            data-slot="select-scroll-up-arrow"
            className={`${SCROLL_STRIP} top-0 rounded-t-lg bg-linear-to-b`}
          >
            <ChevronUp className="size-4" />
          </Headless.ScrollUpArrow>
          <Headless.List
            data-slot="select-list"
            // Keeps the option that the keyboard reaches clear of the strips.
            className={cn('max-h-(--available-height) scroll-py-6 overflow-y-auto p-1', className)}
          >
            {children}
          </Headless.List>
          <Headless.ScrollDownArrow
            data-slot="select-scroll-down-arrow"
            className={`${SCROLL_STRIP} bottom-0 rounded-b-lg bg-linear-to-t`}
          >
            <ChevronDown className="size-4" />
          </Headless.ScrollDownArrow>
        </Headless.Popup>
      </Headless.Positioner>
    </Headless.Portal>
  )
}

/**
 * The first column is 16px wide to fit the `size-4` tick.
 */
const Item = styled(
  Headless.Item,
  'select-item',
  'disabled-look grid min-h-8 cursor-default select-none grid-cols-[16px_1fr] items-center gap-2 rounded-sm py-1 ps-2 pe-4 text-base outline-none data-highlighted:bg-accent data-highlighted:text-accent-foreground sm:min-h-7 sm:text-sm',
)

/**
 * The text names its column because an option that isn't chosen has no tick, and the text would
 * otherwise slide into the narrow first column. The tick stays outside `ItemText`, so it is no
 * part of the option's text.
 */
export const SelectItem = ({ children, ...props }: ComponentProps<typeof Item>) => (
  <Item {...props}>
    <Headless.ItemIndicator className="col-start-1">
      <Check className="size-4" />
    </Headless.ItemIndicator>
    <Headless.ItemText className="col-start-2 min-w-0">{children}</Headless.ItemText>
  </Item>
)

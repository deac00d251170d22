/*
 * Builds menus from headless parts: a popup placed beside its anchor and the rows that go inside.
 * Plain, checkbox and radio rows start from one class string, so they agree in height and
 * highlight. Insets and the destructive look reach the CSS as data attributes, while the two
 * checkbox variants have different markup.
 */
import { Menu as Headless } from '@base-ui/react/menu'
import { Check } from 'lucide-react'
import type { ComponentProps } from 'react'
import { cn } from '../cn'
import { type PartProps, styled } from '../styled'
import { type Placement, POPUP_SURFACE } from './popup'

export const Menu = Headless.Root
export const MenuTrigger = styled(Headless.Trigger, 'menu-trigger', '')
export const MenuGroup = styled(Headless.Group, 'menu-group', '')
export const MenuRadioGroup = styled(Headless.RadioGroup, 'menu-radio-group', '')
export const MenuSeparator = styled(
  Headless.Separator,
  'menu-separator',
  'mx-2 my-1 h-px bg-border',
)

type MenuPopupProps = PartProps<typeof Headless.Popup> & Placement

/**
 * Splits its props: placement goes to the positioner, the children into an inner box, the rest to
 * the popup. The inner box does the scrolling, limited to the available height. `min-w-32` applies
 * only while `className` sets no width: "w-56" or "min-w-48" switches it off, but "shadow-lg" does
 * not, as its w follows a letter.
 */
export function MenuPopup(props: MenuPopupProps) {
  // `alignOffset` has no default here, so the headless positioner decides when it is left out.
  const { side = 'bottom', align = 'center', sideOffset = 4, alignOffset, ...others } = props
  const { anchor, className, children, ...popup } = others
  return (
    <Headless.Portal>
      <Headless.Positioner
        data-slot="menu-positioner"
        className="z-50 max-w-(--available-width)"
        side={side}
        align={align}
        sideOffset={sideOffset}
        alignOffset={alignOffset}
        anchor={anchor}
      >
        <Headless.Popup
          data-slot="menu-popup"
          className={cn(
            POPUP_SURFACE,
            'relative flex origin-(--transform-origin) rounded-lg shadow-lg transition-[scale,opacity] data-starting-style:scale-98 data-starting-style:opacity-0 data-ending-style:transition-none',
            !/\bw-/.test(className ?? '') && 'min-w-32',
            className,
          )}
          {...popup}
        >
          <div className="max-h-(--available-height) w-full overflow-y-auto p-1">{children}</div>
        </Headless.Popup>
      </Headless.Positioner>
    </Headless.Portal>
  )
}

/**
 * Sets neither flex nor grid; each kind of row adds its own. Under an element with `data-side`
 * "none", a row is at least 20px wider than the anchor.
 */
const ITEM =
  'disabled-look control-icons min-h-8 cursor-default select-none items-center rounded-sm py-1 ps-2 text-base text-foreground outline-none data-highlighted:bg-accent data-highlighted:text-accent-foreground sm:min-h-7 sm:text-sm in-data-[side=none]:min-w-[calc(var(--anchor-width)+20px)]'

const Item = styled(
  Headless.Item,
  'menu-item',
  `${ITEM} flex gap-2 pe-2 data-[variant=destructive]:text-destructive-foreground data-inset:ps-8`,
)

/**
 * The `data-inset:` classes ask only whether the attribute exists. So a false `inset` has to
 * become undefined: React would write false out as "false", and the row would still be indented.
 */
export const MenuItem = ({
  inset,
  variant = 'default',
  ...props
}: ComponentProps<typeof Item> & { inset?: boolean; variant?: 'default' | 'destructive' }) => (
  <Item data-inset={inset ? '' : undefined} data-variant={variant} {...props} />
)

/**
 * The 12px column fits the `size-3` tick. Tick and text both name their column, so the text stays
 * in place while the tick is not there.
 */
const TICKED = `${ITEM} grid grid-cols-[12px_1fr] gap-2 pe-4`

/**
 * Takes the bare row classes rather than the ticked ones, because the switch needs other columns.
 */
const CheckboxItem = styled(Headless.CheckboxItem, 'menu-checkbox-item', ITEM)

/**
 * The default shows a tick in front; the switch puts its track after the text. `keepMounted` is
 * needed there, since the track must be visible when unchecked too. With a 16px thumb the track is
 * 30px wide, 28px inside its padding; checked, the thumb moves by 12px and ends exactly at 28px.
 */
export const MenuCheckboxItem = ({
  variant = 'default',
  children,
  className,
  ...props
}: ComponentProps<typeof CheckboxItem> & { variant?: 'default' | 'switch' }) =>
  variant === 'default' ? (
    <CheckboxItem className={cn(TICKED, className)} {...props}>
      <Headless.CheckboxItemIndicator className="col-start-1">
        <Check className="size-3" strokeWidth={3} />
      </Headless.CheckboxItemIndicator>
      <span className="col-start-2">{children}</span>
    </CheckboxItem>
  ) : (
    <CheckboxItem className={cn('grid grid-cols-[1fr_auto] gap-4 pe-1.5', className)} {...props}>
      <span>{children}</span>
      <Headless.CheckboxItemIndicator
        keepMounted
        className="group/switch inline-flex h-[calc(var(--thumb)+2px)] w-[calc(var(--thumb)*2-2px)] items-center rounded-full p-px transition-colors duration-200 [--thumb:16px] data-checked:bg-primary data-unchecked:bg-input sm:[--thumb:12px]"
      >
        <span className="h-full w-(--thumb) rounded-full bg-background shadow-sm transition-[translate,width] in-[[data-slot=menu-checkbox-item]:active]:w-[110%] group-data-checked/switch:translate-x-[calc(var(--thumb)-4px)]" />
      </Headless.CheckboxItemIndicator>
    </CheckboxItem>
  )

const RadioItem = styled(Headless.RadioItem, 'menu-radio-item', TICKED)

export const MenuRadioItem = ({ children, ...props }: ComponentProps<typeof RadioItem>) => (
  <RadioItem {...props}>
    <Headless.RadioItemIndicator className="col-start-1">
      <Check className="size-3" strokeWidth={3} />
    </Headless.RadioItemIndicator>
    <span className="col-start-2">{children}</span>
  </RadioItem>
)

const GroupLabel = styled(
  Headless.GroupLabel,
  'menu-label',
  'px-2 py-1.5 font-medium text-muted-foreground text-xs data-inset:ps-9 sm:data-inset:ps-8',
)

export const MenuLabel = ({
  inset,
  ...props
}: ComponentProps<typeof GroupLabel> & { inset?: boolean }) => (
  <GroupLabel data-inset={inset ? '' : undefined} {...props} />
)

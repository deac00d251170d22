/*
 * Opens a floating box in three layers: the positioner places it, the popup draws its surface, and
 * the viewport pads, clips and scrolls the content. `PopoverPopup` deals its props out to these
 * layers, with whatever it doesn't name going to the popup.
 */
import { Popover as Headless } from '@base-ui/react/popover'
import { cn } from '../cn'
import { type PartProps, styled } from '../styled'
import { CONTENT_SWAP, type Placement, POPUP_SURFACE, POSITIONER } from './popup'

export const Popover = Headless.Root
export const PopoverTrigger = styled(Headless.Trigger, 'popover-trigger', '')

type PopoverPopupProps = PartProps<typeof Headless.Popup> &
  Placement & {
    /** As small as a tooltip, for a short text. */
    tooltipStyle?: boolean
  }

/**
 * Width and height follow CSS variables, with auto as the fallback, so a change of size can be
 * animated. Scrolling is off during such a transition and the content is merely clipped. With
 * `tooltipStyle` the content never gets the scrolling class, and its side padding is 8px instead
 * of 16px.
 */
export function PopoverPopup(props: PopoverPopupProps) {
  const { side = 'bottom', align = 'center', sideOffset = 4, alignOffset = 0, ...others } = props
  // `tooltipStyle` only picks classes, so it is kept from the popup's props.
  const { anchor, tooltipStyle, className, children, ...popup } = others
  return (
    <Headless.Portal>
      <Headless.Positioner
        data-slot="popover-positioner"
        className={POSITIONER}
        side={side}
        align={align}
        sideOffset={sideOffset}
        alignOffset={alignOffset}
        anchor={anchor}
      >
        <Headless.Popup
          data-slot="popover-popup"
          className={cn(
            POPUP_SURFACE,
            'relative flex h-(--popup-height,auto) w-(--popup-width,auto) origin-(--transform-origin) rounded-lg shadow-lg transition-[width,height,scale,opacity] has-data-[slot=calendar]:rounded-xl data-starting-style:scale-98 data-starting-style:opacity-0 data-ending-style:transition-none',
            tooltipStyle && 'w-fit text-balance rounded-md text-xs shadow-md',
            className,
          )}
          {...popup}
        >
          <Headless.Viewport
            data-slot="popover-viewport"
            className={cn(
              CONTENT_SWAP,
              'relative size-full max-h-(--available-height) overflow-clip p-(--viewport-padding) [--viewport-padding:16px] has-data-[slot=calendar]:[--viewport-padding:8px]',
              tooltipStyle
                ? 'py-1 [--viewport-padding:8px]'
                : 'not-data-transitioning:overflow-y-auto',
            )}
          >
            {children}
          </Headless.Viewport>
        </Headless.Popup>
      </Headless.Positioner>
    </Headless.Portal>
  )
}

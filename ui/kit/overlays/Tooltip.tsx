/*
 * Shows a short text beside its trigger, with the tooltip parts of Base UI. TooltipPopup draws
 * portal, positioner, popup and viewport together, so a caller adds only the trigger and the
 * content. Its props part ways: those of the placement go to the positioner, the others to the
 * popup.
 */
import { Tooltip as Headless } from '@base-ui/react/tooltip'
import { cn } from '../cn'
import { type PartProps, styled } from '../styled'
import { CONTENT_SWAP, type Placement, POPUP_SURFACE, POSITIONER } from './popup'

export const TooltipProvider = Headless.Provider
export const Tooltip = Headless.Root
/**
 * Adds the slot name and no classes: the look is up to the caller.
 */
export const TooltipTrigger = styled(Headless.Trigger, 'tooltip-trigger', '')

type TooltipPopupProps = PartProps<typeof Headless.Popup> & Placement

/**
 * The viewport sets `--viewport-padding`, which CONTENT_SWAP reads: in a popup 200 px wide, old
 * and new content are 200 - 2 * 8 = 184 px wide.
 */
export function TooltipPopup(props: TooltipPopupProps) {
  const { side = 'top', align = 'center', sideOffset = 4, alignOffset, ...others } = props
  const { anchor, className, children, ...popup } = others
  return (
    <Headless.Portal>
      <Headless.Positioner
        data-slot="tooltip-positioner"
        className={POSITIONER}
        side={side}
        align={align}
        sideOffset={sideOffset}
        alignOffset={alignOffset}
        anchor={anchor}
      >
        <Headless.Popup
          data-slot="tooltip-popup"
          className={cn(
            POPUP_SURFACE,
            'relative flex h-(--popup-height,auto) w-(--popup-width,auto) origin-(--transform-origin) text-balance rounded-md text-xs shadow-md transition-[width,height,scale,opacity] data-ending-style:scale-98 data-starting-style:scale-98 data-ending-style:opacity-0 data-starting-style:opacity-0 data-instant:transition-none',
            className,
          )}
          {...popup}
        >
          <Headless.Viewport
            data-slot="tooltip-viewport"
            className={cn(
              CONTENT_SWAP,
              'relative size-full overflow-clip px-(--viewport-padding) py-1 [--viewport-padding:8px] **:data-previous:truncate',
            )}
          >
            {children}
          </Headless.Viewport>
        </Headless.Popup>
      </Headless.Positioner>
    </Headless.Portal>
  )
}

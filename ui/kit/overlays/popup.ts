import type { Popover } from '@base-ui/react/popover'

/** Where a popup stands beside its anchor. */
export type Placement = Pick<
  Popover.Positioner.Props,
  'side' | 'align' | 'sideOffset' | 'alignOffset' | 'anchor'
>

/** Slides when the headless kit moves the popup, unless the kit says that the move is instant. */
export const POSITIONER =
  'z-50 h-(--positioner-height) w-(--positioner-width) max-w-(--available-width) transition-[top,left,right,bottom,transform] data-instant:transition-none'

export const POPUP_SURFACE = 'highlight border bg-popover text-popover-foreground outline-none'

/** While the content is exchanged, the old one fades out and the new one in, at the new width. */
export const CONTENT_SWAP =
  '**:data-current:w-[calc(var(--popup-width)-2*var(--viewport-padding))] **:data-previous:w-[calc(var(--popup-width)-2*var(--viewport-padding))] **:data-current:opacity-100 **:data-previous:opacity-100 **:data-current:transition-opacity **:data-previous:transition-opacity **:data-current:data-starting-style:opacity-0 **:data-previous:data-ending-style:opacity-0'

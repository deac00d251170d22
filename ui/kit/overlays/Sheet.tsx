/*
 * Builds a panel at one edge of the window from the dialog parts of Base UI. SheetPopup is the
 * assembled form: it draws portal, backdrop, viewport and popup, so inside Sheet a caller gives it
 * only the content. The side picks two class lists that belong together: one places the popup in
 * the viewport's flex row, the other sets its border and the way it slides.
 */
import { Dialog as Headless } from '@base-ui/react/dialog'
import type { ComponentProps } from 'react'
import { cn } from '../cn'
import { type PartProps, styled, styledBlock } from '../styled'
import { ModalBackdrop, ModalClose, modalDescription, modalTitleBesideClose } from './modal'

type Side = 'left' | 'right' | 'top' | 'bottom'
type Variant = 'default' | 'inset'

/** A panel that slides in from one edge of the window. */
export const Sheet = Headless.Root

/**
 * The slot name given here wins over `dialog-backdrop`, as ModalBackdrop spreads its props after
 * its own name.
 */
export const SheetBackdrop = (props: ComponentProps<typeof ModalBackdrop>) => (
  <ModalBackdrop data-slot="sheet-backdrop" {...props} />
)

// 3 rem of the page stay in view beside the sheet.
const VIEWPORT_OF: Record<Side, string> = {
  left: 'justify-start pe-12',
  right: 'justify-end ps-12',
  top: 'items-start pb-12',
  bottom: 'items-end pt-12',
}

/**
 * The starting and the ending shift are equal, so the sheet leaves the way it came. It moves only
 * 2 rem; the fade in SheetPopup covers the rest. `max-h-full` measures the viewport without its
 * padding, so long content can't take the strip of page.
 */
const POPUP_OF: Record<Side, string> = {
  left: 'max-w-md border-r data-ending-style:-translate-x-8 data-starting-style:-translate-x-8',
  right: 'max-w-md border-l data-ending-style:translate-x-8 data-starting-style:translate-x-8',
  top: 'max-h-full border-b data-ending-style:-translate-y-8 data-starting-style:-translate-y-8',
  bottom: 'max-h-full border-t data-ending-style:translate-y-8 data-starting-style:translate-y-8',
}

type SheetViewportProps = PartProps<typeof Headless.Viewport> & {
  side: Side
  variant?: Variant
}

export const SheetViewport = ({ side, variant, ...props }: SheetViewportProps) => (
  <Headless.Viewport
    data-slot="sheet-viewport"
    className={cn('fixed inset-0 z-50 flex', VIEWPORT_OF[side], variant === 'inset' && 'sm:p-4')}
    {...props}
  />
)

type SheetPopupProps = PartProps<typeof Headless.Popup> & {
  side?: Side
  /** `inset` floats within the window, from 640 px on. */
  variant?: Variant
  showCloseButton?: boolean
  /**
   * Spread last in ModalClose, so these can replace its label, classes and look. Without the close
   * button they have no effect.
   */
  closeProps?: ComponentProps<typeof Headless.Close>
}

export function SheetPopup(props: SheetPopupProps) {
  const { side = 'right', variant = 'default', showCloseButton = true, ...others } = props
  // `className` must not stay in `popup`: that is spread after the merged classes and would
  // replace them.
  const { closeProps, className, children, ...popup } = others
  return (
    <Headless.Portal>
      <SheetBackdrop />
      <SheetViewport side={side} variant={variant}>
        <Headless.Popup
          data-slot="sheet-popup"
          className={cn(
            'relative flex w-full flex-col bg-popover text-popover-foreground shadow-lg outline-none transition-[opacity,translate] duration-200 ease-in-out data-ending-style:opacity-0 data-starting-style:opacity-0',
            POPUP_OF[side],
            variant === 'inset' && 'sm:rounded-2xl sm:border',
            className,
          )}
          {...popup}
        >
          {children}
          {showCloseButton && <ModalClose {...closeProps} />}
        </Headless.Popup>
      </SheetViewport>
    </Headless.Portal>
  )
}

export const SheetHeader = styledBlock('sheet-header', 'flex flex-col gap-2 p-6')
/**
 * Base UI names the dialog by this part and describes it by the next one, for screen readers.
 */
export const SheetTitle = styled(Headless.Title, 'sheet-title', modalTitleBesideClose)
export const SheetDescription = styled(Headless.Description, 'sheet-description', modalDescription)

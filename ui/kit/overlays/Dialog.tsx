/*
 * Assembles a dialog from headless parts and the shared modal pieces. Header, panel and footer fit
 * their padding to each other through CSS alone: each asks with `:has()` whether the popup also
 * contains its neighbour. These selectors depend on the `data-slot` names of the popup and its
 * parts, so a renamed slot would lose the spacing without any error.
 */
import { Dialog as Headless } from '@base-ui/react/dialog'
import type { useRender } from '@base-ui/react/use-render'
import type { ComponentProps } from 'react'
import { ScrollArea } from '../content/ScrollArea'
import { styled, styledBlock, useStyled } from '../styled'
import {
  ModalBackdrop,
  ModalClose,
  ModalPopup,
  type ModalPopupProps,
  ModalViewport,
  modalDescription,
  modalFooter,
  modalTitleBesideClose,
} from './modal'

export const Dialog = Headless.Root
export const DialogTrigger = styled(Headless.Trigger, 'dialog-trigger', '')
export const DialogClose = styled(Headless.Close, 'dialog-close', '')
export const DialogBackdrop = ModalBackdrop
export const DialogViewport = ModalViewport

type DialogPopupProps = ModalPopupProps & {
  showCloseButton?: boolean
  closeProps?: ComponentProps<typeof Headless.Close>
}

/**
 * The close button follows the children in the markup. `closeProps` has no effect when
 * `showCloseButton` is false.
 */
export const DialogPopup = ({
  showCloseButton = true,
  closeProps,
  children,
  ...props
}: DialogPopupProps) => (
  <ModalPopup slot="dialog" {...props}>
    {children}
    {showCloseButton && <ModalClose {...closeProps} />}
  </ModalPopup>
)

/**
 * With a panel in the same popup the bottom padding becomes `pb-3`, because the panel brings
 * padding of its own.
 */
export const DialogHeader = styledBlock(
  'dialog-header',
  'flex flex-col gap-2 p-6 in-[[data-slot=dialog-popup]:has([data-slot=dialog-panel])]:pb-3 max-sm:pb-4',
)

export const DialogTitle = styled(Headless.Title, 'dialog-title', modalTitleBesideClose)

export const DialogDescription = styled(
  Headless.Description,
  'dialog-description',
  modalDescription,
)

/** The body: it scrolls when the window is too low for it. As a grid, it has a column that no name widens. */
export function DialogPanel({
  scrollFade = true,
  ...props
}: useRender.ComponentProps<'div'> & { scrollFade?: boolean }) {
  // `min-h-0` lets the area become lower than its content, which scrolling needs. The inner
  // element tightens its top below a header, and its bottom above a footer only if that footer has
  // no `border-t`. `useStyled` stands inside the markup but still runs on each render, as a hook
  // must.
  return (
    <ScrollArea scrollFade={scrollFade} className="flex h-auto min-h-0 flex-1 flex-col">
      {useStyled(
        'div',
        'dialog-panel',
        'grid-cols-1 p-6 in-[[data-slot=dialog-popup]:has([data-slot=dialog-header])]:pt-1 in-[[data-slot=dialog-popup]:has([data-slot=dialog-footer]:not(.border-t))]:pb-1',
        props,
      )}
    </ScrollArea>
  )
}

/** Says why a dialog has nothing to show, above the way on. */
export const DialogNotice = styledBlock(
  'dialog-notice',
  'flex flex-col items-center gap-4 text-balance py-8 text-center text-muted-foreground text-sm',
)

export const DialogFooter = ({
  variant = 'default',
  ...props
}: useRender.ComponentProps<'div'> & { variant?: 'default' | 'bare' }) =>
  useStyled(
    'div',
    'dialog-footer',
    modalFooter(
      variant,
      'pt-4 pb-6 in-[[data-slot=dialog-popup]:has([data-slot=dialog-panel])]:pt-3',
    ),
    props,
  )

/*
 * Builds the parts of an alert dialog from headless ones, giving each a slot name and its classes.
 * Popup, title, description and footer take their look from the shared modal pieces, so a change
 * there shows here too.
 */
import { AlertDialog as Headless } from '@base-ui/react/alert-dialog'
import type { useRender } from '@base-ui/react/use-render'
import { styled, styledBlock, useStyled } from '../styled'
import {
  ModalPopup,
  type ModalPopupProps,
  modalDescription,
  modalFooter,
  modalTitle,
} from './modal'

export const AlertDialog = Headless.Root
export const AlertDialogTrigger = styled(Headless.Trigger, 'alert-dialog-trigger', '')

export const AlertDialogPopup = (props: ModalPopupProps) => (
  <ModalPopup slot="alert-dialog" {...props} />
)

export const AlertDialogHeader = styledBlock(
  'alert-dialog-header',
  'flex flex-col gap-2 p-6 max-sm:pb-4 max-sm:text-center',
)

export const AlertDialogTitle = styled(Headless.Title, 'alert-dialog-title', modalTitle)

export const AlertDialogDescription = styled(
  Headless.Description,
  'alert-dialog-description',
  modalDescription,
)

/**
 * `variant` is taken out of the props because it only picks classes; left in, it would be handed
 * on with the props of the div.
 */
export const AlertDialogFooter = ({
  variant = 'default',
  ...props
}: useRender.ComponentProps<'div'> & { variant?: 'default' | 'bare' }) =>
  useStyled('div', 'alert-dialog-footer', modalFooter(variant, 'pb-6'), props)

export const AlertDialogClose = styled(Headless.Close, 'alert-dialog-close', '')

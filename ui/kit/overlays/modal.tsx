import { Dialog as Headless } from '@base-ui/react/dialog'
import { X } from 'lucide-react'
import { type ComponentProps, type ReactNode, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../cn'
import { Button } from '../controls/Button'
import { focusScreen } from '../focusScreen'
import { type PartProps, styled } from '../styled'

export const ModalBackdrop = styled(
  Headless.Backdrop,
  'dialog-backdrop',
  'fixed inset-0 z-50 bg-black/32 backdrop-blur-xs transition-opacity duration-200 data-ending-style:opacity-0 data-starting-style:opacity-0',
)

/** Places the popup: a quarter of the free height above it, three quarters below. */
export const ModalViewport = styled(
  Headless.Viewport,
  'dialog-viewport',
  'fixed inset-0 z-50 grid grid-rows-[1fr_auto_3fr] justify-items-center p-4',
)

export type ModalPopupProps = PartProps<typeof Headless.Popup> & {
  /** Below 640 px the popup is a sheet at the window's lower edge. */
  bottomStickOnMobile?: boolean
  viewportClassName?: string
  children?: ReactNode
}

const SHEET =
  'max-sm:origin-bottom max-sm:rounded-none max-sm:border-x-0 max-sm:border-b-0 max-sm:shadow-none max-sm:inset-shadow-none max-sm:data-ending-style:translate-y-4 max-sm:data-starting-style:translate-y-4 max-sm:max-h-[calc(100dvh-48px)] max-sm:max-w-none'

/** The popup of every dialog, with what lies under it. `slot` is the family's name. */
export function ModalPopup(props: ModalPopupProps & { slot: string }) {
  const { slot, bottomStickOnMobile = true, viewportClassName, className, ...popup } = props
  return (
    <Headless.Portal>
      <ModalBackdrop data-slot={`${slot}-backdrop`} />
      <ModalViewport
        data-slot={`${slot}-viewport`}
        className={cn(
          bottomStickOnMobile && 'max-sm:grid-rows-[1fr_auto] max-sm:p-0 max-sm:pt-12',
          viewportClassName,
        )}
      >
        <Headless.Popup
          data-slot={`${slot}-popup`}
          className={cn(
            // A dialog on top of this one hides it.
            'highlight relative row-start-2 flex max-h-[calc(100dvh-32px)] min-h-0 w-full min-w-0 max-w-lg flex-col rounded-2xl border bg-popover text-popover-foreground opacity-[calc(1-var(--nested-dialogs))] shadow-lg outline-none transition-[scale,opacity,translate] duration-200 ease-in-out data-ending-style:opacity-0 data-starting-style:opacity-0 sm:scale-[calc(1-0.1*var(--nested-dialogs))] sm:data-ending-style:scale-98 sm:data-starting-style:scale-98',
            bottomStickOnMobile && SHEET,
            className,
          )}
          {...popup}
        />
      </ModalViewport>
      <FocusWithoutOpener />
    </Headless.Portal>
  )
}

/**
 * The button that a closed dialog returns the focus to may be gone with what was deleted in it. And what Tab doesn't
 * lead to, such as a whole editor, would give the focus to its first button.
 */
function FocusWithoutOpener() {
  const [opener] = useState(() => document.activeElement)
  useEffect(
    () => () => {
      const hasMovedOn = opener?.contains(document.activeElement)
      // After the headless kit has tried.
      queueMicrotask(() => {
        const isLost = document.activeElement === document.body
        // What is in the dialog may have taken the focus before the kit looked where it was.
        if (isLost && opener instanceof HTMLElement) opener.focus({ preventScroll: true })
        const focused = document.activeElement
        if (focused === document.body) focusScreen({ preventScroll: true })
        else if (!hasMovedOn && opener instanceof HTMLElement && opener.contains(focused)) {
          opener.focus({ preventScroll: true })
        }
      })
    },
    [opener],
  )
  return null
}

export function ModalClose(props: ComponentProps<typeof Headless.Close>) {
  const { t } = useTranslation()
  return (
    <Headless.Close
      aria-label={t('windowControls.close')}
      className="absolute end-2 top-2"
      render={<Button variant="ghost" size="icon" />}
      {...props}
    >
      <X />
    </Headless.Close>
  )
}

export const modalTitle = 'title-lines font-heading font-semibold text-xl'
/** Its lines end before the button that closes. */
export const modalTitleBesideClose = `${modalTitle} pe-4`
export const modalDescription = 'wrap-anywhere text-muted-foreground text-sm'

/** The buttons of a dialog: side by side while they fit, and on a narrow window the last one on top. */
export const modalFooter = (variant: 'default' | 'bare', bare: string) =>
  cn(
    'flex flex-col-reverse gap-2 px-6 sm:flex-row sm:flex-wrap sm:justify-end sm:rounded-b-[calc(var(--radius-2xl)-1px)]',
    variant === 'default' ? 'border-t bg-muted/72 py-4' : bare,
  )

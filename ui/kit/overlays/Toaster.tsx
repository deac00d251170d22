import type { CSSProperties } from 'react'
import { createPortal } from 'react-dom'
import { useTranslation } from 'react-i18next'
import { Toaster as Sonner } from 'sonner'
import { cn } from '../cn'
import { buttonVariants } from '../controls/Button'

/** Shows what `toast` of sonner is given, above every dialog. One for the whole page. */
export function Toaster() {
  const { t } = useTranslation()
  return createPortal(
    <Sonner
      position="top-center" // the buttons of a dialog are below
      offset={{ top: 'var(--below-header)' }} // where the name of the project is
      style={{ '--width': '480px' } as CSSProperties} // most fit between the header and the first title
      containerAriaLabel={t('nav.notifications')}
      toastOptions={{
        unstyled: true,
        closeButtonAriaLabel: t('common.close'),
        classNames: {
          toast:
            'highlight flex w-(--width) items-center gap-2 rounded-xl border border-input bg-popover p-4 font-sans text-popover-foreground text-sm shadow-lg data-[expanded=false]:data-[front=false]:*:opacity-0',
          icon: 'shrink-0',
          content: 'min-w-0 grow wrap-anywhere',
          title: 'font-medium',
          description: 'text-muted-foreground',
          actionButton: buttonVariants({ variant: 'outline', size: 'sm' }),
          cancelButton: buttonVariants({ variant: 'ghost', size: 'sm' }),
          closeButton: cn(buttonVariants({ variant: 'ghost', size: 'icon-sm' }), 'order-last'),
          success: '[&_[data-icon]]:text-success',
          error: '[&_[data-icon]]:text-destructive',
        },
      }}
    />,
    document.body,
  )
}

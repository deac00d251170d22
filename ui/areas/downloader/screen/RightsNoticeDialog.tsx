/*
 * Asks for consent before a download and shows the folder it will go to. The dialog holds no state
 * but a reference to its agree button: the parent decides when it is open, and gets each choice
 * through a callback. Choosing another folder leaves it open, and the new path shows once the
 * parent passes it in.
 */
import { Folder } from 'lucide-react'
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { invokeShellOpenUrl } from '../../../client/ipcClient'
import { inBackground } from '../../../client/logging'
import { Button } from '../../../kit/controls/Button'
import {
  Dialog,
  DialogClose,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogPanel,
  DialogPopup,
  DialogTitle,
} from '../../../kit/overlays/Dialog'
import { API_BASE } from '../../../online/service'

/**
 * Leads straight to the section on prohibited uses, by its anchor on the terms page.
 */
const TERMS = `${API_BASE}/terms#prohibited-uses`

interface RightsNoticeDialogProps {
  open: boolean
  targetDir: string
  /**
   * Takes time, as the user has to pick a folder. The click handler doesn't wait for it but hands
   * the promise to inBackground.
   */
  onChooseDir(): Promise<void>
  /**
   * The dialog doesn't close itself on this, so the handler must also see to it that open becomes
   * false.
   */
  onAgree(): void
  onClose(): void
}

/** Before every download: whose videos these are, and where they go. */
export function RightsNoticeDialog(props: RightsNoticeDialogProps) {
  const { open, targetDir, onChooseDir, onAgree, onClose } = props
  const { t } = useTranslation()
  // Gives the dialog the element to focus when it opens, so that Enter agrees right away.
  const agree = useRef<HTMLButtonElement>(null)
  // Each change reported here is taken as closing, whatever value comes with it. That fits because
  // the dialog is opened only through the open prop.
  return (
    <Dialog open={open} onOpenChange={onClose}>
      <DialogPopup initialFocus={agree}>
        <DialogHeader>
          <DialogTitle>{t('tiktok.downloader.notice.title')}</DialogTitle>
          <DialogDescription>
            {t('tiktok.downloader.notice.body')}{' '}
            <button
              type="button"
              className="focus-ring rounded-sm underline underline-offset-4 hover:text-foreground"
              onClick={() => inBackground(invokeShellOpenUrl(TERMS))}
            >
              {t('tiktok.downloader.notice.learnMore')}
            </button>{' '}
            {t('tiktok.downloader.notice.bodyEnd')}
          </DialogDescription>
        </DialogHeader>
        <DialogPanel className="grid gap-2">
          <p className="font-medium text-sm">{t('tiktok.downloader.notice.saveTo')}</p>
          <div className="flex items-center gap-2 rounded-lg border p-2 ps-3 text-sm">
            <Folder aria-hidden className="size-4 shrink-0 text-muted-foreground" />
            <span className="wrap-anywhere min-w-0 grow">{targetDir}</span>
            <Button variant="outline" size="sm" onClick={() => inBackground(onChooseDir())}>
              {t('tiktok.downloader.notice.chooseDir')}
            </Button>
          </div>
        </DialogPanel>
        <DialogFooter>
          <DialogClose render={<Button variant="outline" />}>{t('common.cancel')}</DialogClose>
          <Button ref={agree} onClick={onAgree}>
            {t('tiktok.downloader.notice.agree')}
          </Button>
        </DialogFooter>
      </DialogPopup>
    </Dialog>
  )
}

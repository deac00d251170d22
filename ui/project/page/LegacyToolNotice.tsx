/*
 * Tells the user that a tool is about to close, with a banner that stays and a dialog that shows
 * until it is answered. Answers are kept by tool id in a set outside the component, so they
 * outlast its unmounting. Each way of closing the dialog goes through `dismiss`; `switchOver` also
 * navigates to the successor.
 */
import { useNavigate } from '@tanstack/react-router'
import { format } from 'date-fns'
import { Info } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertAction, AlertDescription } from '../../kit/content/Alert'
import { Button } from '../../kit/controls/Button'
import {
  Dialog,
  DialogClose,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogPopup,
  DialogTitle,
} from '../../kit/overlays/Dialog'
import type { ProjectTool } from '../tools'

/** The tools whose dialog the user has answered since the application started. */
const dismissedLegacyNotices = new Set<string>()

interface LegacyToolNoticeProps {
  tool: ProjectTool
  successor: ProjectTool
  projectId: string
  /**
   * In milliseconds since the epoch; shown as a day in the local time zone.
   */
  closesAt: number
}

export function LegacyToolNotice({ tool, successor, projectId, closesAt }: LegacyToolNoticeProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  // Read just once, on mounting. `LegacyToolGate` passes the tool's id as key, so that another
  // tool gets a fresh notice.
  const [isOpen, setOpen] = useState(() => !dismissedLegacyNotices.has(tool.id))
  // Serves as `onOpenChange` without looking at its argument, since the dialog starts open and can
  // only be closed.
  const dismiss = () => {
    dismissedLegacyNotices.add(tool.id)
    setOpen(false)
  }
  const switchOver = () => {
    dismiss()
    navigate({ to: successor.routeTo, params: { projectId } })
  }
  const names = {
    oldName: t(tool.nameKey),
    newName: t(successor.nameKey),
    date: format(closesAt, 'dd/MM/yyyy'),
  }
  return (
    <>
      <Alert variant="info" role="note" className="mb-6">
        <Info />
        <AlertDescription>{t('legacyTools.banner', names)}</AlertDescription>
        <AlertAction>
          <Button size="sm" variant="outline" onClick={switchOver}>
            {t('legacyTools.switch')}
          </Button>
        </AlertAction>
      </Alert>
      <Dialog open={isOpen} onOpenChange={dismiss}>
        <DialogPopup>
          <DialogHeader>
            <DialogTitle>{t('legacyTools.title', names)}</DialogTitle>
            <DialogDescription>{t('legacyTools.desc', names)}</DialogDescription>
          </DialogHeader>
          <DialogFooter>
            <DialogClose render={<Button variant="outline" />}>
              {t('legacyTools.keepOld')}
            </DialogClose>
            <Button onClick={switchOver}>{t('legacyTools.switchTo', names)}</Button>
          </DialogFooter>
        </DialogPopup>
      </Dialog>
    </>
  )
}

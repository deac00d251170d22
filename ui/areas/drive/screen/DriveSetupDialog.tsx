/*
 * Offers the automatic backup in a dialog and reports back once the user has answered in some way.
 * Offer reads the Drive status and shows one main button: it switches the backup on if an account
 * is usable, and starts connecting if not. Dismissing the dialog goes through close, which stores
 * a refusal, while switching on stores the consent and calls onAnswered itself.
 */
import { useQuery } from '@tanstack/react-query'
import { CircleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertDescription } from '../../../kit/content/Alert'
import { Button } from '../../../kit/controls/Button'
import { Spinner } from '../../../kit/controls/Spinner'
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
import { driveStatusQuery, useDriveTrial } from '../driveHooks'
import { isDriveAutoBackupChosen, setDriveAutoBackup } from '../work/autoBackup'
import { useDriveConnection } from '../work/useDriveConnection'

interface DriveSetupDialogProps {
  open: boolean
  /** Whatever the answer is. */
  onAnswered(): void
}

/** Asks whether what the application makes is to be backed up. */
export function DriveSetupDialog({ open, onAnswered }: DriveSetupDialogProps) {
  const { t } = useTranslation()
  const trial = useDriveTrial()
  // Runs on a dismissal, such as by the Later button. The refusal is stored only if no choice has
  // been made yet; without this check, closing the dialog would switch off a backup that had been
  // chosen earlier.
  const close = () => {
    if (!isDriveAutoBackupChosen()) setDriveAutoBackup(false)
    onAnswered()
  }
  return (
    <Dialog open={open} onOpenChange={close}>
      <DialogPopup>
        <DialogHeader>
          <DialogTitle>{t('projects.driveSetup.title', trial)}</DialogTitle>
          <DialogDescription>{t('projects.driveSetup.desc', trial)}</DialogDescription>
        </DialogHeader>
        <Offer onAnswered={onAnswered} />
      </DialogPopup>
    </Dialog>
  )
}

function Offer({ onAnswered }: Pick<DriveSetupDialogProps, 'onAnswered'>) {
  const { t } = useTranslation()
  const { data: drive } = useQuery(driveStatusQuery)
  const trial = useDriveTrial()
  // An account whose access has expired counts as not connected, and so does a status that is
  // still loading. Both lead to the connect button.
  const isConnected = drive?.connected && !drive.needsReconnect
  // The hook gets onAnswered too, because connecting is an answer that doesn't pass through
  // switchOn.
  const { underWay, problem, connect } = useDriveConnection(onAnswered)
  const isWaiting = underWay === 'connect'

  const body = isConnected ? 'projects.driveSetup.bodyConnected' : 'projects.driveSetup.body'
  const switchOn = () => {
    setDriveAutoBackup(true)
    onAnswered()
  }

  return (
    <>
      <DialogPanel className="grid gap-4 text-sm">
        <p>{t(trial.context ? 'drive.standIn' : body)}</p>
        {problem && (
          <Alert variant="error">
            <CircleAlert />
            <AlertDescription>{t(problem)}</AlertDescription>
          </Alert>
        )}
      </DialogPanel>
      <DialogFooter>
        <DialogClose render={<Button variant="outline" />}>
          {t('projects.driveSetup.later')}
        </DialogClose>
        {isConnected ? (
          <Button onClick={switchOn}>{t('projects.driveSetup.enable', trial)}</Button>
        ) : (
          <Button disabled={isWaiting} onClick={connect}>
            {isWaiting && <Spinner />}
            {t(isWaiting ? 'projects.driveSetup.waiting' : 'projects.driveSetup.connect', trial)}
          </Button>
        )}
      </DialogFooter>
    </>
  )
}

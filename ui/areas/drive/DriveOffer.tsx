/*
 * Shows a button that opens the setup dialog for backups, and hands over the given files once the
 * user has answered. The offer disappears when a choice has been made, or where the app has no
 * Google Drive screen.
 */
import { CloudUpload } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../kit/controls/Button'
import { useHasRoute } from '../../kit/layout/useHasRoute'
import { useDriveTrial } from './driveHooks'
import { DriveSetupDialog } from './screen/DriveSetupDialog'
import { autoBackupFiles, isDriveAutoBackupChosen } from './work/autoBackup'

/** Offers to back up what was made, beside these files, until the user has answered once. */
export function DriveOffer({ paths }: { paths: string[] }) {
  const { t } = useTranslation()
  const [isOpen, setOpen] = useState(false)
  const hasRoute = useHasRoute()
  const trial = useDriveTrial()
  // An open dialog outweighs both checks; otherwise a choice made within it would unmount it
  // before `onAnswered` runs.
  if (!isOpen && (isDriveAutoBackupChosen() || !hasRoute('/google-drive'))) return null

  // Runs after a refusal too. Closing causes the render in which the choice is read again and the
  // offer goes.
  function onAnswered() {
    setOpen(false)
    autoBackupFiles(paths)
  }
  return (
    <>
      <Button variant="outline" size="sm" onClick={() => setOpen(true)}>
        <CloudUpload />
        {t('projects.driveSetup.offer', trial)}
      </Button>
      <DriveSetupDialog open={isOpen} onAnswered={onAnswered} />
    </>
  )
}

/*
 * Starts an import from Google Drive and shows below the button how it goes. The import's state
 * comes from the caller, so this component only reads it and calls its `start`. While there is
 * progress, the button is disabled and its icon is a spinner.
 */
import { HardDriveDownload } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button, type ButtonProps } from '../../kit/controls/Button'
import { Spinner } from '../../kit/controls/Spinner'
import { DriveImportLine } from './DriveImportLine'
import type { DriveImport } from './useDriveImport'

interface DriveImportButtonProps extends ButtonProps {
  driveImport: DriveImport
}

/** Imports files that the user picks in Google Drive. */
export function DriveImportButton(props: DriveImportButtonProps) {
  // `disabled` is taken out of the rest because the rest is spread last on the button; left in, it
  // would replace the check that blocks a second start during an import.
  const { driveImport, disabled, children, ...button } = props
  const { t } = useTranslation()
  const { progress, failed, start } = driveImport
  const hint = t('settings.driveImportHint')
  return (
    <div className="flex flex-col">
      <Button
        variant="outline"
        title={hint}
        aria-label={hint}
        disabled={disabled || progress !== null}
        onClick={start}
        {...button}
      >
        {progress ? <Spinner /> : <HardDriveDownload />}
        {children ?? t('settings.driveImport')}
      </Button>
      <DriveImportLine progress={progress} failed={failed} className="not-empty:mt-1.5" />
    </div>
  )
}

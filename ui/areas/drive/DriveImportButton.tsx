import { HardDriveDownload } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button, type ButtonProps } from '../../kit/controls/Button'
import { Spinner } from '../../kit/controls/Spinner'
import { DriveImportLine } from './DriveImportLine'
import { useDriveImport } from './useDriveImport'

interface DriveImportButtonProps extends Omit<ButtonProps, 'onSelect'> {
  /** The MIME types that the user may pick. */
  accept: string[]
  /** Gets the downloaded files in the order of the pick. */
  onSelect(paths: string[]): void
}

/** Imports files that the user picks in Google Drive. */
export function DriveImportButton(props: DriveImportButtonProps) {
  const { accept, onSelect, disabled, children, ...button } = props
  const { t } = useTranslation()
  const { progress, failed, start } = useDriveImport(accept, onSelect)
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

/*
 * Binds a switch to the automatic backup setting: useDriveAutoBackup gives both its value and its
 * setter, and trial picks the wording of the description that assistive technology reads.
 */
import { useTranslation } from 'react-i18next'
import { Switch } from '../../../kit/controls/Switch'
import { useDriveAutoBackup, useDriveTrial } from '../driveHooks'

/** Stands beside the title that says what it switches. */
export function AutoBackupSwitch() {
  const { t } = useTranslation()
  const trial = useDriveTrial()
  const [isEnabled, setEnabled] = useDriveAutoBackup()
  return (
    <Switch
      checked={isEnabled}
      onCheckedChange={setEnabled}
      aria-label={t('settings.driveAutoBackup')}
      aria-description={t('settings.driveAutoBackupDesc', trial)}
    />
  )
}

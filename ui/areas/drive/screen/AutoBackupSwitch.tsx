import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { Checkbox } from '../../../kit/controls/Checkbox'
import { Label } from '../../../kit/controls/Label'
import { useDriveAutoBackup } from '../driveHooks'

export function AutoBackupSwitch() {
  const { t } = useTranslation()
  const [isEnabled, setEnabled] = useDriveAutoBackup()
  const descriptionId = useId()
  return (
    <Label className="items-start">
      <Checkbox checked={isEnabled} onCheckedChange={setEnabled} aria-describedby={descriptionId} />
      <span className="grid gap-1">
        {t('settings.driveAutoBackup')}
        <span id={descriptionId} className="font-normal text-muted-foreground text-xs">
          {t('settings.driveAutoBackupDesc')}
        </span>
      </span>
    </Label>
  )
}

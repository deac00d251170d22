import { useTranslation } from 'react-i18next'
import { FirstStep } from '../../../kit/brand/FirstStep'
import { useDriveAutoBackup, useDriveTrial } from '../driveHooks'
import type { DriveConnection } from '../work/useDriveConnection'
import { AutoBackupSwitch } from './AutoBackupSwitch'
import { ConnectButton, ConnectingNote } from './connecting'

/** For who has no Drive connected: what it is good for. */
export function ConnectDrive({ connection }: { connection: DriveConnection }) {
  const { t } = useTranslation()
  const trial = useDriveTrial()
  const [isBackingUp] = useDriveAutoBackup()
  return (
    <FirstStep>
      {(button) => (
        <>
          <div className="flex items-center gap-4">
            <h2 className="display-title text-2xl">{t('drive.backupTitle')}</h2>
            {/* A Drive may have been disconnected elsewhere, and the backup must still be one to switch off. */}
            {isBackingUp && <AutoBackupSwitch />}
          </div>
          <p className="my-3 max-w-md text-muted-foreground text-sm leading-normal">
            {t('drive.backupDesc', trial)}
          </p>
          <div className="flex flex-wrap items-center gap-3">
            <ConnectButton connection={connection} {...button} />
            <ConnectingNote connection={connection} />
          </div>
        </>
      )}
    </FirstStep>
  )
}

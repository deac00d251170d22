/*
 * Lays out the Drive page from the status query and the backup setting. An account known to be
 * missing gets the offer to connect; otherwise the page shows a placeholder or the account, and
 * next to it the backup switch. The history follows below when Drive is in use.
 */
import { useQuery } from '@tanstack/react-query'
import { Info } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertDescription } from '../../../kit/content/Alert'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { Section, SectionPair } from '../../../kit/content/Section'
import { Skeleton } from '../../../kit/content/Skeleton'
import { driveStatusQuery, useDriveAutoBackup, useDriveTrial } from '../driveHooks'
import { useDriveConnection } from '../work/useDriveConnection'
import { AutoBackupSwitch } from './AutoBackupSwitch'
import { ConnectDrive } from './ConnectDrive'
import { DriveAccount } from './DriveAccount'
import { DriveHistorySection } from './DriveHistorySection'

/** The user's Drive account, the automatic backup, and what has been backed up. */
export function GoogleDriveScreen() {
  const { t } = useTranslation()
  const drive = useQuery(driveStatusQuery)
  const trial = useDriveTrial()
  // Held here and passed down, so that waiting and problems outlive the change between
  // ConnectDrive and DriveAccount.
  const connection = useDriveConnection()
  const [isBackingUp] = useDriveAutoBackup()
  // A backup that is switched on counts even without an account or while the status is unknown, so
  // that its switch and its failed files stay within reach.
  const isInUse = drive.data?.connected || isBackingUp
  // The comparison with false is strict because data is undefined while loading or after a failed
  // first load, and neither means that no Drive is connected.
  return (
    <HeaderContent title={t('drive.title')} description={t('drive.subtitle', trial)} narrow>
      <div className="grid grid-cols-1 gap-4">
        {trial.context && (
          <Alert variant="info" role="note">
            <Info aria-hidden />
            <AlertDescription className="text-foreground">{t('drive.standIn')}</AlertDescription>
          </Alert>
        )}
        {drive.isLoadingError && (
          <LoadFailure query={drive}>{t('drive.accountLoadError')}</LoadFailure>
        )}
        {drive.data?.connected === false ? (
          <ConnectDrive connection={connection} />
        ) : (
          <SectionPair>
            {drive.isPending && <Skeleton aria-busy className="h-44 rounded-2xl" />}
            {drive.data && <DriveAccount drive={drive.data} connection={connection} />}
            {isInUse && (
              <Section
                title={t('drive.backupTitle')}
                description={t('settings.driveAutoBackupDesc', trial)}
                action={<AutoBackupSwitch />}
              />
            )}
          </SectionPair>
        )}
        {isInUse && <DriveHistorySection />}
      </div>
    </HeaderContent>
  )
}

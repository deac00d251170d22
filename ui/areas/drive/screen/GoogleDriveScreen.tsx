import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { Section } from '../../../kit/content/Section'
import { driveStatusQuery, useDriveAutoBackup } from '../driveHooks'
import { useDriveConnection } from '../work/useDriveConnection'
import { AutoBackupSwitch } from './AutoBackupSwitch'
import { DriveAccountControls } from './DriveAccountControls'
import { DriveHistorySection } from './DriveHistorySection'

/** The user's Drive account, the automatic backup, and what has been backed up. */
export function GoogleDriveScreen() {
  const { t } = useTranslation()
  const drive = useQuery(driveStatusQuery)
  const connection = useDriveConnection()
  const [isBackingUp] = useDriveAutoBackup()
  return (
    <HeaderContent title={t('drive.title')} description={t('drive.subtitle')} narrow>
      <Section title={t('drive.accountTitle')} description={t('drive.accountDesc')}>
        {drive.isLoadingError ? (
          <LoadFailure query={drive}>{t('drive.accountLoadError')}</LoadFailure>
        ) : (
          <DriveAccountControls drive={drive} connection={connection} />
        )}
      </Section>
      {/* A Drive may have been disconnected elsewhere, and the backup must still be one to switch off. */}
      {(drive.data?.connected || isBackingUp) && (
        <>
          <Section title={t('drive.backupTitle')} description={t('drive.backupDesc')}>
            <AutoBackupSwitch />
          </Section>
          <DriveHistorySection />
        </>
      )}
    </HeaderContent>
  )
}

/*
 * Fetches the recorded items, joins them with the live upload queue and passes both to
 * DriveHistory. The section's description follows the queue: it counts files while uploads are
 * active, and is a fixed text otherwise.
 */
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { freshQueryOptions } from '../../../client/queryClient'
import { Section } from '../../../kit/content/Section'
import { driveItemsQueryKey, useDriveTrial, useDriveUploadQueue } from '../driveHooks'
import { listDriveItems } from '../work/driveClient'
import { DriveHistory } from './DriveHistory'

export function DriveHistorySection() {
  const { t } = useTranslation()
  const trial = useDriveTrial()
  const { rows, summary } = useDriveUploadQueue()
  const items = useQuery({
    queryKey: driveItemsQueryKey,
    queryFn: listDriveItems,
    ...freshQueryOptions, // a file may have been backed up while another screen was open
  })
  // With three files queued, one of them done and one still uploading, the description reads 1/3.
  const { active, done, total } = summary
  return (
    <Section
      title={t('drive.historyTitle', trial)}
      description={
        active > 0
          ? t('drive.historyUploading', { done, total, ...trial })
          : t('drive.historyDesc', trial)
      }
    >
      <DriveHistory items={items} queue={rows} />
    </Section>
  )
}

import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { CutText } from '../../kit/content/CutText'
import { Badge } from '../../kit/controls/Badge'
import { driveStatusQuery, useDriveAutoBackup } from './driveHooks'

/** Says that new files go to Google Drive by themselves. */
export function DriveChip() {
  const { t } = useTranslation()
  const [autoBackup] = useDriveAutoBackup()
  const { data: drive } = useQuery({ ...driveStatusQuery, enabled: autoBackup })
  if (!autoBackup || !drive?.connected || drive.needsReconnect) return null
  return (
    <Badge variant="success" size="sm" className="min-w-0 shrink">
      <CutText>{t('drive.chipBackedUp')}</CutText>
    </Badge>
  )
}

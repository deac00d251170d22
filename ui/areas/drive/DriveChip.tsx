import { useTranslation } from 'react-i18next'
import { CutText } from '../../kit/content/CutText'
import { Badge } from '../../kit/controls/Badge'
import { useDriveTrial } from './driveHooks'
import { useProjectBackup } from './work/useProjectBackup'

interface OfProject {
  projectId: string
}

/** Says that the project is in Google Drive, and that new files go there by themselves. */
export function DriveChip({ projectId }: OfProject) {
  const { t } = useTranslation()
  const trial = useDriveTrial()
  if (useProjectBackup(projectId) !== 0) return null
  return (
    <Badge
      variant={trial.context ? 'info' : 'success'}
      size="sm"
      title={trial.context && t('drive.standIn')}
      className="min-w-0 shrink"
    >
      <CutText>{t('drive.chipBackedUp', trial)}</CutText>
    </Badge>
  )
}

/** Says that only new files go there, and how many are not in Google Drive. */
export function DriveOnlyHere({ projectId }: OfProject) {
  const { t } = useTranslation()
  const trial = useDriveTrial()
  const count = useProjectBackup(projectId)
  if (!count) return null
  return (
    <p className="px-2 pt-1.5 text-muted-foreground text-xs">
      {t('drive.onlyHere', { count, ...trial })}
    </p>
  )
}

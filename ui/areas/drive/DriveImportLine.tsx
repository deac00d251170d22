import type { TFunction } from 'i18next'
import { useTranslation } from 'react-i18next'
import { cn } from '../../kit/cn'
import { formatMegabytes } from '../../kit/format'
import type { DriveImportProgress } from './importFromDrive'
import type { DriveImport } from './useDriveImport'

type DriveImportLineProps = Pick<DriveImport, 'progress' | 'problem'> & { className?: string }

/** Says how an import goes on, or why it came to nothing. */
export function DriveImportLine({ progress, problem, className }: DriveImportLineProps) {
  const { t } = useTranslation()
  return (
    <p
      role="status"
      className={cn(
        'wrap-anywhere text-muted-foreground text-xs tabular-nums',
        problem && 'text-destructive-foreground',
        className,
      )}
    >
      {problem ? t(problem) : progress && progressText(t, progress)}
    </p>
  )
}

function progressText(t: TFunction, progress: DriveImportProgress): string {
  if (progress.kind === 'waiting') return t('settings.driveWaiting')
  if (progress.kind === 'resolving') return t('settings.driveResolving')
  const { name, index, total, received, size } = progress
  const counted = [received, ...(size === null ? [] : [size])].map(formatMegabytes).join(' / ')
  return t('settings.driveDownloading', { name, index, total, counted })
}

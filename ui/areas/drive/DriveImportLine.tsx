/*
 * Turns the state of an import into one line of text. A failure takes precedence over progress,
 * and with neither the line is empty. Progress has three kinds, of which only the download carries
 * a file name, a position and amounts.
 */
import type { TFunction } from 'i18next'
import { useTranslation } from 'react-i18next'
import { cn } from '../../kit/cn'
import { CutText } from '../../kit/content/CutText'
import { formatMegabytes } from '../../kit/format'
import type { DriveImport } from './useDriveImport'
import type { DriveImportProgress, MissingFile } from './work/importFromDrive'

type DriveImportLineProps = Pick<DriveImport, 'progress' | 'failed'> & { className?: string }

/** Says how an import goes on, or why it came to nothing. */
export function DriveImportLine({ progress, failed, className }: DriveImportLineProps) {
  const { t } = useTranslation()
  // Undefined when nothing failed, which is what the colour and the choice of content go by.
  const [firstFailed] = failed
  // The paragraph stays in the page even when empty, since screen readers announce changes within
  // a status region that is already there.
  return (
    <p
      role="status"
      className={cn(
        'wrap-anywhere text-muted-foreground text-xs tabular-nums',
        firstFailed && 'text-destructive-foreground',
        className,
      )}
    >
      {firstFailed ? (
        <Failure file={firstFailed} count={failed.length} />
      ) : (
        progress && progressText(t, progress)
      )}
    </p>
  )
}

function progressText(t: TFunction, progress: DriveImportProgress): string {
  if (progress.kind === 'waiting') return t('settings.driveWaiting')
  if (progress.kind === 'resolving') return t('settings.driveResolving')
  const { name, index, total, received, size } = progress
  // With 8 MB received of 40 MB both amounts are joined by a slash; a size of null leaves the
  // received amount alone.
  const counted = [received, ...(size === null ? [] : [size])].map(formatMegabytes).join(' / ')
  return t('settings.driveDownloading', { name, index, total, counted })
}

/** Of several files, the first one speaks for all. */
function Failure({ file: { name, problem }, count }: { file: MissingFile; count: number }) {
  const { t } = useTranslation()
  // Three failures, the first of them "a.mp4", give "a.mp4 (+2)". When the name is null this text
  // goes unused, and only the problem is shown.
  const names = count > 1 ? `${name} (+${count - 1})` : name
  return (
    <>
      {name !== null && (
        <CutText className="block">{t('settings.driveImportFailed', { names })}</CutText>
      )}
      {t(problem)}
    </>
  )
}

/*
 * Turns queued uploads and recorded items into table rows of the same shape. DriveQueueRow and
 * DriveItemRow each reduce their data to plain texts, and FileRow lays these out in four cells,
 * with an error in place of the status. Only queued files can be retried, by handing their path
 * back to autoBackupFiles.
 */
import type { TFunction } from 'i18next'
import { useTranslation } from 'react-i18next'
import type { DriveItem } from '../../../../common/drive'
import { FileName } from '../../../kit/content/FileName'
import { TableCell, TableRow } from '../../../kit/content/Table'
import { Button } from '../../../kit/controls/Button'
import { formatMegabytes } from '../../../kit/format'
import { formatTime } from '../../../kit/formatDate'
import { type DriveTrial, useDriveTrial } from '../driveHooks'
import { autoBackupFiles } from '../work/autoBackup'
import type { DriveUploadRow } from '../work/uploadQueue'

/** A file on its way to Drive. */
export function DriveQueueRow({ row }: { row: DriveUploadRow }) {
  const { t } = useTranslation()
  const trial = useDriveTrial()
  const { path, name, state, uploaded, total, errorKey } = row
  // Empty when the total is null or zero, which avoids a division by zero. Otherwise 524,288 of
  // 1,048,576 bytes gives " 50%", with the space that parts it from the status; more than the
  // total is held at 100.
  const percent = total ? ` ${Math.min(100, Math.round((uploaded / total) * 100))}%` : ''
  return (
    <FileRow
      name={name}
      size={total === null ? '-' : `${formatMegabytes(uploaded)} / ${formatMegabytes(total)}`}
      status={
        state === 'uploading' ? t('drive.queueUploading', trial) + percent : t('drive.queuePending')
      }
      error={state === 'failed' ? t(errorKey ?? 'drive.problem.unknown', trial) : null}
      onRetry={() => autoBackupFiles([path])}
      when="-"
    />
  )
}

/** A file that the service has recorded. */
export function DriveItemRow({ item }: { item: DriveItem }) {
  const { t } = useTranslation()
  const trial = useDriveTrial()
  const { file_name, size_bytes, status, error, created_at } = item
  // The service's own error text goes into the tooltip through details, and the cell shows a
  // translated word for the failure.
  return (
    <FileRow
      name={file_name}
      size={size_bytes === null ? '-' : formatMegabytes(size_bytes)}
      status={statusText(t, status, trial)}
      error={error === null ? null : t('drive.status.failed')}
      details={error}
      when={formatTime(created_at)}
    />
  )
}

/**
 * The statuses that have a translation. Each entry needs a matching key under drive.status.
 */
const STATUSES = ['uploaded', 'pending', 'failed'] as const

/**
 * The search narrows a plain string to one of the known statuses, so that the key can be
 * type-checked. A status outside the list, such as "archived", is shown untranslated.
 */
function statusText(t: TFunction, status: string, trial: DriveTrial): string {
  const known = STATUSES.find((known) => known === status)
  return known ? t(`drive.status.${known}`, trial) : status
}

interface FileRowProps {
  name: string
  size: string
  status: string
  /** Takes the place of the status. */
  error: string | null
  /** For who wants to know more than the error says. */
  details?: string | null
  onRetry?(): void
  when: string
}

/**
 * The tooltip falls back to the error itself when there are no details. Without onRetry a failed
 * row has no button.
 */
const FileRow = ({ name, size, status, error, details, onRetry, when }: FileRowProps) => (
  <TableRow>
    <TableCell>
      <FileName className="leading-5">{name}</FileName>
    </TableCell>
    <TableCell className="whitespace-normal text-muted-foreground tabular-nums leading-5">
      {size}
    </TableCell>
    <TableCell className="whitespace-normal tabular-nums leading-5">
      {error ? (
        <>
          <span title={details ?? error} className="wrap-anywhere text-destructive-foreground">
            {error}
          </span>
          {onRetry && <RetryButton name={name} onClick={onRetry} />}
        </>
      ) : (
        status
      )}
    </TableCell>
    <TableCell className="text-end text-muted-foreground tabular-nums">{when}</TableCell>
  </TableRow>
)

/**
 * The label adds the file name, because the visible text is the same in every failed row.
 */
function RetryButton({ name, onClick }: { name: string; onClick(): void }) {
  const { t } = useTranslation()
  return (
    <Button
      size="xs"
      variant="outline"
      className="mt-1.5 flex"
      aria-label={`${t('update.retry')}: ${name}`}
      onClick={onClick}
    >
      {t('update.retry')}
    </Button>
  )
}

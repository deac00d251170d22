import { useAtom } from '@xstate/store-react'
import { CircleCheck, CloudUpload, TriangleAlert, X } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../../kit/cn'
import { CutText } from '../../kit/content/CutText'
import { Button } from '../../kit/controls/Button'
import { Progress } from '../../kit/controls/Progress'
import { Link } from '../../kit/Link'
import { useHasRoute } from '../../kit/layout/useHasRoute'
import { retryFailedBackups } from './work/autoBackup'
import { type DriveUploadRow, summarizeDriveUploads, uploadQueue } from './work/uploadQueue'

/** Shows on every screen how the backups go on, and leads to their list. */
export function DriveUploadBadge() {
  const { t } = useTranslation()
  const hasRoute = useHasRoute()
  const queue = useAtom(uploadQueue)
  /** What the user has hidden; a row that changes is another one. */
  const [hidden, setHidden] = useState<readonly DriveUploadRow[]>([])
  if (queue.every((row) => hidden.includes(row)) || !hasRoute('/google-drive')) return null

  const { active, done, failed, percent, total } = summarizeDriveUploads(queue)
  const isActive = active > 0
  const onlyFailed = !isActive && failed > 0
  const uploading = queue.find((row) => row.state === 'uploading')

  let icon = <CircleCheck className="text-success" />
  let text = t('drive.badgeDone', { count: done })
  if (isActive) {
    icon = <CloudUpload className="animate-pulse text-primary" />
    text = t('drive.badgeUploading', { done: done + 1, total })
  } else if (onlyFailed) {
    icon = <TriangleAlert className="text-destructive-foreground" />
    text = t('drive.badgeFailed', { count: failed })
  }
  return (
    <div
      className={cn(
        'highlight fixed right-4 bottom-4 z-40 w-72 rounded-xl border bg-popover text-popover-foreground shadow-lg',
        onlyFailed && 'border-destructive',
      )}
    >
      <Link
        to="/google-drive"
        className="focus-ring flex flex-col gap-2 rounded-xl p-3 hover:bg-accent"
      >
        <span className="flex items-center gap-2 font-medium text-sm [&>svg]:size-4 [&>svg]:shrink-0">
          {icon}
          {text}
        </span>
        {isActive && <Progress value={percent} aria-label={text} />}
        <CutText className="text-muted-foreground text-xs">
          {isActive && uploading ? `${uploading.name} - ${percent}%` : t('drive.badgeHint')}
        </CutText>
      </Link>
      {onlyFailed && (
        <>
          <Button size="sm" variant="outline" className="m-3 mt-0" onClick={retryFailedBackups}>
            {t('update.retry')}
          </Button>
          <Button
            size="icon-xs"
            variant="ghost"
            className="absolute top-2 right-2"
            aria-label={t('drive.badgeHide')}
            onClick={() => setHidden(queue)}
          >
            <X />
          </Button>
        </>
      )}
    </div>
  )
}

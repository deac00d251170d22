import { Link } from '@tanstack/react-router'
import { useAtom } from '@xstate/store-react'
import { CircleCheck, CloudUpload, TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { cn } from '../../kit/cn'
import { CutText } from '../../kit/content/CutText'
import { Progress } from '../../kit/controls/Progress'
import { useHasRoute } from '../../kit/layout/useHasRoute'
import { summarizeDriveUploads, uploadQueue } from './uploadQueue'

/** Shows on every screen how the backups go on, and leads to their list. */
export function DriveUploadBadge() {
  const { t } = useTranslation()
  const hasRoute = useHasRoute()
  const queue = useAtom(uploadQueue)
  if (queue.length === 0 || !hasRoute('/google-drive')) return null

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
    <Link
      to="/google-drive"
      className={cn(
        'focus-ring highlight fixed right-4 bottom-4 z-40 flex w-72 flex-col gap-2 rounded-xl border bg-popover p-3 text-popover-foreground shadow-lg hover:bg-accent',
        onlyFailed && 'border-destructive',
      )}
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
  )
}

/*
 * Sums up the upload queue as one link in the header, with an icon, a text and, while uploads are
 * active, a progress bar. Active uploads come first, then failures, then the count of finished
 * ones. Once nothing but failures needs attention, the user can retry or hide the badge. Hiding
 * lasts for this mounted component only, and just for the rows that were there.
 */
import { useAtom } from '@xstate/store-react'
import { CircleCheck, CloudUpload, RotateCcw, TriangleAlert, X } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { CutText } from '../../kit/content/CutText'
import { IconAction } from '../../kit/controls/IconAction'
import { Progress } from '../../kit/controls/Progress'
import { focusScreen } from '../../kit/focusScreen'
import { Link } from '../../kit/Link'
import { useHasRoute } from '../../kit/layout/useHasRoute'
import { announce } from '../../kit/overlays/Announcer'
import { useDriveTrial } from './driveHooks'
import { retryFailedBackups } from './work/autoBackup'
import { type DriveUploadRow, summarizeDriveUploads, uploadQueue } from './work/uploadQueue'

/** A part of the header that shows how the backups go on, and leads to their list. */
export function DriveUploadBadge() {
  const { t } = useTranslation()
  const hasRoute = useHasRoute()
  const queue = useAtom(uploadQueue)
  const trial = useDriveTrial()
  /** What the user has hidden; a row that changes is another one. */
  const [hidden, setHidden] = useState<readonly DriveUploadRow[]>([])
  const { active, done, failed, percent, total } = summarizeDriveUploads(queue)
  const isActive = active > 0
  // Failures wait until nothing is active, so a failed file amid a running batch brings no alarm
  // yet.
  const onlyFailed = !isActive && failed > 0
  const failureText = t('drive.badgeFailed', { count: failed, ...trial })
  // Depends on the finished text rather than the queue, so changes to rows don't repeat the
  // announcement, whereas a count that goes from 1 to 2 is announced anew.
  useEffect(() => {
    if (onlyFailed) announce(failureText)
  }, [onlyFailed, failureText])
  // `every` is true of an empty queue, so that shows nothing as well. Rows are compared by
  // identity: after two failures are hidden, retrying one puts a new object in its place and the
  // badge returns. The return has to stay below the hooks, which must run on each render.
  if (queue.every((row) => hidden.includes(row)) || !hasRoute('/google-drive')) return null

  // Undefined while the active rows are all still waiting; the second line then shows the hint
  // instead of a name.
  const uploading = queue.find((row) => row.state === 'uploading')

  let icon = <CircleCheck className="text-success" />
  let text = t('drive.badgeDone', { count: done, ...trial })
  if (isActive) {
    icon = <CloudUpload className="animate-pulse text-primary" />
    // Counts the file under way: with one done of four, the text gets 2 and 4.
    text = t('drive.badgeUploading', { done: done + 1, total, ...trial })
  } else if (onlyFailed) {
    icon = <TriangleAlert className="text-destructive-foreground" />
    text = failureText
  }
  return (
    <div className="relative flex shrink-0 items-center">
      <Link
        to="/google-drive"
        title={trial.context ? `${text}\n${t('drive.standIn')}` : text}
        className="focus-ring flex h-11 items-center gap-2 rounded-lg px-2 text-xs hover:bg-accent [&>svg]:size-4 [&>svg]:shrink-0"
      >
        {icon}
        <span className="grid @max-5xl/header:sr-only w-56">
          <CutText className="font-medium">{text}</CutText>
          <CutText className="text-muted-foreground">
            {isActive && uploading ? `${uploading.name} - ${percent}%` : t('drive.badgeHint')}
          </CutText>
        </span>
      </Link>
      {isActive && (
        <Progress value={percent} aria-label={text} className="absolute inset-x-2 bottom-0" />
      )}
      {onlyFailed && (
        <>
          <IconAction label={t('update.retry')} size="icon-xs" onClick={retryFailedBackups}>
            <RotateCcw />
          </IconAction>
          <IconAction
            label={t('drive.badgeHide')}
            size="icon-xs"
            onClick={() => {
              // Keeps the whole queue, finished rows included, because a single row outside this
              // list would bring the badge back.
              setHidden(queue)
              focusScreen() // this button goes
            }}
          >
            <X />
          </IconAction>
        </>
      )}
    </div>
  )
}

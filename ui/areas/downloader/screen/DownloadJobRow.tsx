/*
 * Draws one download job as a row: picture, title, state, progress or channel, the reason for a
 * failure, and the one action that fits. The job comes in as a prop, but whether the connection is
 * down and how much has arrived are read from the shared download work. A finished job offers to
 * show its file, and an active one offers to cancel. Error codes are turned into text at the very
 * end, with the code itself as the last resort.
 */
import { useAtom } from '@xstate/store-react'
import type { ParseKeys } from 'i18next'
import { Ban, Check, CircleAlert, Clock, FolderOpen, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { CutText } from '../../../kit/content/CutText'
import { IconAction } from '../../../kit/controls/IconAction'
import { Progress } from '../../../kit/controls/Progress'
import { Spinner } from '../../../kit/controls/Spinner'
import { StatusBadge } from '../../../kit/controls/StatusBadge'
import { useFileProblemText } from '../../../media/fileProblems'
import { useReveal } from '../../../media/useReveal'
import { useWork } from '../../../project/work'
import { type DownloadJob, isActive } from '../work/downloadJobs'
import { downloadWork } from '../work/downloadWork'
import { VideoCover } from './VideoCover'

/**
 * Keyed by job status and spread into the badge, so a new status needs an entry here as well as a
 * translated label.
 */
const STATUS = {
  queued: { tone: 'progress', icon: <Clock /> },
  downloading: { tone: 'progress', icon: <Spinner /> },
  completed: { tone: 'success', icon: <Check /> },
  failed: { tone: 'danger', icon: <CircleAlert /> },
  cancelled: { tone: 'neutral', icon: <Ban /> },
} as const

interface DownloadJobRowProps {
  job: DownloadJob
  /** Tells it from others with the same title. */
  name: string
}

export function DownloadJobRow({ job, name }: DownloadJobRowProps) {
  const { t } = useTranslation()
  const { actions, isOffline } = useWork(downloadWork)
  const isWaiting = useAtom(isOffline)
  const reveal = useReveal()
  const { status, title, cover, savePath, errorCode } = job
  const isDone = status === 'completed'
  // A download that has stalled for want of a connection is shown as queued. Only the badge
  // changes: the job keeps its status, and what else depends on it goes by the real one.
  const shownStatus = isWaiting && status === 'downloading' ? 'queued' : status
  const reasonText = useReasonText()
  // The picture gets the file's path only once the job is completed, since before that there may
  // be no whole video to take a thumbnail from.
  return (
    <li className="flex items-start gap-3">
      <VideoCover src={cover} path={isDone ? savePath : undefined} className="w-10 rounded-md" />
      <div className="grid min-w-0 grow gap-1 text-sm">
        {title.trim() ? (
          <CutText className="font-medium">{title.trim()}</CutText>
        ) : (
          <em className="text-muted-foreground">{t('tiktok.downloader.untitledVideo')}</em>
        )}
        <div className="flex min-w-0 items-center gap-2 text-muted-foreground text-xs">
          <StatusBadge
            {...STATUS[shownStatus]}
            label={t(`tiktok.downloader.status.${shownStatus}`)}
          />
          <Whereabouts job={job} />
        </div>
        {errorCode && (
          <p className="text-destructive-foreground text-xs">{reasonText(errorCode)}</p>
        )}
      </div>
      {isDone && (
        <IconAction
          label={t('tiktok.downloader.openFolder')}
          name={name}
          size="icon-sm"
          onClick={() => reveal(savePath)}
        >
          <FolderOpen />
        </IconAction>
      )}
      {isActive(job) && (
        <IconAction
          label={t('tiktok.downloader.removeJob')}
          name={name}
          size="icon-sm"
          onClick={() => actions.cancel(job)}
        >
          <X />
        </IconAction>
      )}
    </li>
  )
}

/** How much of it has come, or else where it is from. */
function Whereabouts({ job: { status, username } }: { job: DownloadJob }) {
  const { t } = useTranslation()
  // One value for the whole download work, not one per job, which is why it may be shown only on
  // the row that is downloading.
  const arrived = useAtom(useWork(downloadWork).arrived)
  // The check is for null and not for falsy, so a download at 0 already shows an empty bar instead
  // of the channel.
  if (status !== 'downloading' || arrived === null) return <CutText>{`@${username}`}</CutText>
  // The share runs from 0 to 1, so 0.426 becomes 43, used for both the bar and the text.
  const percent = Math.round(arrived * 100)
  return (
    <>
      <Progress
        value={percent}
        aria-label={t('tiktok.downloader.status.downloading')}
        className="w-auto grow"
      />
      <span className="tabular-nums">{percent}%</span>
    </>
  )
}

function useReasonText() {
  const { t, i18n } = useTranslation()
  const problemText = useFileProblemText()
  // File problems are asked first, then the downloader's own translations. An unknown code is
  // shown as it is, so that a failure doesn't go without any text.
  return (code: string) => {
    // The key is put together at run time, so the type checker can't vouch for it. The exists
    // check below does that before the cast.
    const key = `tiktok.downloader.errors.${code}`
    return problemText(code) ?? (i18n.exists(key) ? t(key as ParseKeys) : code)
  }
}

/*
 * Follows the jobs of the latest run and shows one of three things: a progress strip while any of
 * them is active, the ways to use the files once none is, or nothing if none was completed. The
 * run holds just ids, which are matched against the shared list of jobs, so the state of a job is
 * kept in one place. Cancelling and dismissing go through the actions of the same download work.
 */
import { useAtom } from '@xstate/store-react'
import { CircleX, Eye, WifiOff, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Card } from '../../../kit/controls/Card'
import { IconAction } from '../../../kit/controls/IconAction'
import { Progress } from '../../../kit/controls/Progress'
import { Spinner } from '../../../kit/controls/Spinner'
import { NextStepRow } from '../../../project/nextStep/NextStepRow'
import { useNextStep } from '../../../project/nextStep/useNextStep'
import { useWork } from '../../../project/work'
import { type DownloadJob, isActive } from '../work/downloadJobs'
import { downloadWork } from '../work/downloadWork'

/** How the latest downloads are coming on, and then what can be done with them. */
export function DownloadRun() {
  const { jobs, run, actions } = useWork(downloadWork)
  // An id whose job has left the list simply matches nothing below.
  const ids = new Set(useAtom(run))
  const asked = useAtom(jobs).filter(({ id }) => ids.has(id))
  // Failed and cancelled jobs don't hold this up: the strip goes as soon as nothing is queued or
  // downloading.
  if (asked.some(isActive)) return <DownloadRunStrip jobs={asked} />
  // The panel reverses the same list to get the order of downloading, and so does this, which
  // passes the files on first to last. The copy made by toReversed leaves the filtered array as it
  // was.
  const done = asked.filter(({ status }) => status === 'completed').toReversed()
  // A run in which all jobs failed or were cancelled has no files to offer. The same goes for an
  // empty run.
  if (done.length === 0) return null
  return <Downloaded paths={done.map(({ savePath }) => savePath)} onDismiss={actions.endRun} />
}

function DownloadRunStrip({ jobs }: { jobs: DownloadJob[] }) {
  const { t } = useTranslation()
  const { actions, arrived, isOffline } = useWork(downloadWork)
  // Null, when nothing is arriving, counts as no progress.
  const current = useAtom(arrived) ?? 0
  const isWaiting = useAtom(isOffline)
  const count = (status: DownloadJob['status']) =>
    jobs.filter((job) => job.status === status).length
  // The total can't be zero, since the strip is drawn only when at least one job is active. That
  // keeps the division for the bar sound.
  const [done, failed, total] = [count('completed'), count('failed'), jobs.length]
  const summary = t('tiktok.downloader.progressSummary', { done, total })
  // The id is set on the card in DownloadsPanel, and the two must stay the same. Without such an
  // element the click does nothing.
  const showQueue = () =>
    document.getElementById('tiktok-downloads')?.scrollIntoView({ behavior: 'smooth' })
  // The bar counts finished videos plus the share of the current one: 2 done and half of a third,
  // out of 5, give (2 + 0.5) / 5 * 100 = 50.
  return (
    <Card className="flex-row flex-wrap items-center gap-4 px-4 py-3 text-sm">
      {isWaiting ? (
        <WifiOff aria-hidden className="size-4 text-muted-foreground" />
      ) : (
        <Spinner className="size-4 text-primary" />
      )}
      <p role="status" className="flex flex-wrap gap-x-4 font-medium tabular-nums">
        {summary}
        {failed > 0 && (
          <span className="flex items-center gap-1 text-destructive-foreground">
            <CircleX aria-hidden className="size-4" />
            {t('tiktok.downloader.progressFailed', { count: failed })}
          </span>
        )}
        {isWaiting && <span>{t('tiktok.downloader.waitsForConnection')}</span>}
      </p>
      <Progress
        value={((done + current) / total) * 100}
        aria-label={summary}
        className="min-w-40 flex-1"
      />
      <Button variant="outline" size="sm" onClick={showQueue}>
        <Eye />
        {t('tiktok.downloader.viewQueue')}
      </Button>
      <Button variant="outline" size="sm" onClick={actions.cancelAll}>
        {t('tiktok.downloader.cancelAll')}
      </Button>
    </Card>
  )
}

function Downloaded({ paths, onDismiss }: { paths: string[]; onDismiss(): void }) {
  const { t } = useTranslation()
  // The tools that can take on videos from here. Each row gets all the paths, not one file each.
  const targets = useNextStep().targetsOf('tiktok-downloader', 'video')
  return (
    <Card className="gap-3 p-4">
      <div className="flex items-center justify-between gap-3">
        <p className="font-medium text-sm">
          {t('tiktok.downloader.useIn', { count: paths.length })}
        </p>
        <IconAction label={t('tiktok.downloader.dismiss')} size="icon-sm" onClick={onDismiss}>
          <X />
        </IconAction>
      </div>
      <div className="grid grid-cols-1 gap-3 lg:grid-cols-2">
        {targets.map((target) => (
          <NextStepRow key={target.id} {...target} paths={paths} />
        ))}
      </div>
    </Card>
  )
}

/*
 * Lists all download jobs in two sections, those still active and those that are over, each with
 * its own pages. Both are filtered from the one shared list on every render, so a job moves from
 * one to the other as soon as its status changes. The sections get their rows, names and pager
 * from the same component, and only the history is given an extra action, for clearing it.
 */
import { useAtom } from '@xstate/store-react'
import { Trash2 } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Pager } from '../../../kit/content/Pager'
import { Badge } from '../../../kit/controls/Badge'
import { Button } from '../../../kit/controls/Button'
import { Card, CardHeader, CardPanel, CardTitle } from '../../../kit/controls/Card'
import { usePages } from '../../../kit/usePages'
import { useWork } from '../../../project/work'
import { type DownloadJob, isActive } from '../work/downloadJobs'
import { downloadWork } from '../work/downloadWork'
import { DownloadJobRow } from './DownloadJobRow'
import { distinctNames } from './distinctNames'
import { NothingHere } from './NothingHere'

/**
 * Counts for each section by itself: 45 jobs in the history make three pages, whatever the active
 * section holds.
 */
const ROWS_PER_PAGE = 20

/** What is still to come, and what became of the others. */
export function DownloadsPanel() {
  const { t } = useTranslation()
  const { jobs: all, actions } = useWork(downloadWork)
  const jobs = useAtom(all)
  const active = jobs.filter(isActive).toReversed() // as they are downloaded
  // Completed, failed and cancelled jobs alike, in the order of the list, while the active ones
  // are turned around.
  const history = jobs.filter((job) => !isActive(job))
  // Only for the badge in the title. The number in the history's heading is higher when some jobs
  // failed or were cancelled.
  const completed = history.filter(({ status }) => status === 'completed').length
  // The id is what the progress strip scrolls to. On wide screens the card sticks and scrolls
  // inside, so a long list doesn't stretch the page.
  return (
    <Card
      id="tiktok-downloads"
      className="scroll-mt-6 lg:sticky lg:top-0 lg:max-h-[calc(100dvh-9rem)]"
    >
      <CardHeader>
        <CardTitle className="flex items-center gap-2">
          {t('tiktok.downloader.tabDownloads')}
          {completed > 0 && <Badge variant="secondary">{completed}</Badge>}
        </CardTitle>
      </CardHeader>
      <CardPanel className="grid min-h-0 grid-cols-1 content-start gap-6 overflow-y-auto">
        {jobs.length === 0 && <NothingHere>{t('tiktok.downloader.queueEmpty')}</NothingHere>}
        {active.length > 0 && (
          <JobSection title={t('tiktok.downloader.sectionActive')} jobs={active} />
        )}
        {history.length > 0 && (
          <JobSection
            title={t('tiktok.downloader.sectionHistory')}
            jobs={history}
            action={
              <Button variant="ghost" size="sm" onClick={actions.clearHistory}>
                <Trash2 />
                {t('tiktok.downloader.clearHistory')}
              </Button>
            }
          />
        )}
      </CardPanel>
    </Card>
  )
}

interface JobSectionProps {
  title: string
  jobs: DownloadJob[]
  action?: ReactNode
}

function JobSection({ title, jobs, action }: JobSectionProps) {
  const { t } = useTranslation()
  // Called inside the section, so that turning the pages of one leaves the other where it is.
  const { rows, pages } = usePages(jobs, ROWS_PER_PAGE)
  // Built from the rows of this page alone and matched to them by index, so names are told apart
  // within a page, not across pages. The title in the callback is the job's and hides the
  // section's.
  const names = distinctNames(
    rows.map(({ title }) => title.trim() || t('tiktok.downloader.untitledVideo')),
  )
  return (
    <section className="grid grid-cols-1 gap-2">
      <div className="flex min-h-7 items-center justify-between gap-2">
        <h3 className="font-medium text-muted-foreground text-sm tabular-nums">
          {title} · {jobs.length}
        </h3>
        {action}
      </div>
      <ul className="grid grid-cols-1 gap-4">
        {rows.map((job, index) => (
          <DownloadJobRow key={job.id} job={job} name={names[index] ?? ''} />
        ))}
      </ul>
      {pages.totalPages > 1 && (
        <Pager
          label={t('tiktok.uploader.pageOf', { page: pages.currentPage, total: pages.totalPages })}
          {...pages}
        />
      )}
    </section>
  )
}

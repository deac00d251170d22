/*
 * Lists the finished videos of the project page by page, with buttons to open their folder and to
 * begin a new batch. The outputs come from the project's listing, and `usePages` cuts out the rows
 * for the table, while the heading counts all of them.
 */
import { Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { TablePagination } from '../../../kit/content/TablePagination'
import { Button } from '../../../kit/controls/Button'
import { usePages } from '../../../kit/usePages'
import { OpenFolderButton } from '../../../media/OpenFolderButton'
import { OutputFilesTable } from '../../../project/outputs/OutputFilesTable'
import { useWorkflowOutputs } from '../../../project/outputs/workflowOutputs'
import { videosDir } from '../work/batchSteps'
import { useVideoWorkflow } from '../workflow/videoWorkflow'

/**
 * With 45 videos the pages hold 20, 20 and 5.
 */
const PAGE_SIZE = 20
/**
 * Kept outside the component so that the hook gets the same array on each render.
 */
const OWN_VIDEOS = ['batch'] as const

/** All videos that the project's batches have made, the latest first. */
export function VideoList({ onCreate }: { onCreate(): void }) {
  const { t } = useTranslation()
  const { dir } = useVideoWorkflow()
  const { videos, listing } = useWorkflowOutputs(dir, OWN_VIDEOS)
  const { rows, pages } = usePages(videos, PAGE_SIZE)
  // Shows nothing until the listing is there; otherwise the message for an empty list would appear
  // briefly in projects that have videos.
  if (listing.isPending) return null
  return (
    <section className="grid grid-cols-1 gap-3">
      <div className="flex flex-wrap items-center gap-2">
        <h2 className="grow font-heading font-semibold text-lg">
          {t('output.listTitle', { count: videos.length })}
        </h2>
        <OpenFolderButton path={videosDir(dir)} />
        <Button size="sm" onClick={onCreate}>
          <Plus />
          {t('output.createButton')}
        </Button>
      </div>
      <OutputFilesTable
        label={t('output.colName')}
        groups={[{ files: rows }]}
        empty={{ title: t('output.emptyTitle'), description: t('output.emptyDesc') }}
        question={{
          title: t('output.deleteConfirmTitle'),
          description: t('output.deleteConfirmMessage'),
        }}
      />
      <TablePagination {...pages} />
    </section>
  )
}

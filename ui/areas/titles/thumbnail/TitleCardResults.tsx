/*
 * Lists the project's titled videos page by page, under a heading with their number and a button
 * for their folder. useOutputsSince finds the files, usePages cuts them into the rows of one page,
 * and the table and the pagination below it each get their share of the result.
 */
import { Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { TITLE_CARD_DIR } from '../../../../common/projects'
import { joinHostPath } from '../../../client/ipcClient'
import { TablePagination } from '../../../kit/content/TablePagination'
import { Button } from '../../../kit/controls/Button'
import { usePages } from '../../../kit/usePages'
import { OpenFolderButton } from '../../../media/OpenFolderButton'
import { useOpenProject } from '../../../project/activeProject'
import { OutputFilesTable } from '../../../project/outputs/OutputFilesTable'
import { useOutputsSince } from '../../../project/outputs/workflowOutputs'
import { useTitleWorkflow } from '../workflow/titleWorkflow'

/**
 * With 45 files there are three pages, the last one with 5 rows.
 */
const PAGE_SIZE = 20

/** All videos of the project that have got titles. */
export function TitleCardResults({ onCreate }: { onCreate?(): void }) {
  const { t } = useTranslation()
  const { dir } = useOpenProject()
  // A start of 0 leaves no output out for its age. The workflow's rendering flag goes in as well.
  const files = useOutputsSince(dir, 'titled', 0, useTitleWorkflow().state.rendering)
  // The heading counts `files`, not `rows`, so it gives the whole number on whichever page.
  const { rows, pages } = usePages(files, PAGE_SIZE)
  return (
    <section className="grid grid-cols-1 gap-3">
      <div className="flex flex-wrap items-center gap-2">
        <h2 className="grow font-heading font-semibold text-lg">
          {t('autoThumbnail.resultsTitle', { count: files.length })}
        </h2>
        <OpenFolderButton path={joinHostPath(dir, TITLE_CARD_DIR)} />
        {onCreate && (
          <Button size="sm" onClick={onCreate}>
            <Plus />
            {t('autoThumbnail.createAction')}
          </Button>
        )}
      </div>
      <OutputFilesTable
        groups={[{ files: rows }]}
        empty={{
          title: t('autoThumbnail.resultsEmptyTitle'),
          description: t('autoThumbnail.resultsEmptyDesc'),
        }}
        question={{
          title: t('autoThumbnail.deleteConfirmTitle'),
          description: t('autoThumbnail.deleteConfirmMessage'),
        }}
      />
      <TablePagination {...pages} />
    </section>
  )
}

/*
 * Lists the voices of the project in pages and handles their deletion. The jobs come from the
 * voice flow in the order in which they are shown. A row only reports which voice to delete; the
 * table remembers its id, shows one shared dialog and calls the flow after the user confirms.
 */
import { Mic } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import {
  Frame,
  Table,
  TableBody,
  TableEmptyRow,
  TableHead,
  TableHeader,
  TableRow,
} from '../../../kit/content/Table'
import { TablePagination } from '../../../kit/content/TablePagination'
import { usePages } from '../../../kit/usePages'
import { voiceJobNames } from '../form/voiceTexts'
import { DeleteVoiceDialog } from '../jobs/DeleteVoiceDialog'
import { useCountsCredits, useVoiceFlow } from '../work/voiceFlow'
import { VoiceJobRow } from './VoiceJobRow'

const PAGE_SIZE = 20

/** The voices of the project, the latest first. */
export function VoiceJobsTable() {
  const { t } = useTranslation()
  const { state, actions } = useVoiceFlow()
  // Passed to the dialog, which then words the loss without speaking of credits.
  const isFree = !useCountsCredits()
  const { rows, pages } = usePages(state.jobs, PAGE_SIZE)
  // Made from the rows of this page only and in their order, so names[index] belongs to
  // rows[index].
  const names = voiceJobNames(rows, t)
  // Holds the id and not the job, because a job object would go stale when its status changes.
  const [deletedId, setDeletedId] = useState<string | null>(null)
  // Searches all jobs rather than those of this page. If the voice leaves the list while the
  // dialog is open, this becomes null and the dialog closes.
  const deleted = state.jobs.find(({ id }) => id === deletedId) ?? null // it may arrive meanwhile
  return (
    <div>
      <Frame>
        <Table>
          <TableHeader>
            <TableRow>
              <TableHead>
                <span className="sr-only">{t('mediaPool.play')}</span>
              </TableHead>
              <TableHead className="w-full">{t('voice.jobs.colContent')}</TableHead>
              <TableHead>{t('voice.jobs.colChars')}</TableHead>
              <TableHead>{t('voice.jobs.colStatus')}</TableHead>
              <TableHead className="text-end">{t('voice.jobs.colActions')}</TableHead>
            </TableRow>
          </TableHeader>
          <TableBody>
            {rows.map((job, index) => (
              <VoiceJobRow
                key={job.id}
                job={job}
                name={names[index] ?? ''}
                onDelete={() => setDeletedId(job.id)}
              />
            ))}
            {rows.length === 0 && (
              <TableEmptyRow
                colSpan={5}
                icon={<Mic />}
                title={t('voice.emptyTitle')}
                description={t('voice.emptyDesc')}
              />
            )}
          </TableBody>
        </Table>
      </Frame>
      <TablePagination {...pages} />
      <DeleteVoiceDialog
        job={deleted}
        isFree={isFree}
        onConfirm={() => {
          // Passes the job as it is now, not as it was when the dialog opened. Clearing the id
          // afterwards is what closes the dialog.
          if (deleted) actions.handleDeleteJob(deleted)
          setDeletedId(null)
        }}
        onCancel={() => setDeletedId(null)}
      />
    </div>
  )
}

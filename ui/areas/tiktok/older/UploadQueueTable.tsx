/*
 * Renders the upload queue as a table grouped by day, one page at a time. The queue rows are
 * gathered into day groups, flattened into pairs of a day and a row, and only then cut into pages,
 * so a page counts videos and not headings. A heading row is drawn wherever the day of a pair
 * differs from that of the pair before it. Cancelling a whole day and cancelling one video both go
 * through the same `ask`, and the `question` that comes with it is rendered below the table.
 */
import { Fragment } from 'react'
import { useTranslation } from 'react-i18next'
import { dayKeyOf } from '../../../../common/tiktok'
import { FileName } from '../../../kit/content/FileName'
import {
  Frame,
  Table,
  TableBody,
  TableCell,
  TableEmptyRow,
  TableHead,
  TableHeader,
  TableRow,
} from '../../../kit/content/Table'
import { TablePagination } from '../../../kit/content/TablePagination'
import { usePages } from '../../../kit/usePages'
import type { UploadRow } from '../work/tiktokState'
import { QueueDayHead } from '../workflow/queue/QueueDayHead'
import { QueueRowActions, QueueRowNotes } from '../workflow/queue/QueueRowState'
import { daysOf } from '../workflow/queue/queueRows'
import { useQueueCancel } from '../workflow/queue/useQueueCancel'
import { useQueueRows } from '../workflow/queue/useQueueRows'
import { useRowTexts } from '../workflow/queue/useRowTexts'

const PAGE_SIZE = 8

/** The videos on their way to TikTok and what has become of them, day by day. */
export function UploadQueueTable() {
  const { t } = useTranslation()
  // The key of the current day is worked out during render, so when the day changes the grouping
  // follows with the next render and not by itself.
  const days = daysOf(useQueueRows().rows, dayKeyOf(new Date()))
  // The pairs of one group share the same `day` object, so the table body can find the start of a
  // group by comparing references. Copying the day for each row would put a heading above every
  // video.
  const all = days.flatMap((day) => day.rows.map((row) => ({ day, row })))
  // With 10 videos on one day, the first page holds 8 and the second 2. The second page repeats
  // the heading of that day, because its first row has no row before it to compare with.
  const { rows, pages } = usePages(all, PAGE_SIZE)
  const { ask, question } = useQueueCancel()
  return (
    <div>
      <Frame>
        <Table>
          <TableHeader>
            <TableRow>
              <TableHead className="w-full">{t('tiktok.uploader.colVideo')}</TableHead>
              <TableHead>{t('tiktok.uploader.colProfile')}</TableHead>
              <TableHead className="text-end">{t('tiktok.uploader.colStatus')}</TableHead>
            </TableRow>
          </TableHeader>
          <TableBody>
            {rows.map(({ day, row }, index) => (
              <Fragment key={row.id}>
                {day !== rows[index - 1]?.day && (
                  <TableRow>
                    <TableCell colSpan={3} className="bg-muted!">
                      <div className="flex min-h-7 items-center gap-2">
                        <QueueDayHead
                          group={day}
                          cancel={t('tiktok.uploader.queueCancelDay')}
                          onCancel={ask}
                        />
                      </div>
                    </TableCell>
                  </TableRow>
                )}
                <VideoRow
                  row={row}
                  day={day.day}
                  onCancel={() => ask({ kind: 'video', ids: [row.id], name: row.videoName })}
                />
              </Fragment>
            ))}
            {rows.length === 0 && (
              <TableEmptyRow colSpan={3} title={t('tiktok.uploader.queueEmpty')} />
            )}
          </TableBody>
        </Table>
      </Frame>
      <TablePagination {...pages} hideRange />
      {question}
    </div>
  )
}

interface VideoRowProps {
  row: UploadRow
  /** Of the group in which it stands. */
  day: string
  /**
   * Takes no arguments, because the table has already bound the id and name of this video.
   */
  onCancel(): void
}

/**
 * A component of its own so that `useRowTexts` runs once for each row; called inside the `map` of
 * the table, the number of hook calls would change with the rows, which React forbids. The notes,
 * the account cell and the actions share that one result.
 */
function VideoRow({ row, day, onCancel }: VideoRowProps) {
  const texts = useRowTexts(row, day)
  return (
    <TableRow>
      <TableCell className="max-w-0 whitespace-normal leading-normal">
        <FileName className="font-medium">{row.videoName}</FileName>
        {texts.when && <p className="text-muted-foreground text-xs">{texts.when}</p>}
        <QueueRowNotes row={row} texts={texts} />
      </TableCell>
      <TableCell className="max-w-32 truncate" title={texts.account}>
        {texts.account}
      </TableCell>
      <TableCell>
        <div className="flex items-center justify-end gap-1">
          <QueueRowActions row={row} texts={texts} onCancel={onCancel} />
        </div>
      </TableCell>
    </TableRow>
  )
}

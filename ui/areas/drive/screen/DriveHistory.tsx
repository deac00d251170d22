/*
 * Lists the upload queue in one table and the recorded items in a collapsible table for each day.
 * With nothing to list and no error, a single table says that it is loading or empty. Otherwise
 * the queue comes first, then a load failure if there is one, then the days from
 * groupDriveItemsByDay. Rows come from DriveQueueRow and DriveItemRow, whose cells must match the
 * four columns of DriveTable.
 */
import type { UseQueryResult } from '@tanstack/react-query'
import { ChevronDown, CloudUpload } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { DriveItem } from '../../../../common/drive'
import { Collapsible, CollapsiblePanel, CollapsibleTrigger } from '../../../kit/content/Collapsible'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { TableEmptyRow, TableLoadingRow } from '../../../kit/content/Table'
import { formatDate } from '../../../kit/formatDate'
import { useDriveTrial } from '../driveHooks'
import type { DriveUploadRow } from '../work/uploadQueue'
import { DriveTable } from './DriveTable'
import { DriveItemRow, DriveQueueRow } from './driveRows'
import { groupDriveItemsByDay } from './groupDriveItemsByDay'

interface DriveHistoryProps {
  items: UseQueryResult<DriveItem[]>
  queue: DriveUploadRow[]
}

/** What is on its way to Drive, and below it, day by day, what the service has recorded. */
export function DriveHistory({ items: query, queue }: DriveHistoryProps) {
  const { t } = useTranslation()
  const trial = useDriveTrial()
  const { data: items = [], isError, isLoading } = query
  // A failed query also leaves items at its default of an empty list, so isError has to be ruled
  // out here. Without that check a failure would read as an empty history, and the retry that
  // LoadFailure offers would not appear.
  if (queue.length === 0 && items.length === 0 && !isError) {
    return (
      <DriveTable>
        {isLoading ? (
          <TableLoadingRow colSpan={4} />
        ) : (
          <TableEmptyRow
            colSpan={4}
            icon={<CloudUpload />}
            title={t('drive.historyEmpty', trial)}
          />
        )}
      </DriveTable>
    )
  }
  // Holds pairs of a day and its items, in the order the grouping gives them. The first pair is
  // the one that starts open.
  const days = Array.from(groupDriveItemsByDay(items))
  // If a later fetch fails, the query keeps its earlier data, so the failure and the days can
  // stand together. Inside the map, items means those of one day and hides the full list.
  return (
    <div className="grid grid-cols-1 gap-3">
      {queue.length > 0 && (
        <DriveTable>
          {queue.map((row) => (
            <DriveQueueRow key={row.path} row={row} />
          ))}
        </DriveTable>
      )}
      {isError && <LoadFailure query={query}>{t('drive.historyLoadError', trial)}</LoadFailure>}
      {days.map(([day, items], index) => (
        <DriveHistoryDay key={day} day={day} items={items} defaultOpen={index === 0} />
      ))}
    </div>
  )
}

interface DriveHistoryDayProps {
  /** Such as "2026-12-31". */
  day: string
  items: DriveItem[]
  defaultOpen: boolean
}

function DriveHistoryDay({ day, items, defaultOpen }: DriveHistoryDayProps) {
  const { t } = useTranslation()
  return (
    <Collapsible defaultOpen={defaultOpen}>
      <CollapsibleTrigger className="group flex w-full items-center gap-2 rounded-lg px-2 py-1.5 text-start hover:bg-accent">
        <span className="font-medium text-sm">{formatDate(day)}</span>
        <span className="text-muted-foreground text-xs">
          {t('drive.dayCount', { count: items.length })}
        </span>
        <ChevronDown
          aria-hidden
          className="ms-auto size-4 transition-transform group-data-panel-open:rotate-180"
        />
      </CollapsibleTrigger>
      <CollapsiblePanel>
        <DriveTable>
          {items.map((item) => (
            <DriveItemRow key={item.id} item={item} />
          ))}
        </DriveTable>
      </CollapsiblePanel>
    </Collapsible>
  )
}

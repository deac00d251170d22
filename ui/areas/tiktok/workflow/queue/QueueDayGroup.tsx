import { format, parseISO } from 'date-fns'
import { CalendarDays, ChevronDown } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { dayKeyOf } from '../../../../../common/tiktok'
import {
  Collapsible,
  CollapsiblePanel,
  CollapsibleTrigger,
} from '../../../../kit/content/Collapsible'
import { GrowingRows } from '../../../../kit/content/GrowingRows'
import { Button } from '../../../../kit/controls/Button'
import type { UploadRow } from '../../work/tiktokState'
import { QueueRow } from './QueueRow'
import type { QueueCancelRequest } from './queueCancel'
import type { QueueDay } from './queueRows'

interface QueueDayGroupProps {
  group: QueueDay
  defaultOpen: boolean
  /** All rows are of one account. */
  hideProfile: boolean
  onCancel(request: QueueCancelRequest): void
  onPreview(row: UploadRow): void
}

/** The videos of one day, which the user can fold away. */
export function QueueDayGroup({ group, defaultOpen, onCancel, ...row }: QueueDayGroupProps) {
  const { t } = useTranslation()
  const { day, rows } = group
  const isToday = day === dayKeyOf(new Date())
  const name = isToday ? t('tiktok.uploader.queueDayToday') : format(parseISO(day), 'dd/MM/yyyy')
  const planned = rows.filter(({ status }) => status === 'scheduled')
  return (
    <Collapsible defaultOpen={defaultOpen} className="border-b last:border-b-0">
      <div className="sticky top-0 z-10 flex items-center gap-2 bg-card px-3 py-1.5 text-sm">
        {!isToday && <CalendarDays aria-hidden className="size-4 text-muted-foreground" />}
        <h3 className="font-medium tabular-nums">{name}</h3>
        <span className="grow text-muted-foreground">
          {t('tiktok.uploader.queueDayCount', {
            count: new Set(rows.map(({ videoName }) => videoName)).size,
          })}
        </span>
        {!isToday && planned.length > 0 && (
          <Button
            size="sm"
            variant="ghost"
            onClick={() => onCancel({ kind: 'day', ids: planned.map(({ id }) => id), name })}
          >
            {t('tiktok.uploader.cancelDay')}
          </Button>
        )}
        <CollapsibleTrigger
          className="group"
          aria-label={`${t('tiktok.uploader.toggleGroup')}: ${name}`}
          render={<Button size="icon-sm" variant="ghost" />}
        >
          <ChevronDown className="transition-transform group-data-panel-open:rotate-180" />
        </CollapsibleTrigger>
      </div>
      <CollapsiblePanel>
        <ul className="grid grid-cols-1 px-3 pb-2 *:[contain-intrinsic-block-size:auto_56px] *:[content-visibility:auto]">
          <GrowingRows rows={rows} end="li">
            {(video) => (
              <QueueRow
                key={video.id}
                row={video}
                day={day}
                onCancel={() => onCancel({ kind: 'video', ids: [video.id], name: video.videoName })}
                {...row}
              />
            )}
          </GrowingRows>
        </ul>
      </CollapsiblePanel>
    </Collapsible>
  )
}

/*
 * Renders a day of the queue as a head that stays in view while scrolling and a list that can be
 * folded under it. The head and the rows report cancelling through the same callback, with a
 * request for the whole day or for one video.
 */
import { ChevronDown } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import {
  Collapsible,
  CollapsiblePanel,
  CollapsibleTrigger,
} from '../../../../kit/content/Collapsible'
import { GrowingRows } from '../../../../kit/content/GrowingRows'
import { Button } from '../../../../kit/controls/Button'
import type { UploadRow } from '../../work/tiktokState'
import { dayName, QueueDayHead } from './QueueDayHead'
import { QueueRow } from './QueueRow'
import type { QueueCancelRequest } from './queueCancel'
import type { QueueDay } from './queueRows'

interface QueueDayGroupProps {
  group: QueueDay
  /**
   * Counts when the group is first mounted; after that the user's own folding holds.
   */
  defaultOpen: boolean
  /** All rows are of one account. */
  hideProfile: boolean
  /**
   * A row calls its own handler without arguments, and this group fills in the request with that
   * one video's id and name.
   */
  onCancel(request: QueueCancelRequest): void
  onPreview(row: UploadRow): void
}

/** The videos of one day, which the user can fold away. */
export function QueueDayGroup({ group, defaultOpen, onCancel, ...row }: QueueDayGroupProps) {
  const { t } = useTranslation()
  // Despite its name, the rest called row above is no video: it holds hideProfile and onPreview,
  // which are passed on to each row.
  const { day, rows } = group
  // The arrow is a button beside the head, not around it, because the head may contain a cancel
  // button and buttons can't be nested. Rows out of view are skipped by the browser and counted as
  // 56px high until their real height is known, which keeps long days quick to scroll.
  return (
    <Collapsible defaultOpen={defaultOpen} className="border-b last:border-b-0">
      <div className="sticky top-0 z-10 flex items-center gap-2 bg-card px-3 py-1.5 text-sm">
        <QueueDayHead group={group} cancel={t('tiktok.uploader.cancelDay')} onCancel={onCancel} />
        <CollapsibleTrigger
          className="group"
          aria-label={`${t('tiktok.uploader.toggleGroup')}: ${dayName(day, t)}`}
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

/*
 * Builds the head of a day from its key and rows: name, number of videos and, for a day other than
 * today, a button that cancels what still waits.
 */
import { parseISO } from 'date-fns'
import type { TFunction } from 'i18next'
import { CalendarDays } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { dayKeyOf } from '../../../../../common/tiktok'
import { isWaiting } from '../../../../../common/tiktok/outcome'
import { Button } from '../../../../kit/controls/Button'
import { dayText } from '../../work/clockText'
import type { QueueCancelRequest } from './queueCancel'
import type { QueueDay } from './queueRows'

/**
 * Reads the clock on each call, so a render after midnight no longer takes yesterday for today.
 */
const isToday = (day: string) => day === dayKeyOf(new Date())

/**
 * parseISO reads a key without a time as local midnight; the Date constructor would take it as UTC
 * and could show the day before.
 */
export const dayName = (day: string, t: TFunction): string =>
  isToday(day) ? t('tiktok.uploader.queueDayToday') : dayText(parseISO(day))

interface QueueDayHeadProps {
  group: QueueDay
  /** What the button says that cancels a day to come. */
  cancel: string
  onCancel(request: QueueCancelRequest): void
}

/** Which day it is, and how many videos it has. */
export function QueueDayHead({ group: { day, rows }, cancel, onCancel }: QueueDayHeadProps) {
  const { t } = useTranslation()
  const name = dayName(day, t)
  // Just the waiting rows can be cancelled: of 5 videos with 2 waiting, the head counts 5 and the
  // request names 2.
  const ids = rows.filter(isWaiting).map(({ id }) => id)
  // Not shown here, but handed along with the request to cancel.
  const accepted = rows.filter(({ isAccepted }) => isAccepted).length
  return (
    <>
      {!isToday(day) && <CalendarDays aria-hidden className="size-4 text-muted-foreground" />}
      <h3 className="font-medium tabular-nums">{name}</h3>
      <span className="grow text-muted-foreground">
        {t('tiktok.uploader.queueDayCount', { count: rows.length })}
      </span>
      {!isToday(day) && ids.length > 0 && (
        <Button
          size="sm"
          variant="ghost"
          aria-label={`${cancel}: ${name}`}
          onClick={() => onCancel({ kind: 'day', ids, name, accepted })}
        >
          {cancel}
        </Button>
      )}
    </>
  )
}

/*
 * Renders the day, time and gap fields for planned posts and holds no schedule of its own: the
 * date and the interval come in as props, and edits go out through the two callbacks. Day and time
 * are two views of the same date, so each picker sends its pick through change together with the
 * half it does not edit. Only whether the calendar is open is kept here. The limits of both
 * pickers come from one reading of the clock per render.
 */
import { addDays, format } from 'date-fns'
import { Calendar as CalendarIcon } from 'lucide-react'
import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { Calendar } from '../../../kit/controls/Calendar'
import { Label } from '../../../kit/controls/Label'
import { NumberStepper } from '../../../kit/controls/NumberStepper'
import { TimePicker } from '../../../kit/controls/TimePicker'
import { Popover, PopoverPopup, PopoverTrigger } from '../../../kit/overlays/Popover'
import { dayText } from '../work/clockText'
import { firstTimeOn, INTERVAL_MINUTES, MOST_DAYS_AHEAD, normalizeInterval } from '../work/schedule'

interface ScheduleFieldsProps {
  /** Of the first post. */
  date: Date
  intervalMinutes: number
  onDateChange(date: Date): void
  /**
   * Gets the number as it stands while it is edited, and the normalized one once it is committed,
   * so a parent has to bear values in between.
   */
  onIntervalChange(minutes: number): void
}

/** When the first video appears, and how long after it each of the others. */
export function ScheduleFields(props: ScheduleFieldsProps) {
  const { date, intervalMinutes, onDateChange, onIntervalChange } = props
  const { t } = useTranslation()
  const id = useId()
  const [isOpen, setOpen] = useState(false)
  // Read anew on each render, so the calendar's range and the earliest time move on with the
  // clock, but only when something makes this render again.
  const now = new Date()
  const day = dayText(date)
  // Two digits each on a 24-hour clock, such as 09:05, which is the shape that partsOf takes apart
  // again.
  const time = format(date, 'HH:mm')

  // Joins a day with a time of day. It works on a copy, since setHours changes a Date in place and
  // the day can be the parent's own prop. Seconds and milliseconds are cleared: 14 March with [9,
  // 5] gives 09:05:00.000 local time. A missing part counts as 0.
  function change(day: Date, [hours = 0, minutes = 0]: number[]) {
    const changed = new Date(day)
    changed.setHours(hours, minutes, 0, 0)
    onDateChange(changed)
  }

  return (
    <div className="grid grid-cols-2 gap-3 low:gap-y-2">
      <div className="grid gap-2">
        <Label htmlFor={`${id}-date`} className="low:sr-only">
          {t('tiktok.uploader.settings.scheduleDate')}
        </Label>
        <Popover open={isOpen} onOpenChange={setOpen}>
          <PopoverTrigger
            id={`${id}-date`}
            aria-label={`${t('tiktok.uploader.settings.scheduleDate')}: ${day}`}
            render={<Button variant="outline" className="justify-between tabular-nums" />}
          >
            {day}
            <CalendarIcon />
          </PopoverTrigger>
          <PopoverPopup align="start" aria-label={t('tiktok.uploader.settings.scheduleDate')}>
            <Calendar
              value={date}
              from={now}
              to={addDays(now, MOST_DAYS_AHEAD)}
              onPick={(picked) => {
                // The calendar only decides the day; the time chosen before is carried over.
                change(picked, partsOf(time))
                setOpen(false)
              }}
            />
          </PopoverPopup>
        </Popover>
      </div>
      <div className="grid gap-2">
        <Label htmlFor={`${id}-time`} className="low:sr-only">
          {t('tiktok.uploader.settings.scheduleTime')}
        </Label>
        <TimePicker
          id={`${id}-time`}
          label={t('tiktok.uploader.settings.scheduleTime')}
          value={time}
          onChange={(picked) => change(date, partsOf(picked))}
          hourLabel={t('tiktok.uploader.settings.hour')}
          minuteLabel={t('tiktok.uploader.settings.minute')}
          minTime={firstTimeOn(date, now.getTime())}
          className="justify-between tabular-nums"
        />
      </div>
      <div className="col-span-2 flex items-center justify-between gap-3">
        <div className="grid gap-1">
          <Label htmlFor={`${id}-interval`}>{t('tiktok.uploader.settings.scheduleInterval')}</Label>
          <p className="text-muted-foreground text-xs low:sr-only">
            {t('tiktok.uploader.settings.scheduleNote', { minutes: intervalMinutes })}
          </p>
        </div>
        <NumberStepper
          id={`${id}-interval`}
          aria-label={t('tiktok.uploader.settings.scheduleInterval')}
          value={intervalMinutes}
          {...INTERVAL_MINUTES}
          onChange={onIntervalChange}
          onCommit={(minutes) => onIntervalChange(normalizeInterval(minutes))}
        />
      </div>
    </div>
  )
}

/**
 * Gives hours first, then minutes, as change expects: 09:05 becomes [9, 5].
 */
const partsOf = (time: string) => time.split(':').map(Number)

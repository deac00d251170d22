import { eachDayOfInterval, endOfWeek, isSameDay, isToday, startOfWeek } from 'date-fns'
import { type KeyboardEvent, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from './Button'

const WEEK = { weekStartsOn: 1 } as const

/** By how many days these keys go on. */
const STEPS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -7, ArrowDown: 7 }

interface CalendarProps {
  value: Date
  /** The first and the last day that can be chosen: their weeks are shown. */
  from: Date
  to: Date
  onPick(day: Date): void
}

/** A choice between the days of a few weeks. */
export function Calendar({ value, from, to, onPick }: CalendarProps) {
  const { i18n } = useTranslation()
  const id = useId()
  const format = (style: Intl.DateTimeFormatOptions) =>
    new Intl.DateTimeFormat(i18n.language, style)
  const open = eachDayOfInterval({ start: from, end: to })
  const days = eachDayOfInterval({ start: startOfWeek(from, WEEK), end: endOfWeek(to, WEEK) })
  // The keyboard begins here.
  const current = open.find((day) => isSameDay(day, value)) ?? open[0]
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would be a form's
    <div
      data-slot="calendar"
      role="group"
      aria-labelledby={id}
      className="grid w-fit grid-cols-7 gap-0.5 text-center text-sm"
      onKeyDown={goOn}
    >
      <p id={id} className="col-span-7 py-1.5 font-medium first-letter:uppercase">
        {format({ month: 'long', year: 'numeric' }).formatRange(from, to)}
      </p>
      {days.slice(0, 7).map((day) => (
        <span key={day.getDay()} aria-hidden className="py-1 text-muted-foreground text-xs">
          {format({ weekday: 'narrow' }).format(day)}
        </span>
      ))}
      {days.map((day) => (
        <Button
          key={day.getTime()}
          variant={isSameDay(day, value) ? 'default' : 'ghost'}
          size="icon"
          disabled={!open.some((one) => isSameDay(one, day))}
          tabIndex={day.getTime() === current?.getTime() ? 0 : -1}
          aria-label={format({ dateStyle: 'full' }).format(day)}
          aria-pressed={isSameDay(day, value)}
          aria-current={isToday(day) ? 'date' : undefined}
          className="tabular-nums aria-[current=date]:underline aria-[current=date]:underline-offset-4"
          onClick={() => onPick(day)}
        >
          {day.getDate()}
        </Button>
      ))}
    </div>
  )
}

/** Moves the keyboard to another day. Those that can be chosen follow each other. */
function goOn(event: KeyboardEvent<HTMLElement>) {
  const step = STEPS[event.key]
  if (!step) return
  event.preventDefault()
  const days = [...event.currentTarget.querySelectorAll<HTMLElement>('button:not(:disabled)')]
  days[days.indexOf(event.target as HTMLElement) + step]?.focus()
}

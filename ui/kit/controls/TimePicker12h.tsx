/*
 * Offers a time as hour, minute and AM or PM in three columns of a popup, while its owner sees
 * only 24-hour text. Each draw reads that text into the three parts; a choice replaces one part,
 * and the whole is written back and given to onChange. Whether an option is over is found the same
 * way, by writing the time it would lead to and comparing it with minTime.
 */
import { Radio } from '@base-ui/react/radio'
import { Clock } from 'lucide-react'
import { Popover, PopoverPopup, PopoverTrigger } from '../overlays/Popover'
import { Button } from './Button'
import { RadioGroup } from './RadioGroup'

const HOURS = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12]
const MINUTES = [0, 5, 10, 15, 20, 25, 30, 35, 40, 45, 50, 55]
const PERIODS = ['AM', 'PM'] as const
/**
 * The highest minute on offer: rounding stops here, and an hour counts as over only when this
 * minute of it is.
 */
const LAST_MINUTE = 55

/**
 * The hour means nothing without its period: 12 is midnight with AM and noon with PM.
 */
interface ClockTime {
  /** 1 to 12. */
  hour: number
  minute: number
  period: (typeof PERIODS)[number]
}

interface TimePicker12hProps {
  id?: string
  /** "HH:mm", as are `onChange` and `minTime`. */
  value: string
  onChange(value: string): void
  hourLabel: string
  minuteLabel: string
  /** Null when every time can be chosen. */
  minTime: string | null
  className?: string
}

/** A choice between times of whole five minutes. */
export function TimePicker12h(props: TimePicker12hProps) {
  const { id, value, onChange, hourLabel, minuteLabel, minTime, className } = props
  // Rounding happens only in what is shown and in what a choice builds on; drawing does not call
  // onChange.
  const time = readTime(value)
  const { hour, minute, period } = time
  const change = (part: Partial<ClockTime>) => onChange(writeTime({ ...time, ...part }))
  // Compares text, not numbers, which holds because writeTime gives 24-hour text with two digits
  // in each part. Comparing clock hours would fail, as 12 PM comes before 1 PM. Null closes
  // nothing.
  const isOver = (part: Partial<ClockTime>) =>
    minTime !== null && writeTime({ ...time, ...part }) < minTime
  // An hour is tried with the period now chosen, so 1 is over in the afternoon when minTime is
  // "14:07", as it leads to "13:55". A period is tried at 11:55, its latest step; trying hour 12
  // would be wrong, since that is the first hour of a period.
  return (
    <Popover>
      <PopoverTrigger id={id} render={<Button variant="outline" className={className} />}>
        {hour}:{twoDigits(minute)} {period}
        <Clock />
      </PopoverTrigger>
      <PopoverPopup align="start">
        <div className="flex gap-4">
          <Choice
            label={hourLabel}
            value={hour}
            options={HOURS}
            isOver={(option) => isOver({ hour: option, minute: LAST_MINUTE })}
            onChange={(option) => change({ hour: option })}
          />
          <Choice
            label={minuteLabel}
            value={minute}
            options={MINUTES}
            write={twoDigits}
            isOver={(option) => isOver({ minute: option })}
            onChange={(option) => change({ minute: option })}
          />
          <Choice
            label="AM / PM"
            value={period}
            options={PERIODS}
            isOver={(option) => isOver({ hour: 11, minute: LAST_MINUTE, period: option })}
            onChange={(option) => change({ period: option })}
          />
        </div>
      </PopoverPopup>
    </Popover>
  )
}

interface ChoiceProps<Option> {
  label: string
  value: Option
  options: readonly Option[]
  /**
   * Left out, the option is shown as plain text, which suits hours and periods; minutes need their
   * leading zero.
   */
  write?(option: Option): string
  isOver(option: Option): boolean
  onChange(option: Option): void
}

/**
 * Takes numbers and texts alike, so one column serves hours, minutes and periods, and onChange
 * gets the same type as the options. More than four options are laid out in four columns; the two
 * periods stand one below the other.
 */
function Choice<Option extends string | number>(props: ChoiceProps<Option>) {
  const { label, value, options, write = String, isOver, onChange } = props
  return (
    <div className="grid content-start gap-1.5">
      <span aria-hidden className="text-muted-foreground text-xs">
        {label}
      </span>
      <RadioGroup
        aria-label={label}
        value={value}
        onValueChange={onChange}
        className={`grid gap-0.5 ${options.length > 4 ? 'grid-cols-4' : ''}`}
      >
        {options.map((option) => (
          <Radio.Root
            key={option}
            value={option}
            disabled={isOver(option)}
            nativeButton
            render={<button type="button" />}
            className="focus-ring disabled-look h-8 min-w-9 rounded-md px-1.5 text-sm tabular-nums hover:bg-accent data-checked:bg-primary data-checked:text-primary-foreground data-disabled:line-through"
          >
            {write(option)}
          </Radio.Root>
        ))}
      </RadioGroup>
    </div>
  )
}

const twoDigits = (value: number) => String(value).padStart(2, '0')

/**
 * Hours 0 and 12 leave no rest when divided by 12 and become 12; the period tells them apart.
 * Missing or unreadable parts count as 0, so an empty text is 12:00 AM. "12:58" gives 12:55 PM,
 * since 60 is no minute.
 */
function readTime(value: string): ClockTime {
  const [hours = 0, minutes = 0] = value.split(':').map((part) => Number.parseInt(part, 10) || 0)
  return {
    hour: hours % 12 || 12,
    minute: Math.min(Math.round(minutes / 5) * 5, LAST_MINUTE),
    period: hours < 12 ? 'AM' : 'PM',
  }
}

/**
 * Undoes readTime's hour: 12 % 12 is 0, so 12 AM is written "00" and 12 PM "12", while 11 PM gives
 * 11 + 12 = 23.
 */
const writeTime = ({ hour, minute, period }: ClockTime) =>
  `${twoDigits((hour % 12) + (period === 'PM' ? 12 : 0))}:${twoDigits(minute)}`

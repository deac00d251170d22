/*
 * Shows a time as a button whose popup has a column of hours and one of minutes, joined by a
 * column of halves where the language counts to twelve. The chosen time is not kept here: the text
 * is read into a 24-hour time on each draw, and a choice lays its part over that time, writes the
 * result as text and hands it to onChange. The same laying over, compared with minTime, decides
 * which options are closed.
 */
import { Radio } from '@base-ui/react/radio'
import { Clock } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { countsToTwelve, formatTime } from '../formatDate'
import { Popover, PopoverPopup, PopoverTrigger } from '../overlays/Popover'
import { Button } from './Button'
import { RadioGroup } from './RadioGroup'

const HOURS = Array.from({ length: 24 }, (_, hour) => hour)
/** On a clock that counts to twelve. */
const HOURS_OF_HALF = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 0]
/**
 * Each half is named by its first hour, so adding it to an hour from 0 to 11 gives the hour of the
 * day.
 */
const HALVES = [0, 12]
const MINUTES = [0, 5, 10, 15, 20, 25, 30, 35, 40, 45, 50, 55]
/**
 * Caps the rounding, and stands for a whole hour where it is asked whether that hour is over.
 */
const LAST_MINUTE = 55

interface ClockTime {
  /** 0 to 23. */
  hour: number
  minute: number
}

interface TimePickerProps {
  id?: string
  /** "HH:mm", as are `onChange` and `minTime`. */
  value: string
  onChange(value: string): void
  /** What the time is of. */
  label: string
  hourLabel: string
  minuteLabel: string
  /** Null when every time can be chosen. */
  minTime: string | null
  className?: string
}

/** A choice between times of whole five minutes, by the clock of the user's language. */
export function TimePicker(props: TimePickerProps) {
  const { id, value, onChange, label, hourLabel, minuteLabel, minTime, className } = props
  useTranslation() // draws it anew in another language
  const isHalved = countsToTwelve()
  // A value between two steps is shown rounded, but the owner's text stays as it is until
  // something is chosen.
  const time = readTime(value)
  const half = time.hour < 12 ? 0 : 12
  // The day only makes a full date of the time; formatTime tells nothing of it unless asked.
  const shown = formatTime(`2000-01-01T${writeTime(time)}`)
  // Parts left out stay as they are: at 14:30 a choice of hour 9 gives "09:30".
  const change = (part: Partial<ClockTime>) => onChange(writeTime({ ...time, ...part }))
  // The texts compare like times because both parts have two digits and the hour comes first;
  // minTime must be written so too. With "14:07", hour 13 is over since "13:55" sorts before it,
  // while 14 stays open through "14:55". A time equal to minTime is not over.
  const isOver = (part: Partial<ClockTime>) =>
    minTime !== null && writeTime({ ...time, ...part }) < minTime
  // The hour column deals in hours of the day even on a twelve-hour clock: after noon its options
  // are 13 to 23 and then 12, written as 1 to 11 and 12. Changing the half keeps the place on the
  // clock, so 14 becomes 14 % 12 + 0 = 2. A half is over once its last step is, 11:55 or 23:55.
  return (
    <Popover>
      <PopoverTrigger
        id={id}
        aria-label={`${label}: ${shown}`}
        render={<Button variant="outline" className={className} />}
      >
        {shown}
        <Clock />
      </PopoverTrigger>
      <PopoverPopup align="start" aria-label={label}>
        <div className="flex gap-4">
          <Choice
            label={hourLabel}
            value={time.hour}
            options={isHalved ? HOURS_OF_HALF.map((hour) => hour + half) : HOURS}
            columns={isHalved ? 'grid-cols-4' : 'grid-cols-6'}
            write={isHalved ? (hour) => String(hour % 12 || 12) : twoDigits}
            isOver={(hour) => isOver({ hour, minute: LAST_MINUTE })}
            onChange={(hour) => change({ hour })}
          />
          <Choice
            label={minuteLabel}
            value={time.minute}
            options={MINUTES}
            columns="grid-cols-4"
            write={twoDigits}
            isOver={(minute) => isOver({ minute })}
            onChange={(minute) => change({ minute })}
          />
          {isHalved && (
            <Choice
              label="AM / PM"
              value={half}
              options={HALVES}
              write={(option) => (option === 0 ? 'AM' : 'PM')}
              isOver={(option) => isOver({ hour: option + 11, minute: LAST_MINUTE })}
              onChange={(option) => change({ hour: (time.hour % 12) + option })}
            />
          )}
        </div>
      </PopoverPopup>
    </Popover>
  )
}

interface ChoiceProps {
  label: string
  value: number
  options: readonly number[]
  /** One below the other where it is left out. */
  columns?: string
  write(option: number): string
  isOver(option: number): boolean
  onChange(option: number): void
}

function Choice(props: ChoiceProps) {
  const { label, value, options, columns = '', write, isOver, onChange } = props
  return (
    <div className="grid content-start gap-1.5">
      <span aria-hidden className="text-muted-foreground text-xs">
        {label}
      </span>
      <RadioGroup
        aria-label={label}
        value={value}
        onValueChange={onChange}
        className={`grid gap-0.5 ${columns}`}
      >
        {options.map((option) => (
          <Radio.Root
            key={option}
            value={option}
            disabled={option !== value && isOver(option)} // the keyboard begins at the chosen one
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
 * What is no number counts as 0, so an empty text reads as 00:00. Minutes go to the nearest step
 * but not into the next hour: 58 would round to 60 and is held at 55.
 */
function readTime(value: string): ClockTime {
  const [hour = 0, minutes = 0] = value.split(':').map((part) => Number.parseInt(part, 10) || 0)
  return { hour, minute: Math.min(Math.round(minutes / 5) * 5, LAST_MINUTE) }
}

const writeTime = ({ hour, minute }: ClockTime) => `${twoDigits(hour)}:${twoDigits(minute)}`

import { isValid, parseISO } from 'date-fns'
import type { MonthKey } from '../../common/months'
import { i18n } from '../i18n/i18n'

/** The day of a date or time that the service gives as text. A mere date is that day everywhere. */
export const formatDate = (date: string): string => format(date, { dateStyle: 'medium' })

export const formatDateAndTime = (date: string): string =>
  format(date, { dateStyle: 'medium', timeStyle: 'short' })

/** Whether a day has two times twelve hours in the user's language. */
export const countsToTwelve = (): boolean =>
  new Intl.DateTimeFormat(i18n.language, { hour: 'numeric' }).resolvedOptions().hour12 === true

/** A time of day: 14:05 in Vietnamese, 2:05 PM in English. `date` says what is told of its day. */
export const formatTime = (
  time: Date | number | string,
  date: Pick<Intl.DateTimeFormatOptions, 'day' | 'month'> = {},
): string =>
  new Date(time).toLocaleString(i18n.language, {
    hour: countsToTwelve() ? 'numeric' : '2-digit',
    minute: '2-digit',
    ...date,
  })

export const formatMonth = (month: MonthKey): string =>
  format(month, { month: 'short', year: 'numeric' })

function format(date: string, style: Intl.DateTimeFormatOptions) {
  const time = parseISO(date)
  return isValid(time) ? time.toLocaleString(i18n.language, style) : date
}

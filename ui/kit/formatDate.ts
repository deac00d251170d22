import { isValid, parseISO } from 'date-fns'
import type { MonthKey } from '../../common/months'
import { i18n } from '../i18n/i18n'

/** The day of a date or time that the service gives as text. A mere date is that day everywhere. */
export const formatDate = (date: string): string => format(date, { dateStyle: 'medium' })

export const formatDateAndTime = (date: string): string =>
  format(date, { dateStyle: 'medium', timeStyle: 'short' })

export const formatMonth = (month: MonthKey): string =>
  format(month, { month: 'short', year: 'numeric' })

function format(date: string, style: Intl.DateTimeFormatOptions) {
  const time = parseISO(date)
  return isValid(time) ? time.toLocaleString(i18n.language, style) : date
}

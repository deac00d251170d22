import { isValid, parseISO } from 'date-fns'
import { i18n } from '../i18n/i18n'

/** The day of a date or time that the service gives as text. A mere date is that day everywhere. */
export function formatDate(date: string): string {
  const time = parseISO(date)
  return isValid(time) ? time.toLocaleDateString(i18n.language, { dateStyle: 'medium' }) : date
}

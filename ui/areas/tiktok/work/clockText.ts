import { dayKeyOf } from '../../../../common/tiktok'
import { i18n } from '../../../i18n/i18n'
import { formatTime } from '../../../kit/formatDate'

/** In English "1/2" may be either day, and in Vietnamese months have no names. */
const date = () =>
  ({ day: 'numeric', month: i18n.language === 'vi' ? 'numeric' : 'short' }) as const

/** A day with its year, for a heading or a field. */
export const dayText = (day: Date): string =>
  day.toLocaleDateString(
    i18n.language,
    i18n.language === 'vi'
      ? { day: '2-digit', month: '2-digit', year: 'numeric' }
      : { ...date(), year: 'numeric' },
  )

/** A time of day, with the date where it isn't this day's. */
export const clockText = (iso: string, day = dayKeyOf(new Date())): string =>
  formatTime(iso, dayKeyOf(new Date(iso)) === day ? {} : date())

/** A moment that may be days away; on the same day as `since` without its date. */
export function momentText(time: number | string, since?: number): string {
  const isSameDay = since !== undefined && dayKeyOf(new Date(time)) === dayKeyOf(new Date(since))
  return formatTime(time, isSameDay ? {} : date())
}

import { dayKeyOf } from '../../../../../common/tiktok'
import { i18n } from '../../../../i18n/i18n'
import { formatTime } from '../../../../kit/formatDate'

/** In English "1/2" may be either day, and in Vietnamese months have no names. */
const date = () =>
  ({ day: 'numeric', month: i18n.language === 'vi' ? 'numeric' : 'short' }) as const

/** A time of day, with the date where it isn't this day's. */
export const clockText = (iso: string, day = dayKeyOf(new Date())): string =>
  formatTime(iso, dayKeyOf(new Date(iso)) === day ? {} : date())

/** A moment that may be days away; on the same day as `since` without its date. */
export function momentText(time: number, since?: number): string {
  const isSameDay = since !== undefined && dayKeyOf(new Date(time)) === dayKeyOf(new Date(since))
  return formatTime(time, isSameDay ? {} : date())
}

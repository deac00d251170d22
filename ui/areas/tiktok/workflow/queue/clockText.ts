import { dayKeyOf } from '../../../../../common/tiktok'
import { i18n } from '../../../../i18n/i18n'

/** A time of day, with the date where it isn't this day's. */
export function clockText(iso: string, day = dayKeyOf(new Date())): string {
  const time = new Date(iso)
  return time.toLocaleString(i18n.language, {
    hour: 'numeric',
    minute: '2-digit',
    ...(dayKeyOf(time) !== day && { day: 'numeric', month: 'numeric' }),
  })
}

/** A moment that may be days away. */
export const momentText = (time: number): string =>
  new Date(time).toLocaleString(i18n.language, {
    day: 'numeric',
    month: 'long',
    hour: 'numeric',
    minute: '2-digit',
  })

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

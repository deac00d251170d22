/*
 * Tells a past time in the largest unit that fits at least once.
 */
import { i18n } from '../i18n/i18n'

/**
 * Largest first, as the first unit that fits is taken.
 */
const UNITS = [
  ['day', 86_400_000],
  ['hour', 3_600_000],
  ['minute', 60_000],
] as const

/** How long ago a time was, in whole units. */
export function formatTimeAgo(time: number, now = Date.now()): string {
  const passed = now - time
  const unit = UNITS.find(([, length]) => passed >= length)
  if (!unit) return i18n.t('projects.justNow')
  const [name, length] = unit
  const format = new Intl.RelativeTimeFormat(i18n.language, { numeric: 'auto' })
  // Rounded down, so 119 minutes are 1 hour ago; negative because the formatter takes that as
  // past.
  return format.format(-Math.floor(passed / length), name)
}

const UNITS = [
  ['day', 86_400_000],
  ['hour', 3_600_000],
  ['minute', 60_000],
] as const

/** How long ago a time was, in whole units; null for less than a minute. */
export function relativeTime(time: number, now: number, language: string): string | null {
  const passed = now - time
  const unit = UNITS.find(([, length]) => passed >= length)
  if (!unit) return null
  const [name, length] = unit
  const format = new Intl.RelativeTimeFormat(language, { numeric: 'auto' })
  return format.format(-Math.floor(passed / length), name)
}

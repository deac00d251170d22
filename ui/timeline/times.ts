/** As in 1:05.3, to the tenth of a second. */
export function formatTimecode(seconds: number): string {
  const tenths = Math.round(Math.max(0, seconds) * 10)
  const rest = ((tenths % 600) / 10).toFixed(1)
  return `${Math.floor(tenths / 600)}:${rest.padStart(4, '0')}`
}

/** As in 1:05, for what plays. */
export function formatClock(seconds: number): string {
  const whole = Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`
}

/** As in 02:05, to the nearest second. */
export function formatClockTime(sec: number): string {
  const whole = Math.max(0, Math.round(sec))
  return [Math.floor(whole / 60), whole % 60].map((part) => `${part}`.padStart(2, '0')).join(':')
}

/** Reads 75.5 and 1:15.5, also with a comma; null for anything else. */
export function parseTimecode(text: string): number | null {
  const [, minutes = '0', seconds] =
    /^(?:(\d+):)?(\d*\.?\d+|\d+\.)$/.exec(text.trim().replace(',', '.')) ?? []
  return seconds === undefined ? null : Number(minutes) * 60 + Number(seconds)
}

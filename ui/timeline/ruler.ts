const STEPS = [1, 2, 5, 10, 15, 30, 60, 120, 300, 600, 1800, 3600]
const FINE_STEPS = [0.1, 0.2, 0.5]
/** That many labels fit in the window. */
const MOST_LABELS = 12

export interface Tick {
  time: number
  /** Has a label. */
  major: boolean
}

/** Those between `from` and `to`, all in seconds. */
export function rulerTicks(duration: number, zoom: number, from = 0, to = duration): Tick[] {
  const steps = zoom > 1 ? [...FINE_STEPS, ...STEPS] : STEPS
  const step = steps.find((step) => duration / step <= MOST_LABELS * zoom) ?? 3600
  const first = Math.max(0, Math.ceil(from / (step / 2)))
  const last = Math.floor(Math.min(to, duration) / (step / 2))
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, index) => ({
    time: ((first + index) * step) / 2,
    major: (first + index) % 2 === 0,
  }))
}

/** As in 1:05, with the tenth of a second only where there is one. */
export function rulerLabel(seconds: number): string {
  const tenths = Math.round(seconds * 10)
  if (tenths <= 0) return '0'
  const whole = `${Math.floor(tenths / 600)}:${String(Math.floor((tenths % 600) / 10)).padStart(2, '0')}`
  return tenths % 10 === 0 ? whole : `${whole}.${tenths % 10}`
}

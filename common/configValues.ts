// What was stored, sent or shared, such as the settings of a title, may be old, damaged or by others.

export const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null

export const clampNumber = (value: unknown, min: number, max: number, fallback: number) =>
  typeof value === 'number' && Number.isFinite(value)
    ? Math.min(Math.max(value, min), max)
    : fallback

/** When a title starts in the video. */
export const clampStartSec = (value: unknown) => clampNumber(value, 0, 600, 0)

/** How long a title stays. */
export const clampHoldSec = (value: unknown, fallback = 5) => clampNumber(value, 0.5, 60, fallback)

export const textOr = <Fallback>(value: unknown, fallback: Fallback): string | Fallback =>
  typeof value === 'string' ? value : fallback

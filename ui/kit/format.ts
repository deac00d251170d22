/** The last part of a path of either platform. */
export const baseName = (path: string): string => path.replace(/^.*[\\/]/s, '')

/** In lower case, without the dot. */
export const extensionOf = (path: string): string =>
  path.slice(path.lastIndexOf('.') + 1).toLowerCase()

export const formatMegabytes = (bytes: number): string => `${(bytes / 1_048_576).toFixed(2)} MB`

export const UNLIMITED_THRESHOLD = 1_000_000_000

/** The service gives a balance without a limit as a very large number. */
export const isUnlimited = (value: number): boolean => value >= UNLIMITED_THRESHOLD

const grouped = new Intl.NumberFormat('vi-VN', { maximumFractionDigits: 0 })

export const formatCount = (value: number): string =>
  isUnlimited(value) ? '∞' : grouped.format(value)

export const formatVnd = (amount: number): string => `${grouped.format(amount)}₫`

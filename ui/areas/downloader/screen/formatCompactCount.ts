const compact = new Intl.NumberFormat('en', {
  notation: 'compact',
  minimumFractionDigits: 1,
  maximumFractionDigits: 1,
})

/** As on TikTok, in every language: 999, 1.0K, 2.5M. */
export const formatCompactCount = (count: number): string =>
  count < 1000 ? String(count) : compact.format(count)

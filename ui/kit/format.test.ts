/*
 * Checks rounding and grouping in Vietnamese style; 999,999,999.6 shows that a count is held
 * against the limit before it is rounded, not after.
 */
import { expect, test } from 'vitest'
import { baseName, formatCount, formatMegabytes, formatNumber, formatVnd } from './format'

test.each([
  [baseName('C:\\clips\\mở đầu.mp4'), 'mở đầu.mp4'],
  [formatMegabytes(1_572_864), '1,50 MB'],
  [formatNumber(6.54), '6,5'],
  [formatNumber(7), '7'],
  [formatCount(12_345.6), '12.346'],
  [formatCount(999_999_999.6), '1.000.000.000'],
  [formatCount(1e9), '∞'],
  [formatVnd(150_000), '150.000₫'],
])('%s', (text, expected) => {
  expect(text).toBe(expected)
})

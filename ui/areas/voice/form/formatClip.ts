/*
 * Turns a clip's length and size into short text, with one decimal written as the interface
 * language has it.
 */
import { i18n } from '../../../i18n/i18n'
import { megabytesWith } from '../../../kit/format'

const oneDigit = (value: number) =>
  value.toLocaleString(i18n.language, { minimumFractionDigits: 1, maximumFractionDigits: 1 })

export const formatClipSeconds = (seconds: number): string => `${oneDigit(seconds)}s`

export function formatClipSize(bytes: number): string {
  if (bytes < 1024) return `${bytes} B`
  // 1536 bytes give 1.5 KB in English.
  return bytes < 1_048_576 ? `${oneDigit(bytes / 1024)} KB` : megabytesWith(1)(bytes)
}

import { UNLIMITED_THRESHOLD } from '../../common/online'
import { i18n } from '../i18n/i18n'

/** The last part of a path of either platform. */
export const baseName = (path: string): string => path.replace(/^.*[\\/]/s, '')

/** Where a file of either platform lies. */
export const folderOf = (path: string): string => path.replace(/[\\/][^\\/]*$/, '')

/** In lower case, without the dot. */
export const extensionOf = (path: string): string =>
  path.slice(path.lastIndexOf('.') + 1).toLowerCase()

/** What a button says to who hears it alone, as in "Remove: clip.mp4". */
export const labelFor = (action: string, name?: string): string =>
  name ? `${action}: ${name}` : action

const FIRST_WORDS = 12

/** How a long text begins, to name it to who hears it. */
export function firstWords(text: string): string {
  const words = text.trim().split(/\s+/)
  const first = words.slice(0, FIRST_WORDS).join(' ')
  return words.length > FIRST_WORDS ? `${first}…` : first
}

/** Input methods differ in how they write Vietnamese: "ế" may be one character, two or three. */
export const comparable = (text: string): string => text.normalize().toLowerCase()

/** In the language of the page, with so many digits after the point. */
export const megabytesWith = (digits: number) => (bytes: number) => {
  const style = { minimumFractionDigits: digits, maximumFractionDigits: digits, useGrouping: false }
  return `${(bytes / 1_048_576).toLocaleString(i18n.language, style)} MB`
}

export const formatMegabytes = megabytesWith(2)

/** In the language of the page, with a digit after the point where there is one to tell. */
export const formatNumber = (value: number): string =>
  value.toLocaleString(i18n.language, { maximumFractionDigits: 1 })

/** A rate in percent, which decides about money and so is told to the last digit. */
export const formatRate = (percent: number): string =>
  percent.toLocaleString(i18n.language, { maximumFractionDigits: 3 })

export const isUnlimited = (value: number): boolean => value >= UNLIMITED_THRESHOLD

const grouped = new Intl.NumberFormat('vi-VN', { maximumFractionDigits: 0 })

export const formatCount = (value: number): string =>
  isUnlimited(value) ? '∞' : grouped.format(value)

export const formatVnd = (amount: number): string => `${grouped.format(amount)}₫`

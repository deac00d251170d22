/*
 * Checks dates and times as told in English and Vietnamese, including text that is no date, which
 * comes back unchanged.
 */
import { expect, test } from 'vitest'
import { i18n } from '../i18n/i18n'
import { formatDate, formatDateAndTime, formatMonth, formatTime } from './formatDate'

/**
 * Made from local time but written in UTC, where it may already be the next day; the tests expect
 * the local day.
 */
const lateInTheEvening = new Date(2026, 11, 31, 23, 59).toISOString()

test.each([
  ['2026-12-31', 'en', 'Dec 31, 2026'],
  ['2026-12-31 00:30:00', 'en', 'Dec 31, 2026'],
  [lateInTheEvening, 'en', 'Dec 31, 2026'],
  [lateInTheEvening, 'vi', '31 thg 12, 2026'],
  ['soon', 'en', 'soon'],
])('%s in %s is %s', async (date, language, shown) => {
  await i18n.changeLanguage(language)
  expect(formatDate(date)).toBe(shown)
})

test('a month is told with its year', async () => {
  await i18n.changeLanguage('vi')
  expect(formatMonth('2026-12')).toBe('thg 12 2026')
})

test.each([
  ['vi', ['00:05', '09:05', '14:05']],
  ['en', ['12:05 AM', '9:05 AM', '2:05 PM']],
])('in %s there is one clock, with the day and without', async (language, shown) => {
  await i18n.changeLanguage(language)
  // Midnight, a morning hour of one digit and an afternoon hour are where the two clocks differ in
  // writing.
  const times = [0, 9, 14].map((hour) => new Date(2027, 0, 31, hour, 5))
  // Some versions of the locale data put a narrow no-break space before AM and PM, which would not
  // equal a typed one.
  const plain = (text: string) => text.replace(/\s/g, ' ')
  expect(times.map((time) => plain(formatTime(time)))).toEqual(shown)
  times.forEach((time, index) => {
    expect(plain(formatDateAndTime(time.toISOString()))).toContain(shown[index])
    expect(plain(formatTime(time, { day: 'numeric', month: 'numeric' }))).toContain(shown[index])
  })
})

test('a time is told with its day', async () => {
  await i18n.changeLanguage('en')
  expect(formatDateAndTime(lateInTheEvening)).toMatch(/^Dec 31, 2026, 11:59\sPM$/)
  expect(formatDateAndTime('soon')).toBe('soon')
})

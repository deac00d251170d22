/*
 * Checks the rules for posting times against fixed moments in March 2026, passing the current time
 * in wherever a result depends on it. Times are built in local time, so the expected clock times
 * hold in any time zone.
 */
import { expect, test } from 'vitest'
import { defaultPostSettings } from '../../../../common/tiktok'
import {
  draftIssue,
  firstTimeOn,
  freeTime,
  normalizeInterval,
  renewedSettings,
  timesFor,
} from './schedule'

const at = (day: number, hour: number, minute = 0) => new Date(2026, 2, day, hour, minute).getTime()
const NOW = at(5, 12)

const settings = (first: number, scheduleIntervalMinutes = 15) => ({
  ...defaultPostSettings(),
  whenToPost: { kind: 'schedule' as const, dateISO: new Date(first).toISOString() },
  scheduleIntervalMinutes,
})

// 17 / 5 rounds to 3 steps, so 15; 18 / 5 rounds to 4, so 20. NaN falls back to the minimum.
test.each([
  [17, 15],
  [18, 20],
  [1441, 1440],
  [Number.NaN, 15],
])('an interval of %s minutes is one of %s', (minutes, expected) => {
  expect(normalizeInterval(minutes)).toBe(expected)
})

// 12:23 plus 25 minutes is 12:48, rounded up to 12:50. From 23:40 the first time is 00:05 on the
// next day, so the 5th has none left and gives 24:00.
test.each([
  { day: at(5, 18), now: at(5, 12, 23), first: '12:50' },
  { day: at(5, 23, 50), now: at(5, 23, 40), first: '24:00' },
  { day: at(6, 0), now: at(5, 23, 40), first: '00:05' },
  { day: at(6, 0), now: NOW, first: null },
])('no time can be chosen that TikTok would refuse: from $first', ({ day, now, first }) => {
  expect(firstTimeOn(new Date(day), now)).toBe(first)
})

test('the 21st video follows after a longer pause', () => {
  const times = timesFor(settings(at(5, 18)), 21, [])
  // Video 20 comes 19 × 15 = 285 minutes after 18:00, video 21 comes 300 + 20 = 320 minutes after.
  expect(times.slice(-2)).toEqual([at(5, 22, 45), at(5, 23, 20)])
})

// In the third case 17:50 pushes the post to 18:05, which is too near 18:15, so it ends at 18:30.
// A distance of exactly 15 minutes is enough, as 17:45 shows.
test.each([
  { taken: [], free: at(5, 18) },
  { taken: [at(5, 18), at(5, 18, 30)], free: at(5, 18, 15) },
  { taken: [at(5, 18, 15), at(5, 17, 50)], free: at(5, 18, 30) },
  { taken: [at(5, 17, 45), at(5, 20)], free: at(5, 18) },
  { taken: [at(4, 20), at(7, 18)], free: at(5, 18) },
])('a post takes its time, or the next that is free: $taken', ({ taken, free }) => {
  expect(freeTime(taken, at(5, 18), 15)).toBe(free)
})

// 19 × 720 minutes are 9.5 days, which end on the 15th, just 10 dates ahead. Thirty videos pass
// too, since only the first twenty count. The lead is checked even for an empty draft.
test.each([
  { first: at(5, 12, 26), interval: 720, count: 20, issue: null },
  { first: at(5, 12, 26), interval: 1440, count: 20, issue: 'scheduleTooFar' },
  { first: at(5, 12, 26), interval: 720, count: 30, issue: null },
  { first: at(5, 12, 24), interval: 15, count: 1, issue: 'scheduleLead' },
  { first: at(5, 11), interval: 15, count: 0, issue: 'scheduleLead' },
])('$count videos every $interval minutes: $issue', ({ first, interval, count, issue }) => {
  const videos = Array.from({ length: count }, (_, id) => ({ id: `${id}`, path: `/${id}.mp4` }))
  const draft = { videos, caption: '', settings: settings(first, interval) }
  expect(draftIssue(draft, [], NOW)).toBe(issue)
})

test.each([
  { name: 'has passed', first: NOW - 1, next: at(5, 13) },
  { name: 'has just come too close', first: NOW + 25 * 60_000 - 1, next: at(5, 12, 25) },
  { name: 'was just chosen too close', first: at(5, 12, 5), next: at(5, 12, 5) },
  { name: 'is far enough', first: at(5, 13), next: at(5, 13) },
])('a first time that $name', ({ first, next }) => {
  // The settings were last looked at 20 seconds earlier, when the limit was 12:24:40. A first time
  // just under 12:25 was still fine then and moves; 12:05 was already too close and stays.
  const renewed = renewedSettings(settings(first, 60), NOW - 20_000, NOW)
  expect(renewed).toEqual(settings(next, 60))
})

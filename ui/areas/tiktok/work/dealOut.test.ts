/*
 * Checks how a draft's videos are spread over today and the following days, and which entries of a
 * stored plan become upload jobs. The cases call `splitTodayAndPlan` or `planEntriesToJobs` with a
 * fixed clock and plain objects, so no store or service takes part. The small builders below make
 * profiles, settings and plan entries whose days are days of March 2026, and the expectations
 * count in those days.
 */
import { expect, test } from 'vitest'
import { dayKeyOf, defaultPostSettings, type UploadPlanEntry } from '../../../../common/tiktok'
import { planEntriesToJobs, splitTodayAndPlan } from './dealOut'
import { daysBetween, scheduledAt } from './schedule'
import type { TikTokProfile } from './tiktokProfiles'

/**
 * Months count from 0, so 2 is March, and a day below 1 reaches back: day -3 is February 25. The
 * time is local, as in the code that reads the days.
 */
const at = (day: number, hour: number) => new Date(2026, 2, day, hour)
const NOW = at(5, 12).getTime()

const profile = (id: string) => ({ id, label: id, username: null }) as TikTokProfile
const settings = (first: Date) => ({
  ...defaultPostSettings(),
  whenToPost: { kind: 'schedule' as const, dateISO: first.toISOString() },
})

/**
 * With `createdAt` at 0, lateness counts from the day the entry was due, as `daysSince` takes the
 * later of the two.
 */
const planned = (id: string, day: number, profileId = 'A'): UploadPlanEntry => ({
  id,
  profileId,
  projectId: 'p1',
  day: dayKeyOf(at(day, 0)),
  createdAt: 0,
  videoPath: `/${id}.mp4`,
  videoName: '',
  caption: '',
  settings: settings(at(day, 18)),
})

// Planning starts on March 6, the day after `NOW`. The 12 planned before take room on that day, so
// 45 videos fall into 8, 20 and 17.
test.each([
  { count: 25, remaining: 20, before: 0, days: [5] },
  { count: 45, remaining: 0, before: 0, days: [20, 20, 5] },
  { count: 45, remaining: 0, before: 12, days: [8, 20, 17] },
])('$count videos, $remaining of them today, with $before planned', (given) => {
  const { count, remaining, before, days } = given
  const videos = Array.from({ length: count }, (_, id) => ({ id: `${id}`, path: `/${id}.mp4` }))
  const plan = Array.from({ length: before }, (_, id) => planned(`before ${id}`, 6))
  const dealt = splitTodayAndPlan(
    {
      profile: profile('A'),
      remaining,
      taken: new Map(),
      draft: { videos, caption: '', settings: settings(at(5, 18)) },
    },
    { projectId: 'p1', plan, now: NOW },
  )
  expect(dealt.jobs).toHaveLength(remaining)
  expect(
    days.map((_, i) => dealt.planned.filter(({ day }) => day === `2026-03-0${6 + i}`).length),
  ).toEqual(days)
})

// In the case "later", 20 videos go up on March 6 and appear from March 8 on. The 21st goes up a
// day later and so appears on March 9.
test.each([
  { name: 'on the day of the upload', first: 6, remaining: 0, count: 3, days: [6, 6, 6] },
  { name: 'before that', first: 5, remaining: 0, count: 3, days: [6, 6, 6] },
  { name: 'later', first: 8, remaining: 0, count: 21, days: [8, ...Array(19).fill(8), 9] },
  { name: 'after a share of today', first: 6, remaining: 1, count: 2, days: [6, 7] },
])('what is to appear $name appears on day $days.0', ({ first, remaining, count, days }) => {
  const videos = Array.from({ length: count }, (_, id) => ({ id: `${id}`, path: `/${id}.mp4` }))
  const { jobs, planned } = splitTodayAndPlan(
    {
      profile: profile('A'),
      remaining,
      taken: new Map(),
      draft: { videos, caption: '', settings: settings(at(first, 9)) },
    },
    { projectId: 'p1', plan: [], now: NOW },
  )
  const times = [...jobs, ...planned].map(({ settings }) => new Date(scheduledAt(settings) ?? 0))
  expect(times.map((time) => time.getDate())).toEqual(days)
  expect(times[0]?.getHours()).toBe(9)
})

// At 240 minutes apart, the last of 100 videos appears 99 × 4 = 396 hours after the first, so
// later videos must be uploaded on later days.
test('no video goes to TikTok before it takes the time at which that appears', () => {
  const videos = Array.from({ length: 100 }, (_, id) => ({ id: `${id}`, path: `/${id}.mp4` }))
  const form = { ...settings(at(5, 18)), scheduleIntervalMinutes: 240 }
  const { planned } = splitTodayAndPlan(
    {
      profile: profile('A'),
      remaining: 20,
      taken: new Map(),
      draft: { videos, caption: '', settings: form },
    },
    { projectId: 'p1', plan: [], now: NOW },
  )
  const daysAhead = planned.map(({ day, settings }) =>
    daysBetween(Date.parse(`${day}T00:00`), scheduledAt(settings) ?? 0),
  )
  expect([planned.length, Math.max(...daysAhead)]).toEqual([80, 10])
})

test('only what is due and may be posted leaves the plan', () => {
  // "old" was due 8 days ago, one more than is allowed. "late" moves to today at 18:00, which
  // pushes "due" to 18:15.
  const plan = [
    ...[planned('old', -3), planned('late', 4), planned('done', 5), planned('due', 5)],
    ...[planned('no room', 5), planned('nobody', 5, 'gone'), planned('off', 5, 'B')],
    planned('tomorrow', 6),
  ]
  const accounts = [
    { profile: profile('A'), remaining: 2, taken: new Map() },
    { profile: profile('B'), remaining: 0, taken: new Map() },
  ]
  const due = planEntriesToJobs(plan, accounts, ({ id }) => id === 'done', NOW)
  expect(due.jobs).toMatchObject([
    { id: 'late', settings: settings(at(5, 18)) },
    { id: 'due', settings: settings(new Date(2026, 2, 5, 18, 15)) },
  ])
  // Those without room or an account are in none of the three lists, so they stay in the plan.
  expect(due.settled.map(({ id }) => id)).toEqual(['done'])
  expect(due.lost.map(({ id }) => id)).toEqual(['old'])
})

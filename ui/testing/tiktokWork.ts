/*
 * Takes a test from nothing to videos being posted. `startShop` sets the clock and the host,
 * `openWork` starts the work on that host's project and waits until it is ready, and `openAndPost`
 * adds videos and starts them. The clock and the host must be there first, so `startShop` comes
 * before the other two. The remaining helpers build input, or shorten the state to strings that
 * are easy to compare.
 */
import { expect, inject, onTestFinished, vi } from 'vitest'
import { defaultPostSettings, type PostSettings, type TikTokProfile } from '../../common/tiktok'
import { sampleAccount } from '../areas/tiktok/gallery/sampleAccount'
import { listProfiles, removeProfile, upsertProfile } from '../areas/tiktok/work/tiktokProfiles'
import { tiktokWork } from '../areas/tiktok/work/tiktokWork'
import { stubTikTokHost } from './tiktokHost'

export const MINUTE_MS = 60_000

/**
 * Months count from 0, so `at(12)` is noon on 5 March 2026 in local time, and `at(9, 30, 6)` is
 * half past nine the day after.
 */
export const at = (hour: number, minute = 0, day = 5) => new Date(2026, 2, day, hour, minute)

/** At noon, with two accounts, and a host that posts at once. */
export function startShop() {
  // Only these are faked; promises and microtasks go on as usual.
  vi.useFakeTimers({
    toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
    now: at(12),
  })
  onTestFinished(() => void vi.useRealTimers())
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  const host = stubTikTokHost()
  // Accounts that are still listed would otherwise mix with the two of this test.
  for (const { id } of listProfiles()) removeProfile(id)
  for (const id of ['B', 'A']) upsertProfile(account(id))
  return host
}

export type Shop = ReturnType<typeof startShop>

export const account = (id: string): TikTokProfile => ({ ...sampleAccount(`shop_${id}`), id })

/** Waits until this holds, while the clock of the test goes on. However slow the computer, that is no failure. */
export const until = (check: () => void): Promise<void> =>
  vi.waitFor(check, { timeout: inject('longestWaitMs') })

/**
 * `changes` come last, so they can replace the schedule too.
 */
export const settings = (first: Date, changes: Partial<PostSettings> = {}): PostSettings => ({
  ...defaultPostSettings(),
  whenToPost: { kind: 'schedule', dateISO: first.toISOString() },
  ...changes,
})

/**
 * `paths('A', 2)` gives `/films/A1.mp4` and `/films/A2.mp4`, which `nameOf` shortens to "A1" and
 * "A2".
 */
export const paths = (account: string, count: number) =>
  Array.from({ length: count }, (_, index) => `/films/${account}${index + 1}.mp4`)

/**
 * Stopping is arranged before the wait, so the work also ends when it never becomes ready.
 */
export async function openWork(host: Shop) {
  const work = await tiktokWork.start(host.project)
  onTestFinished(work.stop)
  await until(() => expect(work.state.get().isReady).toBe(true))
  return {
    ...work,
    get: work.state.get,
    done: () => until(() => expect(work.state.get().busy).toBe(false)),
  }
}

export type Opened = Awaited<ReturnType<typeof openWork>>

/** With so many videos for each account, which are being posted. */
export async function openAndPost(host: Shop, videos: Record<string, number>): Promise<Opened> {
  const work = await openWork(host)
  for (const [account, count] of Object.entries(videos)) {
    // One account after another, and all of them before the start.
    await work.actions.addVideos(account, paths(account, count))
  }
  await work.actions.start()
  return work
}

/**
 * Drops everything up to the last slash, and ".mp4".
 */
export const nameOf = ({ videoPath }: { videoPath: string }) => videoPath.replace(/.*\/|\.mp4/g, '')

/** Such as "A1 failed TikTokLoginExpired". */
export const rowsOf = ({ get }: Opened) =>
  get().rows.map((row) => [nameOf(row), row.status, row.errorCode].filter(Boolean).join(' '))

/**
 * Undefined for an account that has no draft.
 */
export const inDraft = ({ get }: Opened, account: string) =>
  get().drafts[account]?.videos.map(({ path }) => nameOf({ videoPath: path }))

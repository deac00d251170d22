/*
 * Checks who is still offered the retired tools and until when, with a fake clock and a sample
 * user whose account and project ages are set by each case.
 */
import { act, type ReactNode } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { SampleUser } from '../gallery/SampleUser'
import { renderHook } from '../testing/render'
import { useLegacyToolsWindow } from './legacyTools'

const HOUR = 3_600_000
const DAY = 24 * HOUR
const CLOSES_AT = new Date(2026, 9, 15).getTime()
const NOW = CLOSES_AT - 10 * DAY

// Clears the stored first look, which would otherwise set the cutoff for the next test.
beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers({ now: NOW })
})
afterEach(() => vi.useRealTimers())

function readWindow(userCreatedAt: number | null, ...projectsCreatedAt: number[]) {
  const user = { id: 'u1', name: '', email: '', image: null, createdAt: userCreatedAt }
  const projects = projectsCreatedAt.map((createdAt) => {
    return { id: String(createdAt), name: '', createdAt, updatedAt: createdAt }
  })
  return renderHook(useLegacyToolsWindow, ({ children }: { children: ReactNode }) => (
    <SampleUser user={user} projects={projects}>
      {children}
    </SampleUser>
  ))
}

const OLD = NOW - 2 * DAY
/**
 * The cutoff is a day before the first look, so this falls one hour after it and counts as new.
 */
const YOUNG = NOW - DAY + HOUR

test.each<[string, number | null, number[], boolean]>([
  ['a user and a project from before', OLD, [YOUNG, OLD], true],
  ['a user of unknown age with a project from before', null, [OLD], true],
  ['a new user', YOUNG, [OLD], false],
  ['a user with new projects only', OLD, [YOUNG], false],
  ['a user without projects', OLD, [], false],
])('%s', async (_, user, projects, available) => {
  expect((await readWindow(user, ...projects)).current.available).toBe(available)
})

test('what was new at the first look stays new', async () => {
  await readWindow(OLD, YOUNG)
  // Counted from this later day, the cutoff would be NOW + 4 days and the project would pass as
  // old; the stored first look prevents that.
  vi.setSystemTime(NOW + 5 * DAY)
  expect((await readWindow(OLD, YOUNG)).current.available).toBe(false)
})

test('the window closes by itself', async () => {
  vi.setSystemTime(CLOSES_AT - HOUR / 2)
  const legacyWindow = await readWindow(null, OLD)
  // The timer waits for the time left plus 1000 ms, so at the closing moment itself the hook
  // hasn't rendered anew.
  await act(async () => vi.advanceTimersByTime(HOUR / 2))
  expect(legacyWindow.current.available).toBe(true)
  await act(async () => vi.advanceTimersByTime(1000))
  expect(legacyWindow.current).toEqual({ available: false, closesAt: CLOSES_AT })
})

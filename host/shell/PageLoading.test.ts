/*
 * Drives a real PageLoading with a fake page and session, where emitted events stand for what a
 * browser reports and `routes` records each navigation. The mocked timers let a test decide when a
 * load's deadline or the pause before the next load ends, so no real time passes.
 */
import { EventEmitter } from 'node:events'
import { setTimeout } from 'node:timers/promises'
import type { CDPSession, Page } from 'puppeteer-core'
import { beforeEach, expect, test, vi } from 'vitest'
import { WINDOW_ORIGIN } from './LoopbackServer'
import { PageLoading } from './PageLoading'

vi.mock('node:timers/promises', () => ({ setTimeout: vi.fn() }))

/** Ends the time that the latest load has. */
let endTime: () => void
/** Ends the pause before the next load; without it, there is no pause. */
let pause: Promise<void> | undefined
beforeEach(() => {
  pause = undefined
  vi.mocked(setTimeout).mockImplementation((_, value, options) => {
    // PageLoading passes `ref: false` for a load's deadline alone; the pause before a load comes
    // without options.
    if (options?.ref !== false) return Promise.resolve(pause as never)
    return new Promise((resolve) => {
      endTime = () => resolve(value as never)
    })
  })
})

/** A window at "/tiktok", and the routes that it loads from now on. */
function openWindow(errorText?: string) {
  const frame = { url: () => `${WINDOW_ORIGIN}/tiktok` }
  const page = Object.assign(new EventEmitter(), {
    mainFrame: () => frame,
    url: frame.url,
    evaluate: async () => true,
  })
  const routes: (string | null)[] = []
  const send = async (_: string, { url }: { url: string }) => {
    routes.push(new URL(url).searchParams.get('route'))
    // Without a `loaderId`, PageLoading would also send `Page.reload`, which has no parameters to
    // destructure here.
    return { loaderId: 'a', errorText }
  }
  const loading = new PageLoading(`${WINDOW_ORIGIN}/start?`)
  loading.follow(page as unknown as Page, { send } as unknown as CDPSession)
  // This sets the route to come back to, and counts only because `mainFrame()` returns the same
  // object.
  page.emit('framenavigated', frame)
  return { loading, page, routes }
}

/** Until all that follows from what has happened is done. */
const settled = () => new Promise(setImmediate)

test('a page that never loads is left alone in the end, until its user asks for the window', async () => {
  const { loading, page, routes } = openWindow('net::ERR_FAILED')
  await loading.loadIfGivenUp()
  expect(routes).toEqual([])
  await loading.load()
  await settled()
  // The first load and one retry keep the route; from the second retry on it is '/', for retries 2
  // to 7.
  const all = ['/tiktok', '/tiktok', ...Array(6).fill('/')]
  expect(routes).toEqual(all)
  page.emit('error', new Error('crashed'))
  await settled()
  expect(routes).toEqual(all)
  await loading.loadIfGivenUp()
  await settled()
  expect(routes).toEqual([...all, ...Array(8).fill('/')])
})

test('a page that is too slow is loaded again, and one that is there stays', async () => {
  const { loading, page, routes } = openWindow()
  await loading.load()
  endTime()
  await settled()
  expect(routes).toEqual(['/tiktok', '/tiktok'])
  page.emit('load')
  await settled()
  // The load event made the stage idle, so this deadline belongs to a load no longer awaited.
  endTime()
  await settled()
  expect(routes).toHaveLength(2)
})

test('a window that closes before the next load stays closed', async () => {
  const { loading, page, routes } = openWindow()
  let endPause = () => {}
  pause = new Promise((resolve) => {
    endPause = resolve
  })
  page.emit('error', new Error('crashed'))
  // This replaces the stage that was due, so the end of the pause finds another one and loads
  // nothing.
  loading.stop()
  endPause()
  await settled()
  expect(routes).toEqual([])
})

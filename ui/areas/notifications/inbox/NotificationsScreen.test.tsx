/*
 * Drives the gallery's notifications page in a real document, by pressing buttons by their text.
 * Each test first picks a scene, then polls the rows until the answer has come.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { i18n } from '../../../i18n/i18n'
import { Toaster } from '../../../kit/overlays/Toaster'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { NotificationsPage } from '../gallery/NotificationsPage'

// The tests press and compare English texts.
await i18n.changeLanguage('en')

beforeEach(async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  await render(
    <>
      <NotificationsPage />
      <Toaster />
    </>,
  )
})

const main = () => document.querySelector('main')
/**
 * Rows are told from other buttons by the time inside them.
 */
const rows = () => document.querySelectorAll('main button:has(time)').length
const unreadRows = () => document.querySelectorAll('main .font-semibold').length

test('turns to the last page and back', async () => {
  await press('Several pages')
  // Pages of 10, 10 and 5 rows. The third Next is pressed on the last page and must change
  // nothing.
  for (const [button, count, place] of [
    ['Next', 10, 'Page 2/3'],
    ['Next', 5, 'Page 3/3'],
    ['Next', 5, 'Page 3/3'],
    ['Previous', 10, 'Page 2/3'],
  ] as const) {
    await press(button)
    // Polled, because the previous page stays visible until the next has loaded.
    await expect.poll(rows).toBe(count)
    expect(main()?.textContent).toContain(place)
  }
})

test('marks all as read, or says that it could not', async () => {
  await press('Marking fails')
  await expect.poll(unreadRows).toBe(2)
  await press('Mark all as read')
  await expect.poll(() => document.body.textContent).toContain("Couldn't mark the notifications")
  // The failed attempt must leave both rows unread; the second attempt then succeeds in the same
  // scene.
  expect(unreadRows()).toBe(2)
  await press('Mark all as read')
  await expect.poll(unreadRows).toBe(0)
})

test.each([
  ['No notification', 'No notifications yet'],
  ['Not loaded', "Couldn't load notifications."],
])('%s: says so, without rows', async (scene, text) => {
  await press(scene)
  await expect.poll(() => main()?.textContent).toContain(text)
  expect(rows()).toBe(0)
})

/*
 * Signs in once and follows notifications from the service to the desktop, the unread badge and
 * the page that a click opens. The application stays open for all tests, and so does its list of
 * recorded calls. The link cases therefore count on the first test having opened exactly one web
 * address, and on nothing being added to it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startApplication } from './support/application'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
beforeAll(async () => {
  app = await startApplication()
  await signIn(app)
  // Waiting begins before the reload, since the answer could otherwise arrive before anyone
  // listens for it.
  const isRegistered = app.page.waitForResponse(
    // The browser first asks with OPTIONS whether the page may register.
    (response) => response.url().endsWith('/push/token') && response.request().method() === 'POST',
  )
  await app.page.reload()
  await isRegistered
})
afterAll(() => app.stop())

const sees = (title: string) => app.page.waitForSelector(`h1::-p-text(${title})`)
const place = () => app.page.evaluate(() => location.pathname + location.search + location.hash)
const unread = () =>
  app.page.$$eval('[data-slot=badge]', (badges) => badges.map((badge) => badge.textContent))

/** Leaves the signed-in user a notification, and clicks it on their desktop. */
async function sendAndClick(notification: { title: string; link?: string }) {
  const token = await app.page.evaluate(() => api.secrets.load())
  // Calls of earlier notifications stay in the list, so the new one is recognised by the count
  // growing by one.
  const before = app.callsOf('notify').length
  await fetch(`${app.service.address}/server/notifications`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${token}` },
    body: JSON.stringify({ body: 'Xem ngay', ...notification }),
  })
  await expect.poll(() => app.callsOf('notify')).toHaveLength(before + 1)
  // The third argument is the function that the desktop would run on a click; calling it stands
  // for the user.
  const [title, body, click] = app.callsOf('notify').at(-1) as [string, string, () => void]
  expect([title, body]).toEqual([notification.title, 'Xem ngay'])
  // The badge must say 1 here, so a notification left unread by an earlier call would fail this
  // one. The click then has to clear it.
  await expect.poll(unread).toEqual(['1'])
  click()
  await expect.poll(unread).toEqual([])
}

test('a notification reaches the desktop and the unread count, and a click opens its link', async () => {
  await sendAndClick({ title: 'Cài đặt mới', link: '/settings' })
  await sees('Settings')

  await sendAndClick({ title: 'Trên web', link: 'https://example.com/?a=1' })
  expect(app.callsOf('openUrl')).toEqual([['https://example.com/?a=1']])
  // A web link goes to the browser of the user, and the page stays where the previous click left
  // it.
  expect(await place()).toBe('/settings')

  await sendAndClick({ title: 'Không có liên kết' })
  await sees('Notifications')
  const rows = await app.page.$$eval('main button time', (times) =>
    times.map((time) => time.previousElementSibling?.textContent),
  )
  // The newest comes first, and clicked notifications remain in the list.
  expect(rows).toEqual(['Không có liên kết', 'Trên web', 'Cài đặt mới'])
})

// Paths of this page keep their query but lose their fragment. Browsers read a backslash as a
// slash and drop tabs, so '/\t/example.com' would become '//example.com', which is another host.
// '/%E0%A4%A' ends in an incomplete escape and cannot be decoded.
test.each([
  ['/projects?x=1', '/projects?x=1'],
  ['projects', '/projects'],
  ['/projects#key=x', '/projects'],
  ['//example.com/settings', '/'],
  ['/\\example.com', '/'],
  ['/\t/example.com', '/'],
  ['//', '/'],
  ['http://example.com', '/'],
  ['HTTPS://example.com', '/'],
  ['javascript:document.title="x"', '/'],
  ['data:text/html,x', '/'],
  ['/%E0%A4%A', '/'],
])('the link %j leads to %j of this page', async (link, expected) => {
  const open = (link: string) =>
    app.window.send('push:open', { notificationId: null, title: '', body: '', link })
  // Starting from /settings makes a move to '/' visible; from '/' a link that did nothing would
  // pass too.
  open('/settings')
  await expect.poll(place).toBe('/settings')
  // A full load would create another document, so the comparison at the end shows that the link
  // was followed without one.
  const page = await app.page.evaluateHandle(() => document)
  open(link)
  await expect.poll(place).toBe(expected)
  expect(await page.evaluate((before) => before === document)).toBe(true)
  expect(app.callsOf('openUrl')).toEqual([['https://example.com/?a=1']])
})

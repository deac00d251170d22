/*
 * Tests referrals and teams between two users of one running application. Lan acts through the
 * page, while Minh acts by direct requests with the token from his sign-in. What one does in the
 * page is then checked through what the service tells the other.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startApplication } from './support/application'
import { openedPage } from './support/browser'
import { signIn } from './support/signIn'

let app: Awaited<ReturnType<typeof startApplication>>
let minh: string
beforeAll(async () => {
  app = await startApplication({ ownDesktop: true })
  minh = await signIn(app, 'Minh')
  await signIn(app, 'Lan')
  await app.page.reload()
})
afterAll(() => app.stop())

const press = (text: string) => app.page.locator(`::-p-text(${text})`).click()

/** With a body, it posts that. */
async function askAsMinh(path: string, body?: object) {
  const answer = await fetch(`${app.service.address}/server/${path}`, {
    method: body ? 'POST' : 'GET',
    headers: { Authorization: `Bearer ${minh}` },
    body: body && JSON.stringify(body),
  })
  // The status is not looked at, so a refusal shows up in the expectations on the answer.
  return answer.json()
}

test('a pasted link, however long, credits the one whose code it has', async () => {
  await askAsMinh('referrals/me/code', { code: 'ten-ban' })
  await press('Collaborator')
  const field = await app.page.waitForSelector('input[placeholder="Referral code or link"]')
  await field?.focus()
  // The repeated part alone has 80 characters. The code is written `Ten-Ban` here but was set as
  // `ten-ban`, so the match must not depend on case.
  const link = `https://shop.example.com/${'gia-'.repeat(20)}?ref=Ten-Ban&x=1`
  await app.page.keyboard.sendCharacter(link) // at once, as a paste does
  await press('Confirm')
  await app.page.waitForSelector('input[placeholder="Referral code or link"]', { hidden: true })
  expect((await askAsMinh('referrals/me/referees')).users).toMatchObject([{ name: 'Lan' }])
})

test('“Manage team” leads to a page that takes somebody in', async () => {
  await press('Lan')
  await press('Manage team')
  const team = await openedPage(app.page.browser(), (url) => url.includes('/team/'))
  await team.locator('button[name=taken]').click()
  await team.waitForSelector('button[name=gone]')
  // Minh's list must hold Lan's team beside his own, in this order.
  expect((await askAsMinh('teams/me')).teams).toMatchObject([{ name: 'Minh' }, { name: 'Lan' }])
})

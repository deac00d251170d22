/*
 * Drives the team routes through a router held in memory, with two accounts signed in and no
 * server listening. One user opens the page of their team and takes the other in with its form;
 * the test then looks at which designs each of them finds before and after the other is let go.
 * The steps build on each other: the page's address, its form token and the designs stored on the
 * way are used to the end.
 */
import { expect, test } from 'vitest'
import { createRouter } from './router'
import { digestOf } from './session'
import { type Account, emptyState, newAccount } from './state'

/** A service at which Lan and Minh are signed in. */
function start() {
  const [lan, minh] = [newAccount('Lan'), newAccount('Minh', 'minh@example.com')]
  const accounts = [lan, minh]
  // The user's id doubles as the token. Its digest is stored with the session, so `ask` signs in
  // by sending the id itself.
  const sessions = accounts.map(({ user: { id } }) => ({ tokenDigest: digestOf(id), userId: id }))
  const service = createRouter({ ...emptyState(), accounts, sessions })
  const browse = (address: string, init?: RequestInit) =>
    service.fetch(new Request(new URL(address, 'http://127.0.0.1'), init))
  async function ask({ user }: Account, path: string, body?: object) {
    // An empty object is truthy, so passing `{}` still makes a POST.
    const answer = await browse(`/server/${path}`, {
      method: body ? 'POST' : 'GET',
      headers: { Authorization: `Bearer ${user.id}` },
      body: body && JSON.stringify(body),
    })
    return answer.json()
  }
  const designsOf = async (account: Account) =>
    (await ask(account, 'title-templates')).templates.map(
      ({ name, mine, shared }: Record<string, unknown>) => [name, mine, shared],
    )
  return { lan, minh, browse, ask, designsOf }
}

test('a team takes somebody in, who finds what is shared there, and lets them go', async () => {
  const { lan, minh, browse, ask, designsOf } = start()
  const { url } = await ask(lan, 'teams/page', {})
  // `service.fetch` follows no redirects, so the page's address can be read from `Location`. The
  // first visit uses the address up, and the next one gets 404.
  const opened = (await browse(url)).headers.get('Location') ?? ''
  expect((await browse(url)).status).toBe(404) // others can read with which address a browser started
  const page = async () => (await browse(opened)).text()
  expect(await page()).toContain(`name="taken" value="${minh.user.id}"`)

  const send = (body: Record<string, string>) =>
    browse(opened, { method: 'POST', body: new URLSearchParams(body) })
  const { searchParams } = new URL(opened, 'http://127.0.0.1')
  const formToken = searchParams.get('form') ?? ''
  // Without the form token the post is refused, even at the right address.
  expect((await send({ taken: minh.user.id })).status).toBe(403)
  // Sent twice on purpose: the second finds Minh already taken in, which the page then says, and
  // Lan's team is still listed just once below.
  await send({ formToken, taken: minh.user.id })
  await send({ formToken, taken: minh.user.id })
  expect(await page()).toContain(`name="gone" value="${minh.user.id}"`)
  expect(await page()).toContain('cũng đã ở trong team')

  const { teams } = await ask(minh, 'teams/me')
  expect(teams).toMatchObject([
    { name: 'Minh', role: 'owner', isActive: true },
    { name: 'Lan', role: 'member', isActive: false },
  ])
  const design = { templateId: 'freeform', config: '{}' }
  await ask(lan, 'title-templates', { ...design, name: 'Váy', shared: true })
  // `takeIn` appends, so Minh's own team is at 0 and Lan's at 1. It stays inactive until this
  // switch.
  await ask(minh, 'teams/switch', { teamId: teams[1].teamId })
  expect(await designsOf(minh)).toEqual([['Váy', false, true]])
  await ask(minh, 'title-templates', { ...design, name: 'Son', shared: true })
  await ask(minh, 'title-templates', { ...design, name: 'Nháp', shared: false })

  await send({ formToken, gone: minh.user.id })
  expect((await ask(minh, 'teams/me')).teams).toMatchObject([{ name: 'Minh', isActive: true }])
  // Both now have a design of their own called Son, which Minh had shared: Lan's is still shared,
  // Minh's is not. Nháp was not shared and went with Minh alone.
  expect(await designsOf(minh)).toEqual([
    ['Nháp', true, false],
    ['Son', true, false],
  ])
  expect(await designsOf(lan)).toEqual([
    ['Son', true, true],
    ['Váy', true, true],
  ])
})

import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { formatLinkCode } from '../common/account'
import type { DeviceCode } from '../common/online'
import { createRouter } from './router'
import { emptyState, newAccount } from './state'

const ORIGIN = 'http://127.0.0.1:1'

let state: ReturnType<typeof emptyState>
let service: ReturnType<typeof createRouter>
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  state = emptyState()
  service = createRouter(state, { userName: 'lan' })
})
afterEach(() => {
  vi.useRealTimers()
})

const ask = (address: string, init?: RequestInit) =>
  service.fetch(new Request(new URL(address, ORIGIN), init))

const post = (path: string, body: object, token?: string) =>
  ask(`/server${path}`, {
    method: 'POST',
    headers: token ? { Authorization: `Bearer ${token}` } : {},
    body: JSON.stringify(body),
  })

const getSession = (token: string) =>
  ask('/server/auth/get-session', { headers: { Authorization: `Bearer ${token}` } })

async function initiate(deviceName = 'LAN-LAPTOP') {
  const answer = await post('/device/initiate', { deviceName })
  return (await answer.json()) as Required<DeviceCode>
}

/** As the application does, which then opens the page in the browser. */
async function initiateAndOpen(deviceName?: string) {
  const login = await initiate(deviceName)
  return { ...login, page: service.addressForUser(login.verificationUrl) }
}
type OpenLogin = Awaited<ReturnType<typeof initiateAndOpen>>

async function check(code: string) {
  const answer = await ask(`/server/device/check?code=${code}`)
  return answer.ok ? answer.json() : answer.status
}

/** Presses a button of the approval page, having typed over what is there. */
async function press(
  address: string,
  answer: 'allow' | 'deny',
  typed: Record<string, string> = {},
) {
  const page = await (await ask(address)).text()
  const fields = page.matchAll(/<input[^>]*name="(\w+)"[^>]*value="([^"]*)"/g)
  const form = Object.fromEntries(Array.from(fields, ([, name, value]) => [name, value]))
  return ask(address, { method: 'POST', body: new URLSearchParams({ ...form, answer, ...typed }) })
}

async function signIn(typed?: Record<string, string>) {
  const { code, page } = await initiateAndOpen()
  await press(page, 'allow', typed)
  return (await check(code)).sessionToken as string
}

test('one press on the page signs the computer in, and only it learns the token', async () => {
  const { code, userCode, page } = await initiateAndOpen()
  expect(userCode).toMatch(/^[A-Z0-9]{6}$/)
  expect(page).not.toContain(code)
  expect(await check(code)).toEqual({ status: 'pending', sessionToken: '' })

  const pressed = await press(`${page}&provider=google`, 'allow')
  const next = new URL(pressed.headers.get('Location') ?? '', ORIGIN).href
  expect(await (await ask(next)).text()).toContain('Đã đăng nhập')

  const { status, sessionToken } = await check(code)
  expect(status).toBe('authorized')
  expect(await (await getSession(sessionToken)).json()).toEqual({
    user: {
      id: expect.any(String),
      name: 'lan',
      email: '',
      image: null,
      createdAt: new Date().toISOString(),
    },
  })
  expect(JSON.stringify(state)).not.toContain(sessionToken)

  // The answer may get lost, so it comes again for a while.
  vi.advanceTimersByTime(29_000)
  expect((await check(code)).sessionToken).toBe(sessionToken)
  vi.advanceTimersByTime(2000)
  expect(await check(code)).toBe(404)
  expect((await getSession(sessionToken)).status).toBe(200)
})

test.each([
  ['denied on the page', ({ page }: OpenLogin) => press(page, 'deny')],
  ['withdrawn', ({ code }: OpenLogin) => post('/device/cancel', { code })],
  ['left alone for 30 minutes', async () => vi.advanceTimersByTime(30 * 60_000)],
])('a sign-in that was %s is over for good', async (_, end) => {
  const login = await initiateAndOpen()
  await end(login)
  expect(await check(login.code)).toBe(404)
  await press(login.page, 'allow')
  expect(await check(login.code)).toBe(404)
  expect(state.accounts).toEqual([])
})

test('withdrawing a code also ends the session that it has just brought', async () => {
  const { code, page } = await initiateAndOpen()
  await press(page, 'allow')
  const { sessionToken } = await check(code)
  await post('/device/cancel', { code })
  expect((await getSession(sessionToken)).status).toBe(401)
})

/** Presses the button of somebody who has signed in before. */
async function signInAgain(name: string) {
  const { code, page } = await initiateAndOpen()
  const [, userId = ''] =
    new RegExp(`name="userId" value="([^"]+)" aria-label="[^"]*: ${name} `).exec(
      await (await ask(page)).text(),
    ) ?? []
  await press(page, 'allow', { userId })
  return (await check(code)).sessionToken as string
}

test('whoever has signed in before comes back with one press, or with their e-mail', async () => {
  const userOf = async (token: string) => (await (await getSession(token)).json()).user
  const hoa = await userOf(await signIn({ name: 'Hoa' }))
  const lan = await userOf(await signIn({ name: 'Lan', email: 'lan@example.com' }))
  const minh = await userOf(await signIn({ name: 'Minh', email: 'minh@example.com' }))
  expect(await userOf(await signInAgain('Lan'))).toEqual(lan)
  expect(await userOf(await signInAgain('Minh'))).toEqual(minh)
  expect(await userOf(await signIn({ name: 'Lan Nguyễn', email: 'Lan@example.com' }))).toEqual(lan)
  expect(await userOf(await signIn({ name: ' hoa ' }))).toEqual(hoa)
  expect(await userOf(await signIn({ name: 'Lan' }))).not.toEqual(lan) // there may be two of that name

  const { page } = await initiateAndOpen()
  const refused = await press(page, 'allow', { name: ' ', email: 'hoa' })
  expect([refused.status, state.accounts.length]).toEqual([400, 4])
})

test('two accounts that have had the same e-mail for long are both still found', async () => {
  state.accounts = [newAccount('Lan', 'lan@example.com'), newAccount('Chị Lan', 'lan@example.com')]
  for (const name of ['Chị Lan', 'Lan']) {
    const { user } = await (await getSession(await signInAgain(name))).json()
    expect(user.name).toBe(name)
    expect((await (await getSession(await signIn(user))).json()).user).toEqual(user)
  }
  expect(state.accounts).toHaveLength(2)
})

test('who signs up with an e-mail that a collaborator invited is below them from then on', async () => {
  const token = await signIn({ name: 'Lan', email: 'lan@example.com' })
  const application = { fullName: 'Lan', phone: '0900000000', note: null }
  await post('/collaborators/me/application', application, token)
  const invited = { email: 'Hoa@example.com', commissionPercent: 12 }
  await post('/collaborators/me/downline', invited, token)
  expect(state.accounts[0]?.invites).toHaveLength(1)

  await signIn({ name: 'Hoa', email: 'hoa@example.com' })
  const [hoa, lan] = state.accounts
  expect(hoa?.membership).toMatchObject({ parentId: lan?.user.id, commissionPercent: 12 })
  expect(lan?.invites).toEqual([])
})

test('a signed-in user signs another computer in by the code that it shows', async () => {
  const token = await signIn()
  const other = await initiate('STUDIO')
  for (const path of ['/device/claim', '/device/authorize', '/device/deny']) {
    expect((await post(path, { userCode: other.userCode, code: other.code })).status).toBe(401)
  }
  expect((await post('/device/claim', { userCode: 'AAAAAA' }, token)).status).toBe(404)
  const claim = await post('/device/claim', { userCode: other.userCode }, token)
  expect(await claim.json()).toEqual({ code: other.code, deviceName: 'STUDIO' })
  expect((await post('/device/authorize', { code: other.code }, token)).status).toBe(200)
  const { sessionToken } = await check(other.code)

  const users = [await getSession(token), await getSession(sessionToken)]
  const [own, linked] = await Promise.all(users.map((answer) => answer.json()))
  expect(linked).toEqual(own)
  expect((await post('/device/claim', { userCode: other.userCode }, token)).status).toBe(409)
  expect((await post('/device/authorize', { code: other.code }, token)).status).toBe(404)

  await post('/auth/sign-out', {}, token)
  const statuses = [await getSession(token), await getSession(sessionToken)]
  expect(statuses.map(({ status }) => status)).toEqual([401, 200])
})

/** Types a code into the page for them, and answers where that leads. */
async function typeCode(userCode: string) {
  const answer = await ask(`/device?code=${formatLinkCode(userCode).toLowerCase()}`)
  return answer.ok ? answer.status : (answer.headers.get('Location') ?? answer.status)
}

test('the page for typing a code leads to the approval page, until too many were tried', async () => {
  const { userCode, page, verificationUrl } = await initiateAndOpen()
  expect(ORIGIN + (await typeCode(userCode))).toBe(page)
  for (let count = 1; count <= 20; count++) expect(await typeCode('AAAAAA')).toBe(404)
  expect(await typeCode(userCode)).toBe(404)
  service.addressForUser(verificationUrl) // the user has the application open the page again
  expect(ORIGIN + (await typeCode(userCode))).toBe(page)
})

test('another user of the computer, who asks for a code, can not approve it', async () => {
  await signIn({ name: 'Lan', email: 'lan@example.com' })
  const { page: ownPage } = await initiateAndOpen()
  const { code, userCode, verificationUrl } = await initiate()
  const { search } = new URL(ownPage) // the address of a browser can be read by all
  for (const address of [verificationUrl, `${verificationUrl}?key=`, verificationUrl + search]) {
    expect(await (await ask(address)).text()).not.toMatch(/Lan|formToken/)
    await press(address, 'allow', { name: 'Lan', email: 'lan@example.com' })
  }
  expect(await typeCode(userCode)).toBe(404)
  expect(await check(code)).toEqual({ status: 'pending', sessionToken: '' })
})

test('the page speaks the language of the browser and shows names as they are', async () => {
  const { page: address } = await initiateAndOpen('<script>alert(1)</script>')
  const answer = await ask(address, { headers: { 'Accept-Language': 'fr, en-GB;q=0.8' } })
  const page = await answer.text()
  expect(page).toContain('Allow this sign-in?')
  expect(page).toContain('&lt;script&gt;alert(1)&lt;/script&gt;')
  expect(page).not.toContain('<script')
  expect(answer.headers.get('Content-Security-Policy')).toContain("frame-ancestors 'none'")
})

test('the page speaks the language of the application that has opened it, to the end', async () => {
  const { verificationUrl } = await initiate()
  const page = service.addressForUser(`${verificationUrl}?language=vi`)
  const english = { headers: { 'Accept-Language': 'en-US,en;q=0.9' } }
  expect(await (await ask(page, english)).text()).toContain('lang="vi"')
  const next = new URL((await press(page, 'allow')).headers.get('Location') ?? '', ORIGIN).href
  expect(await (await ask(next, english)).text()).toContain('Đã đăng nhập')
})

test.each([
  ['a website', { headers: { Origin: 'https://example.com' } }, ORIGIN],
  ['a website under a name that leads here', {}, 'http://rebound.example.com:1'],
  ['a page that hides where it comes from', { headers: { Origin: 'null' } }, ORIGIN],
])('%s gets nothing and changes nothing', async (_, init, origin) => {
  const { page } = await initiateAndOpen()
  const { pathname, search } = new URL(page)
  const { formToken = '' } = state.deviceLogins[0] ?? {}
  const body = new URLSearchParams({ formToken, answer: 'allow', name: 'x', email: '' })
  const answer = await ask(origin + pathname + search, { ...init, method: 'POST', body })
  expect([answer.status, state.accounts]).toEqual([403, []])
})

test('nobody can answer for the user without having seen the page', async () => {
  const { page } = await initiateAndOpen()
  const body = new URLSearchParams({ answer: 'allow', name: 'x', email: '' })
  expect((await ask(page, { method: 'POST', body })).status).toBe(403)
  expect(state.accounts).toEqual([])
})

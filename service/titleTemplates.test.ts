/*
 * Drives the template routes through the whole router, with state and files held in memory and no
 * running server. Every test signs its users in with start, which stores the digest of each name
 * as the session's token, so the bare name works as the bearer token. A new router is built for
 * each request, but accounts, state and files are shared within a test, so what must outlast a
 * request has to be in those.
 */
import { expect, test } from 'vitest'
import { TEMPLATE_IMAGES } from '../common/titles/savedTemplates'
import { createRouter } from './router'
import { digestOf } from './session'
import { emptyState, newAccount } from './state'
import { filesInMemory } from './storedFiles'

const PATH = '/server/title-templates'

/** A service that these users are signed in to, each with their name as the token. */
function start(...names: string[]) {
  const accounts = names.map((name) => newAccount(name))
  const sessions = accounts.map(({ user }) => ({
    tokenDigest: digestOf(user.name),
    userId: user.id,
  }))
  const state = { ...emptyState(), accounts, sessions }
  const files = filesInMemory()
  /** Answers with the status where there is nothing else. */
  async function ask(name: string, path = '', method = 'GET', body?: object | FormData) {
    // A form goes as it is, so that the request sets its own multipart boundary. A missing body
    // stays undefined through JSON.stringify, as a GET needs.
    const answer = await createRouter(state, { titleImages: files }).fetch(
      new Request(`http://127.0.0.1${PATH}${path}`, {
        method,
        headers: { Authorization: `Bearer ${name}` },
        body: body instanceof FormData ? body : JSON.stringify(body),
      }),
    )
    return answer.ok ? answer.json() : answer.status
  }
  return {
    accounts,
    ask,
    /** Each request meets a service that was started anew. */
    fetch: (url: string) =>
      createRouter(state, { titleImages: files }).fetch(new Request(`http://localhost:5${url}`)),
    upload(name: string, type: string, content = 'a picture') {
      const form = new FormData()
      form.append('file', new File([content], 'image', { type }))
      return ask(name, '/images', 'POST', form)
    },
    // The given fields come last and win over these defaults, so a test names only what it is
    // about.
    keep: (name: string, template: object) =>
      ask(name, '', 'POST', { templateId: 'freeform', config: '{}', shared: false, ...template }),
    async seenBy(name: string) {
      const { templates } = await ask(name)
      return templates.map((one: Record<string, unknown>) => [one.name, one.mine, one.ownerName])
    },
  }
}

test('a team sees what its members share, and only they themselves change it', async () => {
  const { accounts, ask, keep, seenBy } = start('Lan', 'Minh', 'An')
  const [lan, minh] = accounts
  if (!lan || !minh) throw new Error('The users are missing')
  // With the other teams switched off and Lan's appended, Minh's active team is the same as Lan's.
  minh.teams = [...minh.teams.map((team) => ({ ...team, isActive: false })), ...lan.teams]
  expect(await keep('Lan', { name: ' Son ', shared: true })).toEqual({})
  await keep('Lan', { name: 'Váy' })
  await keep('Minh', { name: 'Son' })
  expect(await seenBy('Lan')).toEqual([
    ['Váy', true, 'Lan'],
    ['Son', true, 'Lan'],
  ])
  expect(await seenBy('Minh')).toEqual([
    ['Son', true, 'Minh'],
    ['Son', false, 'Lan'],
  ])
  expect(await seenBy('An')).toEqual([])

  // The latest come first, so Minh's own design is at 0 and Lan's at 1.
  const shared = (await ask('Minh')).templates[1]
  expect(await ask('Minh', `/${shared.id}`, 'PATCH', { shared: false })).toBe(404)
  // Deleting another user's design answers as usual but removes nothing, so only the count shows
  // it.
  await ask('Minh', `/${shared.id}`, 'DELETE')
  expect(await seenBy('Minh')).toHaveLength(2)
  expect(await ask('Lan', `/${shared.id}`, 'PATCH', { shared: false })).toEqual({})
  expect(await seenBy('Minh')).toEqual([['Son', true, 'Minh']])

  // Flipping the flags makes another team active. Even Minh's own design is gone from the list,
  // since it belongs to the team in which it was made.
  minh.teams = minh.teams.map((team) => ({ ...team, isActive: !team.isActive }))
  expect(await seenBy('Minh')).toEqual([])
})

test('a picture keeps its type, needs no token, and runs no scripts', async () => {
  const { fetch, upload } = start('Lan')
  const { url } = await upload('Lan', 'image/svg+xml', '<svg/>')
  expect(url).toMatch(/^\/server\/title-templates\/image\/[0-9a-f]{64}\.svg$/)
  const answer = await fetch(url)
  expect([answer.headers.get('Content-Type'), await answer.text()]).toEqual([
    'image/svg+xml',
    '<svg/>',
  ])
  expect(answer.headers.get('Content-Security-Policy')).toMatch(/default-src 'none'.*sandbox/)
  expect(answer.headers.get('X-Content-Type-Options')).toBe('nosniff')

  // The first three do not fit the image route's pattern and end at the routes that ask for a
  // token. The last one fits, but names no file.
  const others = ['', '..%2fstate.json', '..%5cstate.png', `${'0'.repeat(64)}.png`]
  const answers = await Promise.all(others.map((name) => fetch(TEMPLATE_IMAGES + name)))
  expect(answers.map(({ status }) => status)).toEqual([401, 401, 401, 404])
})

test('what no design can hold is refused', async () => {
  const { upload, keep } = start('Lan')
  expect(await upload('nobody', 'image/png')).toBe(401)
  expect(await upload('Lan', 'text/html')).toBe(415)
  expect(await upload('Lan', 'image/png', 'x'.repeat(20_000_001))).toBe(413)
  // About 70,000 letters stay below the length limit of 200,000, so here it is the check of the
  // merged design that refuses.
  const config = JSON.stringify({ layers: [{ text: 'x'.repeat(70_000) }] })
  const tooLong = [{ name: 'x'.repeat(61) }, { config: 'x'.repeat(200_001) }, { config }]
  for (const wrong of [{ name: ' ' }, ...tooLong]) {
    expect(await keep('Lan', { name: 'Son', ...wrong })).toBe(400)
  }
})

test('the pictures of a design go with it, unless another one shows them', async () => {
  const { ask, fetch, keep, upload } = start('Lan')
  const [own, common] = [await upload('Lan', 'image/png'), await upload('Lan', 'image/jpeg')]
  await keep('Lan', { name: 'A', config: JSON.stringify([common]) })
  await keep('Lan', { name: 'B', config: JSON.stringify([own, common]) })
  // B was added last and is therefore the first. Its own picture goes with it, while A still names
  // the common one.
  const [{ id }] = (await ask('Lan')).templates
  await ask('Lan', `/${id}`, 'DELETE')
  expect((await fetch(own.url)).status).toBe(404)
  expect((await fetch(common.url)).status).toBe(200)
})

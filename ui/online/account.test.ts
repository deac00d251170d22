/*
 * Checks how checkSession and signOut treat the service's answers and the stored token. Before
 * each test signIn leaves the token 'secret'; answerNext then sets the answer at one path, and the
 * test looks at the result, the token or the request.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { signIn } from '../testing/signIn'
import { checkSession, signOut } from './account'
import { UnreachableError } from './serviceRequest'
import { getSessionToken } from './session'

const SESSION = '/server/auth/get-session'
const user = { id: 'u1', name: 'Lan', email: 'lan@example.com', image: null }

let service: Awaited<ReturnType<typeof signIn>>
beforeEach(async () => {
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  service = await signIn()
})

// Date.UTC counts months from 0, so 9 is October.
test.each([
  ['2026-10-15T00:00:00.000Z', Date.UTC(2026, 9, 15)],
  ['some day', null],
])('a user who joined on %s', async (createdAt, since) => {
  service.answerNext(SESSION, () => Response.json({ user: { ...user, createdAt } }))
  expect(await checkSession()).toEqual({ ...user, createdAt: since })
})

// The last value is the token left afterwards and also picks the error: null goes with a plain
// Error, 'secret' with an UnreachableError.
test.each([
  ['refuses the token', () => new Response(null, { status: 401 }), null],
  ['knows no user for it', () => Response.json({ user: null }), null],
  ['cannot be reached', () => Promise.reject(new TypeError('offline')), 'secret'],
  ['has failed', () => new Response(null, { status: 503 }), 'secret'],
  ['is not the one that answers', () => new Response('<html>Wi-Fi</html>'), 'secret'],
  ['says nothing of use', () => Response.json({ user: {} }), 'secret'],
])('a service that %s', async (_, answer, tokenAfter) => {
  service.answerNext(SESSION, answer)
  const failure = await checkSession().catch((error) => error)
  expect(failure instanceof UnreachableError).toBe(tokenAfter !== null)
  expect(getSessionToken()).toBe(tokenAfter)
})

test('signs out here first, then at the service with the old token, and waits for no answer', async () => {
  const seen: unknown[] = []
  service.answerNext('/server/auth/sign-out', async (request) => {
    seen.push(getSessionToken(), request.headers.get('Authorization'), await request.json())
    // This never settles, so a signOut that waited for the answer would hang here.
    return new Promise(() => {})
  })
  await signOut(async (token) => void seen.push(token))
  // 'secret' comes from takeLeave; the null shows that the stored token was gone before the
  // request went out.
  await expect.poll(() => seen).toEqual(['secret', null, 'Bearer secret', {}])
})

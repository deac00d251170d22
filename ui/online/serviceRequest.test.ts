/*
 * Exercises fetchService and fetchServiceJson against the fake service that signIn sets up: what
 * reaches fetch, which error and log line each kind of failure yields, and when a request is
 * aborted. Each test begins with a cleared log and a new sign-in, whose token is "secret".
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { z } from 'zod'
import { signIn } from '../testing/signIn'
import { API_BASE } from './service'
import { fetchService, fetchServiceJson } from './serviceRequest'
import { clearSessionToken, setSessionToken } from './session'

const log = vi.spyOn(console, 'error').mockReturnValue()
const texts = { logLabel: '[teams] POST /switch', failureText: 'Không đổi được team.' }

let service: Awaited<ReturnType<typeof signIn>>
beforeEach(async () => {
  log.mockClear()
  service = await signIn()
})

test('asks in the name of the user; only a body is declared as JSON', async () => {
  await fetchServiceJson('/server/teams/me', z.unknown(), texts)
  await fetchServiceJson('/server/telemetry/event', z.unknown(), {
    ...texts,
    method: 'POST',
    body: { event: 'a' },
  })
  const headers = { Authorization: 'Bearer secret' }
  const signal = expect.any(AbortSignal)
  // The list is compared whole, so an extra request would fail the test as well.
  expect(vi.mocked(fetch).mock.calls).toEqual([
    [`${API_BASE}/server/teams/me`, { method: 'GET', headers, body: undefined, signal }],
    [
      `${API_BASE}/server/telemetry/event`,
      {
        method: 'POST',
        headers: { ...headers, 'Content-Type': 'application/json' },
        body: '{"event":"a"}',
        signal,
      },
    ],
  ])
})

test('a refusal tells the user what failed, and the log why', async () => {
  // The body is not JSON, so it holds no code or message to read; the raw text goes into the log,
  // and the user gets `failureText`.
  service.answerNext('/server/a', () => new Response('no such team', { status: 500 }))
  await expect(fetchServiceJson('/server/a', z.unknown(), texts)).rejects.toThrow(
    'Không đổi được team.',
  )
  expect(log).toHaveBeenCalledWith('[teams] POST /switch non-ok status=500 body=no such team')
})

test('so does a service that cannot be reached', async () => {
  const cause = new TypeError('offline')
  service.answerNext('/server/a', () => Promise.reject(cause))
  const request = fetchServiceJson('/server/a', z.unknown(), texts)
  // The message is replaced by the text for the user, so the original error has to stay reachable
  // as `cause`.
  await expect(request).rejects.toMatchObject({ message: 'Không đổi được team.', cause })
  expect(log).toHaveBeenCalledWith('[teams] POST /switch fetch failed: offline')
})

test('so does an answer that comes from somebody else, such as the sign-in page of a network', async () => {
  // This answer has status 200: it passes the check of `ok` and fails only when its body is read
  // as JSON.
  service.answerNext('/server/a', () => new Response('<p>Welcome to our WiFi</p>'))
  await expect(fetchServiceJson('/server/a', z.unknown(), texts)).rejects.toThrow(
    'Không đổi được team.',
  )
  expect(log).toHaveBeenCalledWith(
    expect.stringMatching(/^\[teams\] POST \/switch answer unreadable/),
  )
})

test('a request ends when its caller gives up or the user signs out; one with a token goes on', async () => {
  const caller = new AbortController()
  // The first request is bound to the session alone, the second also to its caller's signal, the
  // third to neither because it brings its own token.
  const requests = [{}, { signal: caller.signal }, { token: 'secret' }]
  // fetchService calls fetch before its first await, so all three calls are recorded when the loop
  // ends.
  for (const request of requests) fetchService('/server/teams/me', request)
  const haveEnded = () => vi.mocked(fetch).mock.calls.map(([, init]) => !!init?.signal?.aborted)
  caller.abort()
  expect(haveEnded()).toEqual([false, true, false])
  // A new token ends the previous session too, which aborts the first request.
  await setSessionToken('of the next user')
  expect(haveEnded()).toEqual([true, true, false])
})

test('nobody is answered without a session', async () => {
  // The request is still sent, just without an Authorization header, and its 401 is treated like
  // other refusals.
  await clearSessionToken()
  await expect(fetchServiceJson('/server/teams/me', z.unknown(), texts)).rejects.toThrow(
    'Không đổi được team.',
  )
  expect(log).toHaveBeenCalledWith('[teams] POST /switch non-ok status=401 body=')
})

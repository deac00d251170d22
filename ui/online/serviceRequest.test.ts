import { beforeEach, expect, test, vi } from 'vitest'
import { API_BASE } from './service'
import { fetchServiceJson } from './serviceRequest'
import { setSessionToken } from './session'

const send = vi.fn(async (_address: string, _request: RequestInit) => Response.json({ count: 3 }))
const log = vi.spyOn(console, 'error').mockReturnValue()
const texts = { logLabel: '[teams] POST /switch', failureText: 'Không đổi được team.' }

beforeEach(async () => {
  vi.clearAllMocks()
  vi.stubGlobal('fetch', send)
  vi.stubGlobal('api', { secrets: { save: async () => {} } })
  await setSessionToken('secret')
})

test('asks in the name of the user; only a body is declared as JSON', async () => {
  expect(await fetchServiceJson('/server/a', texts)).toEqual({ count: 3 })
  await fetchServiceJson('/server/b', { ...texts, method: 'POST', body: { teamId: 't2' } })
  const headers = { Authorization: 'Bearer secret' }
  expect(send.mock.calls).toEqual([
    [`${API_BASE}/server/a`, { method: 'GET', headers, body: undefined }],
    [
      `${API_BASE}/server/b`,
      {
        method: 'POST',
        headers: { ...headers, 'Content-Type': 'application/json' },
        body: '{"teamId":"t2"}',
      },
    ],
  ])
})

test('a refusal tells the user what failed, and the log why', async () => {
  send.mockResolvedValueOnce(new Response('no such team', { status: 500 }))
  await expect(fetchServiceJson('/server/a', texts)).rejects.toThrow('Không đổi được team.')
  expect(log).toHaveBeenCalledWith('[teams] POST /switch non-ok status=500 body=no such team')
})

test('so does a service that cannot be reached', async () => {
  const cause = new TypeError('offline')
  send.mockRejectedValueOnce(cause)
  const request = fetchServiceJson('/server/a', texts)
  await expect(request).rejects.toMatchObject({ message: 'Không đổi được team.', cause })
  expect(log).toHaveBeenCalledWith('[teams] POST /switch fetch failed: offline')
})

import { beforeEach, expect, test, vi } from 'vitest'
import { fetchAppConfig } from './appConfig'
import { clearSessionToken, setSessionToken } from './session'

const send = vi.fn<() => Promise<Response>>()

beforeEach(async () => {
  vi.stubGlobal('fetch', send.mockReset())
  vi.stubGlobal('api', { secrets: { save: async () => {}, clear: async () => {} } })
  await setSessionToken('secret')
})

test('keeps only values of the right kind', async () => {
  const answer = { communityUrl: 5, phone: '1900', tutorialSeen: 'true', other: 1 }
  send.mockResolvedValue(Response.json(answer))
  expect(await fetchAppConfig()).toEqual({
    communityUrl: null,
    zaloGroupUrl: null,
    phone: '1900',
    tutorialSeen: false,
  })
})

test.each([
  ['app-config: thân phản hồi không phải đối tượng', Response.json(null)],
  ['app-config: server trả 503', new Response('', { status: 503 })],
])('fails with "%s"', async (message, answer) => {
  send.mockResolvedValue(answer)
  await expect(fetchAppConfig()).rejects.toThrow(message)
})

test('does not ask while signed out', async () => {
  await clearSessionToken()
  await expect(fetchAppConfig()).rejects.toThrow('app-config: chưa có phiên')
  expect(send).not.toHaveBeenCalled()
})

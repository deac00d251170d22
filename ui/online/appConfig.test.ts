/*
 * Checks which answers fetchAppConfig accepts, which it rejects and that it needs a session token.
 */
import { expect, test } from 'vitest'
import { signIn } from '../testing/signIn'
import { fetchAppConfig } from './appConfig'
import { clearSessionToken } from './session'

const none = { communityUrl: null, zaloGroupUrl: null, phone: null, tutorialSeen: false }

test('keeps only values of the right kind', async () => {
  const { answerNext } = await signIn({ appConfig: { phone: '1900' } })
  expect(await fetchAppConfig()).toEqual({ ...none, phone: '1900' })
  // Each wrong value falls back by itself: 5 is no address, and the text 'true' is no boolean. The
  // earlier phone is not carried over.
  answerNext('/server/app/config', () => Response.json({ communityUrl: 5, tutorialSeen: 'true' }))
  expect(await fetchAppConfig()).toEqual(none)
})

// The first answer has an ok status and fails on its body; the second fails on its status, before
// the body is read.
test.each([
  ['app-config: thân phản hồi không phải đối tượng', Response.json(null)],
  ['app-config: server trả 503', new Response('', { status: 503 })],
])('fails with "%s"', async (message, answer) => {
  const { answerNext } = await signIn()
  answerNext('/server/app/config', () => answer)
  await expect(fetchAppConfig()).rejects.toThrow(message)
})

test('does not ask while signed out', async () => {
  await signIn()
  await clearSessionToken()
  await expect(fetchAppConfig()).rejects.toThrow('app-config: chưa có phiên')
  expect(fetch).not.toHaveBeenCalled()
})

/*
 * Plays both sides of linking a device: the dialog of the signed-in user, and another computer
 * that asks the same service for a code. Before each test a user is signed in and the dialog
 * opened, so tests start at the empty code field. Single answers can be replaced to imitate a lost
 * connection or a refusal, while the rest goes to the test service.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import type { DeviceCheckResult, DeviceCode } from '../../../../common/online'
import { i18n } from '../../../i18n/i18n'
import { fetchService } from '../../../online/serviceRequest'
import { fill, render } from '../../../testing/render'
import { signIn } from '../../../testing/signIn'
import { LinkDeviceDialog } from './LinkDeviceDialog'

// The tests find buttons and messages by their English text, so the language must be set before
// anything renders.
await i18n.changeLanguage('en')
vi.spyOn(console, 'error').mockReturnValue()

const popup = () => document.querySelector('[data-slot=dialog-popup]')
const text = () => popup()?.textContent
const field = () => popup()?.querySelector('input') as HTMLInputElement
/**
 * Compares the whole text, so 'Close' doesn't match a longer label that contains it. The cast
 * hides that nothing may be found; the click then throws and fails the test.
 */
const button = (label: string) =>
  Array.from(document.querySelectorAll('button')).find(
    (element) => element.textContent === label,
  ) as HTMLButtonElement
/**
 * The async act lets the promises and state updates that the click starts settle before the test
 * goes on.
 */
const press = (label: string) => act(async () => button(label).click())

/** Another computer that waits to be signed in. */
async function startOther(deviceName?: string) {
  // Without a body the method is undefined, so the check below isn't sent as a POST.
  const ask = (path: string, body?: object) =>
    fetchService(`/server/device/${path}`, { method: body && 'POST', body, token: null })
  const login: DeviceCode = await (await ask('initiate', { deviceName })).json()
  // Two codes are in play: userCode is what a person types into the dialog, while code identifies
  // the waiting login when it is checked or cancelled.
  return {
    userCode: login.userCode ?? '',
    close: () => ask('cancel', { code: login.code }),
    async isSignedIn() {
      const response = await ask(`check?code=${login.code}`)
      // A refused check counts as not signed in, so a cancelled or denied login gives false
      // instead of failing on its body.
      const answer: DeviceCheckResult | null = response.ok ? await response.json() : null
      return answer?.status === 'authorized'
    },
  }
}

let service: Awaited<ReturnType<typeof signIn>>

beforeEach(async () => {
  service = await signIn()
  // A new QueryClient for each test keeps mutations and cached data from reaching the next one.
  await render(
    <QueryClientProvider client={new QueryClient()}>
      <LinkDeviceDialog />
    </QueryClientProvider>,
  )
  await press('Link another device')
  await expect.poll(popup).not.toBeNull()
})

async function enterCode(code: string) {
  await fill(field(), code)
  await press('Continue')
}

test('a code of six letters and digits can be sent, however it is typed', async () => {
  // Hyphen and space are dropped and the letters raised, which leaves AB12C: five characters, one
  // too few to send. The longer input below gives AB12CDEF, of which the first six are kept and
  // shown as AB1-2CD.
  await fill(field(), 'ab-1 2c')
  expect([field().value, button('Continue').disabled]).toEqual(['AB1-2C', true])
  await fill(field(), 'AB1-2Cdef')
  expect([field().value, button('Continue').disabled]).toEqual(['AB1-2CD', false])
})

test('who has an account on this computer alone reads that a code from elsewhere is in vain', async () => {
  expect(text()).not.toContain('both computers use the same online service')
  vi.stubGlobal('api', { ...api, hasOwnService: true })
  // Typing makes the dialog render again, so that it reads the changed api.
  await fill(field(), 'a')
  expect(text()).toContain('both computers use the same online service')
})

test.each([
  ['already used', () => new Response('', { status: 409 })],
  ['Wrong or expired', undefined],
  ["Couldn't reach the server", () => Promise.reject(new TypeError('offline'))],
  ["Couldn't reach the server", () => new Response('<p>Sign in to this WiFi</p>')],
])('says "%s" of a code, until it is changed', async (message, answer) => {
  // Where no answer is given, the service itself judges abc123 and refuses it. The WiFi page comes
  // with status 200 but isn't the expected JSON, so it must count as unreachable rather than as a
  // wrong code.
  if (answer) service.answerNext('/server/device/claim', answer)
  await enterCode('abc123')
  await expect.poll(text).toContain(message)
  await fill(field(), 'abc12')
  expect(text()).not.toContain(message)
})

test('signs the other computer in, also after an attempt that did not reach the service', async () => {
  const other = await startOther('Máy của Lan')
  await enterCode(other.userCode)
  await expect.poll(text).toContain('Máy của Lan')
  // Replaces the next answer alone: the second press of the same button reaches the service and
  // succeeds, without the code being typed again.
  service.answerNext('/server/device/authorize', () => Promise.reject(new TypeError('offline')))
  await press('Allow login')
  await expect.poll(text).toContain("Couldn't reach the server")
  expect(await other.isSignedIn()).toBe(false)

  await press('Allow login')
  await expect.poll(text).toContain('Login approved!')
  expect(await other.isSignedIn()).toBe(true)

  await press('Close')
  await press('Link another device')
  // The success message must not survive: opening the dialog again gives a new, empty form.
  await expect.poll(() => field()?.value).toBe('')
})

test('says when the other computer no longer waits, and keeps the code', async () => {
  const other = await startOther()
  await enterCode(other.userCode)
  await expect.poll(text).toContain('Quorvane Desktop')
  await other.close()
  await press('Allow login')
  await expect.poll(text).toContain('Get a new code there')
  // The field shows a hyphen that the code from the service lacks, so it is removed before
  // comparing.
  expect(field().value.replace('-', '')).toBe(other.userCode)
})

test.each(['waits', 'is closed'])('denies a computer that %s, and forgets it', async (state) => {
  const other = await startOther()
  await enterCode(other.userCode)
  await expect.poll(text).toContain('Quorvane Desktop')
  if (state === 'is closed') await other.close()
  await press('Deny')
  await expect.poll(() => field()?.value).toBe('')
  // Denying a computer that is gone already has the wanted result, so no error may appear.
  expect(popup()?.querySelector('[role=alert]')).toBeNull()
  await enterCode(other.userCode)
  await expect.poll(text).toContain('Wrong or expired')
})

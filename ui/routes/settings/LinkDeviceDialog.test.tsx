/*
 * Drives the dialog through its visible fields and buttons, with the service's answers supplied by
 * the tests. Before each test the user is signed in, and the dialog is drawn with a new query
 * client and opened. A test then sets the next answer, presses a button and polls for the outcome,
 * which arrives asynchronously.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { i18n } from '../../i18n/i18n'
import { fill, render } from '../../testing/render'
import { signIn } from '../../testing/signIn'
import { LinkDeviceDialog } from './LinkDeviceDialog'

// Buttons and messages are looked up by their English text.
await i18n.changeLanguage('en')
vi.spyOn(console, 'error').mockReturnValue()

/**
 * These helpers are functions because the document changes between steps: each call searches it
 * again, which polling depends on.
 */
const popup = () => document.querySelector('[data-slot=dialog-popup]')
const text = () => popup()?.textContent
const field = () => popup()?.querySelector('input') as HTMLInputElement
/**
 * Compares the whole text, and searches beyond the popup, since the button that opens it is
 * pressed too.
 */
const button = (label: string) =>
  Array.from(document.querySelectorAll('button')).find(
    (element) => element.textContent === label,
  ) as HTMLButtonElement
const press = (label: string) => act(async () => button(label).click())

const offline = () => Promise.reject(new TypeError('offline'))
/**
 * Returns a function, so the response is created when the request is answered.
 */
const refuse = (status: number) => () => new Response('', { status })
const claimed = (deviceName: string | null) => () =>
  Response.json({ code: 'their code', deviceName })

let service: Awaited<ReturnType<typeof signIn>>
/**
 * Has to be called before the press that sends the request.
 */
const answer = (operation: string, response: () => Response | Promise<Response>) =>
  service.answerNext(`/server/device/${operation}`, response)

beforeEach(async () => {
  service = await signIn()
  await render(
    <QueryClientProvider client={new QueryClient()}>
      <LinkDeviceDialog />
    </QueryClientProvider>,
  )
  await press('Link another device')
  await expect.poll(popup).not.toBeNull()
})

async function enterCode(response: () => Response | Promise<Response>) {
  answer('claim', response)
  await fill(field(), 'abc123')
  await press('Continue')
}

test('a code of six letters and digits can be sent, however it is typed', async () => {
  // Separators are dropped, letters raised and a dash put after the third character: five
  // characters remain, one too few to send.
  await fill(field(), 'ab-1 2c')
  expect([field().value, button('Continue').disabled]).toEqual(['AB1-2C', true])
  // Eight letters and digits are cut to the first six, AB12CD.
  await fill(field(), 'AB1-2Cdef')
  expect([field().value, button('Continue').disabled]).toEqual(['AB1-2CD', false])
})

// The last case has status 200 but a body that is not JSON, as from a network's sign-in page. It
// must count as not reaching the server.
test.each([
  ['already used', refuse(409)],
  ['Wrong or expired', refuse(404)],
  ["Couldn't reach the server", offline],
  ["Couldn't reach the server", async () => new Response('<p>Sign in to this WiFi</p>')],
])('says "%s" of a code, until it is changed', async (message, response) => {
  await enterCode(response)
  await expect.poll(text).toContain(message)
  // Editing is enough to clear the message; nothing is sent.
  await fill(field(), 'abc12')
  expect(text()).not.toContain(message)
})

test('says why a computer was not signed in, and goes on from there', async () => {
  await enterCode(claimed(null))
  await expect.poll(text).toContain('Quorvane Desktop')
  answer('authorize', offline)
  await press('Allow login')
  await expect.poll(text).toContain("Couldn't reach the server")

  // Unlike a lost connection, a 404 here leads back to the code, which stays in the field.
  answer('authorize', refuse(404))
  await press('Allow login')
  await expect.poll(text).toContain('Get a new code there')
  expect(field().value).toBe('ABC-123')

  answer('claim', claimed('Máy của Lan'))
  await press('Continue')
  await expect.poll(text).toContain('Máy của Lan')
  expect(text()).not.toContain('Get a new code there')
  answer('authorize', async () => Response.json({}))
  await press('Allow login')
  await expect.poll(text).toContain('Login approved!')

  // Closing must also reset the dialog, so it opens again with an empty field.
  await press('Close')
  await press('Link another device')
  await expect.poll(() => field()?.value).toBe('')
})

test('a computer that was denied is forgotten, whatever the service says to it', async () => {
  await enterCode(claimed('Máy lạ'))
  answer('deny', refuse(404))
  // `press` would throw on a button that is not there yet.
  await expect.poll(() => button('Deny')).toBeDefined()
  await press('Deny')
  await expect.poll(() => field()?.value).toBe('')
  expect(popup()?.querySelector('[role=alert]')).toBeNull()
})

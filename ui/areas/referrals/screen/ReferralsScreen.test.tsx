/*
 * Drives the whole referrals page in its gallery setting, against a fake host, by pressing buttons
 * and filling fields. Results are read from the text on the screen and, where the screen could
 * mislead, from the state of the fake service. A fresh page is rendered before each test, and
 * `answerNext` puts a prepared answer in the way of a request to a given path. Because answers
 * arrive later, most checks poll.
 */
import { act } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { answerNext, onlineState, serviceState } from '../../../gallery/fakeHost'
import { i18n } from '../../../i18n/i18n'
import { press } from '../../../testing/press'
import { fill, render } from '../../../testing/render'
import { ReferralsPage } from '../gallery/ReferralsPage'

// The tests look for English texts, so the language has to be set before the first render.
await i18n.changeLanguage('en')

beforeEach(async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  await render(<ReferralsPage />)
})

/**
 * `textContent` joins neighbouring elements without a space, which is why later tests look for
 * "Available0₫" and "LevelF1".
 */
const screen = () => document.querySelector('[data-slot=screen]')?.textContent ?? ''
const sees = (text: string) => expect.poll(screen).toContain(text)
/**
 * Finds an input by its accessible label or its placeholder. The cast hides that there may be none
 * yet, so `type` waits for the field before filling it.
 */
const field = (label: string) =>
  document.querySelector(
    `input[aria-label="${label}"], input[placeholder="${label}"]`,
  ) as HTMLInputElement
const type = async (label: string, text: string) => {
  await expect.poll(() => field(label)).toBeTruthy()
  await fill(field(label), text)
}
const refuse = (status: number) => () => new Response(null, { status })
const memberNamed = (name: string) =>
  onlineState.accounts.find(({ user }) => user.name === name)?.membership

// The six failures must be on screen before the texts are checked for absence; during loading that
// check would pass without proving anything.
test('what could not be loaded reads neither as nothing nor as 0 ₫, and is there after a retry', async () => {
  await press('Lists not loaded')
  const retries = () => document.querySelectorAll<HTMLElement>('[role=alert] button')
  await expect.poll(() => retries().length).toBe(6)
  expect(screen()).not.toMatch(/0₫|No one has|No purchases|No commission|no collaborators/)
  await act(async () => {
    // `querySelectorAll` returns a fixed list, so a button that disappears after an earlier click
    // doesn't upset the loop.
    for (const retry of retries()) retry.click()
  })
  await sees('Withdraw 1.236.000₫')
  await expect.poll(() => document.querySelector('[role=alert]')).toBeNull()
})

test('a first load that fails says so of the link and of the membership', async () => {
  await press('Nothing loaded')
  await sees("Couldn't load your referral code.")
  await sees('Could not load your collaborator profile.')
  expect(screen()).not.toContain('Become a collaborator')
})

const PAYOUTS = '/server/collaborators/me/payouts'

/**
 * The account number is typed with spaces around it; the sent withdrawal shows it without them.
 */
async function requestWithdrawal() {
  await press('Withdraw 1.236.000₫')
  await type('Bank', 'Vietcombank')
  await type('Account number', ' 19033333 ')
  await type('Account holder', 'NGUYEN THI LAN')
  await press('Send request')
}

test('a withdrawal whose answer was lost counts as sent, and leaves nothing to send again', async () => {
  await sees('Withdraw 1.236.000₫')
  // The request is passed on to the fake service first and the error thrown afterwards, so the
  // withdrawal is booked although the page sees a lost connection.
  answerNext(PAYOUTS, async (request) => {
    const { url, method, headers } = request
    await fetch(url, { method, headers, body: await request.text() })
    throw new TypeError('connection lost')
  })
  await requestWithdrawal()
  await sees('Vietcombank · 19033333')
  await sees('Available0₫')
  // A single entry of 1,236,000 proves that the withdrawal was booked, and not sent twice.
  expect(serviceState.payouts.map(({ amountVnd }) => amountVnd)).toEqual([
    1_236_000, 90_000, 150_000,
  ])
})

test('after a withdrawal that failed, nothing is offered until it is known what is left', async () => {
  await sees('Withdraw 1.236.000₫')
  for (const _ of Array(3)) answerNext(PAYOUTS, refuse(503)) // the request, and both looks at what is left
  await requestWithdrawal()
  await sees("Couldn't load your collaborator data.")
  expect(screen()).not.toContain('Withdraw 1')
  await press('Retry')
  await press('Withdraw 1.236.000₫')
  // What was typed before the failure is still in the form, spaces included.
  expect(field('Account number').value).toBe(' 19033333 ')
})

// The first edit types 5 and cancels, so reopening must show the stored 8 and not the abandoned
// draft. The second asks for 25, and the service ends up with 12.
test('a rate stays below that of the collaborator above, and is the member’s own at each edit', async () => {
  const editHoa = async () => {
    await sees('hoa@example.com')
    await press('Edit commission: hoa@example.com')
  }
  await editHoa()
  await type('Edit commission: hoa@example.com', '5')
  await press('Cancel: hoa@example.com')
  await editHoa()
  expect(field('Edit commission: hoa@example.com').value).toBe('8')
  await type('Edit commission: hoa@example.com', '25')
  await act(async () => field('Edit commission: hoa@example.com').form?.requestSubmit())
  await expect.poll(() => memberNamed('Hoa')?.commissionPercent).toBe(12)
})

test('a collaborator is removed only once the user has confirmed it', async () => {
  await sees('minh@example.com')
  await press('Remove from network: minh@example.com')
  // Checked between the two clicks: opening the dialog alone must leave the member active.
  expect(memberNamed('Minh')?.status).toBe('active')
  const confirm = document.querySelector<HTMLElement>('[role=alertdialog] button:last-of-type')
  await act(async () => confirm?.click())
  await sees('removed')
  expect(memberNamed('Minh')?.status).toBe('removed')
})

test('an invite that could not be revoked says so', async () => {
  await sees('khanh@example.com')
  // Just the first attempt is refused; the second press goes through and the invite disappears.
  answerNext('/server/collaborators/invites/khanh', refuse(500))
  await press('Revoke invite: khanh@example.com')
  await sees("Couldn't revoke the invite.")
  await press('Revoke invite: khanh@example.com')
  await expect.poll(screen).not.toContain('khanh@example.com')
})

// Four attempts in turn: "-lan" breaks the rule for codes, a 409 reads as taken, a 500 as a
// general failure, and "Lan-Moi" is saved in lower case.
test('who has no code yet chooses one, and learns why another can not be had', async () => {
  await press('Nobody yet')
  await press('Edit code')
  const save = async (code: string) => {
    await type('Referral code', code)
    await press('Save')
  }
  await save('-lan')
  await sees('4-24 characters: lowercase letters, digits and hyphens.')
  answerNext('/server/referrals/me/code', refuse(409))
  await save('minh')
  await sees('That code is taken.')
  answerNext('/server/referrals/me/code', refuse(500))
  await save('lan-moi')
  await sees("Couldn't save the code.")
  await save('Lan-Moi')
  await sees('Referral code: lan-moi')
})

test('who applies is a collaborator at once', async () => {
  await press('Nobody yet')
  await press('Become a collaborator')
  await type('Jane Smith', ' L ')
  await type('09xxxxxxxx', '0900000000')
  // Looked up by its exact text because the test has to read `disabled`, not just press. " L "
  // keeps the button disabled, while " Lan " lets the application through.
  const submit = () =>
    [...document.querySelectorAll('button')].find((one) => one.textContent === 'Submit application')
  expect(submit()?.disabled).toBe(true)
  await type('Jane Smith', ' Lan ')
  await press('Submit application')
  await sees('LevelF1')
  await sees('30%')
})

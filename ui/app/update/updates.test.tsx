/*
 * Tests the provider, machine and dialog together against a mocked host. Fake timers drive the
 * check interval and the snooze, mocked host functions answer the checks, and host events stand
 * for progress and failures. The tests read the result from the shared update state, the dialog's
 * buttons and the calls that reached the host. Each test starts from the defaults set before it:
 * an update is found, nothing is busy and the window has the focus.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act, type ReactNode } from 'react'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { UpdateCheckResult } from '../../../common/updates'
import { removeVoiceJob, upsertVoiceJob } from '../../areas/voice/work/voiceJobs'
import { type AppUpdateState, useAppUpdate } from '../../client/appUpdate'
import { sendHostEvent } from '../../gallery/fakeHost'
import { i18n } from '../../i18n/i18n'
import { Dialog, DialogPopup } from '../../kit/overlays/Dialog'
import { LeaveGuard } from '../../project/LeaveGuard'
import { press } from '../../testing/press'
import { render, renderHook } from '../../testing/render'
import { UpdateDialogHost } from './UpdateDialogHost'
import { UpdateProvider } from './UpdateProvider'
import { UPDATE_CHECK_INTERVAL_MS, UPDATE_SNOOZE_MS } from './updateMachine'

const none: UpdateCheckResult = { available: false, version: null, notes: null, error: null }
const found = { ...none, available: true, version: '1.8.0', notes: '- Scenes' }
const failed = { ...none, error: 'check_failed' } as const

const check = vi.fn<() => Promise<UpdateCheckResult>>()
const downloadAndInstall = vi.fn<() => Promise<void>>()
const isBusy = vi.fn<() => Promise<boolean>>()
const notify = vi.fn(async () => {})

beforeEach(async () => {
  // The expected texts below are the English ones.
  await i18n.changeLanguage('en')
  localStorage.clear()
  // Has to come before anything is rendered, so that the machine's timers are fake from the first
  // check on.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  vi.stubGlobal('api', {
    ...api,
    isBusy,
    updater: { check, downloadAndInstall },
    notify: { show: notify },
  })
  check.mockReset().mockResolvedValue(found)
  // Never settles, like an installation that still runs; tests end it by a host event or replace
  // it with a rejection.
  downloadAndInstall.mockReset().mockReturnValue(new Promise(() => {}))
  isBusy.mockReset().mockResolvedValue(false)
  notify.mockClear()
  // A focused window counts as in use, so no desktop notification is expected unless a test
  // changes this.
  vi.spyOn(document, 'hasFocus').mockReturnValue(true)
})

const Around = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={new QueryClient()}>
    <UpdateProvider>
      {children}
      <UpdateDialogHost />
      <LeaveGuard />
    </UpdateProvider>
  </QueryClientProvider>
)

const start = () => renderHook(useAppUpdate, Around)
/**
 * The asynchronous variant also lets promises settle, so `wait(0)` is enough for an answered check
 * to reach the dialog.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
const tell = (...event: Parameters<typeof sendHostEvent>) => act(() => void sendHostEvent(...event))
const buttons = () =>
  [...document.querySelectorAll('[role=alertdialog] button')].map((button) => button.textContent)
const shown = ({ status, latestVersion, open }: AppUpdateState) => [status, latestVersion, open]

/** A promise and what keeps it. */
function later<Value>() {
  // The promise runs its callback at once, so the placeholder is replaced before the pair is
  // returned.
  let keep = (_: Value) => {}
  const promise = new Promise<Value>((resolve) => {
    keep = resolve
  })
  return [keep, promise] as const
}

test('an update is offered at once, and again an hour after "Later"', async () => {
  const update = await start()
  await wait(0)
  expect(shown(update.current)).toEqual(['available', '1.8.0', true])
  expect(document.querySelector('[role=alertdialog]')?.textContent).toMatch(/v1\.8\.0.*Scenes/)
  expect(notify).not.toHaveBeenCalled()

  await press('Later')
  expect(shown(update.current)).toEqual(['available', '1.8.0', false])
  // The quiet checks go on during the snooze and find this version, but the user still sees 1.8.0
  // until the snooze ends.
  check.mockResolvedValue({ ...found, version: '1.9.0' })
  await wait(UPDATE_SNOOZE_MS - 1)
  // Twelve calls: the one at the start and eleven more, five to fifty-five minutes later.
  expect(check).toHaveBeenCalledTimes(UPDATE_SNOOZE_MS / UPDATE_CHECK_INTERVAL_MS)
  expect(shown(update.current)).toEqual(['available', '1.8.0', false])
  await wait(1)
  expect(shown(update.current)).toEqual(['available', '1.9.0', true])
})

test('a copy that can install no update looks for none', async () => {
  check.mockResolvedValue({ ...none, error: 'no_release_key' })
  const update = await start()
  await wait(UPDATE_CHECK_INTERVAL_MS)
  expect(shown(update.current)).toEqual(['idle', null, false])
  expect(update.current.isUnofficial).toBe(true)
  // A whole interval has passed, in which a second check would have come if the machine were still
  // watching.
  expect(check).toHaveBeenCalledOnce()
})

// The three cases cover both sources of busyness and a failing question, which counts as busy.
test.each([
  ['a voice is being made', () => addVoiceJob(), () => removeVoiceJob('p', 'a')],
  ['the host is busy', () => isBusy.mockResolvedValue(true), () => isBusy.mockResolvedValue(false)],
  ['nobody knows', () => isBusy.mockRejectedValue('gone'), () => isBusy.mockResolvedValue(false)],
])(
  'while %s no update is offered, and the first check after that offers it',
  async (_, work, rest) => {
    // The rejected question is logged as a warning, which would clutter the output.
    const warn = vi.spyOn(console, 'warn').mockReturnValue()
    work()
    const update = await start()
    // One millisecond before the second check: the first one found the update but was held back.
    await wait(UPDATE_CHECK_INTERVAL_MS - 1)
    expect(shown(update.current)).toEqual(['idle', null, false])
    rest()
    await wait(1)
    expect(update.current.open).toBe(true)
    warn.mockRestore()
  },
)

function addVoiceJob() {
  const now = new Date(Date.now() + UPDATE_CHECK_INTERVAL_MS).toISOString()
  const job = { id: 'a', kind: 'clone', status: 'queued', charCount: 9 } as const
  upsertVoiceJob('p', { ...job, createdAt: now, updatedAt: now })
}

test('an offer that is still being weighed comes to nothing when the user has answered it', async () => {
  const [answer, whenAnswered] = later<boolean>()
  isBusy.mockReturnValue(whenAnswered)
  const update = await start()
  await wait(0)
  // The check that the user asks for opens the dialog while the busy question is still pending,
  // which drops that question.
  await act(async () => update.current.triggerCheck())
  await press('Later')
  // Without being dropped, this "not busy" would open the dialog again right after "Later".
  await act(async () => answer(false))
  expect(shown(update.current)).toEqual(['available', '1.8.0', false])
})

test('a check that the user asks for is answered whatever runs', async () => {
  check.mockResolvedValue(none)
  isBusy.mockResolvedValue(true)
  const update = await start()
  const checkNow = async (answer: UpdateCheckResult) => {
    check.mockResolvedValue(answer)
    // Sent synchronously, so that the `checking` status can be seen before the answer arrives.
    act(() => update.current.triggerCheck())
    expect(update.current.status).toBe('checking')
    await wait(0)
    return shown(update.current)
  }
  expect(await checkNow(none)).toEqual(['up-to-date', null, false])
  expect(await checkNow(failed)).toEqual(['error', null, false])
  expect(await checkNow(found)).toEqual(['available', '1.8.0', true])
  await press('Later')
  // Asking again overrides the running snooze.
  expect(await checkNow(found)).toEqual(['available', '1.8.0', true])
  await press('Later')
  expect(await checkNow(none)).toEqual(['up-to-date', null, false])
  // The empty check cleared `found` but left the snooze running; at its end there is nothing to
  // offer, and the dialog stays closed.
  await wait(UPDATE_SNOOZE_MS)
  expect(update.current.open).toBe(false)
  expect(notify).not.toHaveBeenCalled()
})

test('an installation can fail and be tried again, and no check disturbs it', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const update = await start()
  await wait(0)
  // Nothing is being installed yet, so the event must leave the status alone.
  tell('updater:install-error', 'network')
  expect(update.current.status).toBe('available')

  const [answer, whenAnswered] = later<UpdateCheckResult>()
  // Keeps the user's check open until the installation has begun.
  check.mockReturnValue(whenAnswered)
  act(() => update.current.triggerCheck())
  await press('Update now')
  // Had the check survived, its empty result would have cleared the offer and its version.
  await act(async () => answer(none))
  expect(shown(update.current)).toEqual(['available', '1.8.0', true])
  expect(buttons()).toEqual(['Downloading...'])
  // The failure also restarts the quiet check, which now finds nothing. The dialog stays usable
  // because it shows `offered`, not `found`.
  tell('updater:install-error', 'network')
  expect(update.current.status).toBe('error')
  expect(buttons()).toEqual(['Later', 'Try again'])

  // A rejected call has to end like the host's failure event, but is logged as well.
  downloadAndInstall.mockRejectedValueOnce(new Error('disk full'))
  await press('Try again')
  expect(log).toHaveBeenCalledWith('NativeCommandError: updater:downloadAndInstall: disk full')
  expect(buttons()).toEqual(['Later', 'Try again'])

  await press('Try again')
  tell('updater:download_progress', { received: 5, total: 10 })
  expect(document.querySelector('[role=progressbar]')?.getAttribute('aria-valuenow')).toBe('50')
  expect(buttons()).toEqual(['Downloading...'])
  tell('updater:download_progress', { received: 10, total: 10 })
  expect(buttons()).toEqual(['Installing...'])
  tell('updater:install-error', 'network')
  // The download was complete at 10 of 10, so the text blames the installation instead of the
  // download.
  expect(document.querySelector('[role=alertdialog]')?.textContent).toMatch(/install the update/)
  // One attempt ended by an event, one by a rejection, and one by an event after the download.
  expect(downloadAndInstall).toHaveBeenCalledTimes(3)
})

test('nothing that runs is interrupted before the user was asked', async () => {
  const update = await start()
  await wait(0)
  // Work begins only after the offer was made, so the question has to be asked again at the press.
  isBusy.mockResolvedValue(true)
  await press('Update now')
  // The question opens on top of the update dialog, so the last one in the document is meant.
  const question = () => [...document.querySelectorAll('[role=alertdialog]')].at(-1)?.textContent
  expect(question()).toMatch(/still running/)
  // Refusing returns to the offer, from which the update can be started again.
  await press('Stay')
  expect(downloadAndInstall).not.toHaveBeenCalled()
  await press('Update now')
  await press('Stop and update')
  expect(update.current.isInstalling).toBe(true)
})

test('a window that nobody looks at also tells of an update on the desktop', async () => {
  vi.spyOn(document, 'hasFocus').mockReturnValue(false)
  await start()
  await wait(0)
  expect(notify.mock.calls).toEqual([
    ['New update available', 'Version 1.8.0 is ready. Open the app to update.'],
  ])
})

test('while the focus is lost, no key closes the dialog below', async () => {
  const close = vi.fn()
  await render(
    <Dialog open onOpenChange={close}>
      <DialogPopup />
    </Dialog>,
  )
  await start()
  await wait(100)
  const dialog = document.querySelector('[role=alertdialog]')
  expect(document.activeElement).toBe(dialog)
  // Leaves the focus on the body, where the next key press lands and could reach the dialog below.
  act(() => (document.activeElement as HTMLElement).blur())
  const options = { key: 'Escape', bubbles: true, cancelable: true }
  act(() => void document.body.dispatchEvent(new KeyboardEvent('keydown', options)))
  expect(close).not.toHaveBeenCalled()
  expect(document.activeElement).toBe(dialog)
})

test('a build that leaves updates to others never looks for them', async () => {
  vi.stubEnv('VITE_AUTO_UPDATE', 'false')
  // The machine picks its initial state when its module loads, so the modules must be loaded again
  // after the variable is set.
  vi.resetModules()
  const { UpdateProvider } = await import('./UpdateProvider')
  // Loaded after the reset as well, so that card and provider share the same context object.
  const { AboutCard } = await import('../../areas/account/settings/AboutCard')
  const card = await render(
    <QueryClientProvider client={new QueryClient()}>
      <UpdateProvider>
        <AboutCard />
      </UpdateProvider>
    </QueryClientProvider>,
  )
  await wait(UPDATE_CHECK_INTERVAL_MS)
  expect(card.textContent).toContain('1.7.2')
  expect(card.querySelector('button')).toBeNull()
  expect(check).not.toHaveBeenCalled()
})

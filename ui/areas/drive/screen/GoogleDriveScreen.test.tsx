/*
 * Drives the whole Google Drive screen against a fake host and service, and checks the text that a
 * user would read. Most tests sign in, which prepares the service's answers, then put the upload
 * queue or the stored settings into a state, and only then open the screen. Browser answers are
 * imitated by host events. Because fetches settle later, most checks after them poll.
 */
import { act } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import type { DriveItem } from '../../../../common/drive'
import { hostState, sendHostEvent } from '../../../gallery/fakeHost'
import { SampleScreen } from '../../../gallery/SampleScreen'
import { i18n } from '../../../i18n/i18n'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { signIn } from '../../../testing/signIn'
import {
  getDriveLastError,
  isDriveAutoBackupEnabled,
  setDriveAutoBackup,
  setDriveLastError,
} from '../work/autoBackup'
import {
  clearDone,
  clearUploads,
  enqueueDriveUploads,
  markDone,
  markFailed,
} from '../work/uploadQueue'
import { GoogleDriveScreen } from './GoogleDriveScreen'

// The tests compare English wording, so the language has to be set before the first of them
// renders.
await i18n.changeLanguage('en')

/**
 * One name serves as id, file name and keys, so names must differ within a test. The size is 1 MB,
 * and more overrides single fields.
 */
const item = (name: string, created_at: number, more: Partial<DriveItem> = {}) => ({
  id: name,
  file_name: name,
  size_bytes: 1_048_576,
  status: 'uploaded',
  error: null,
  created_at,
  source_key: name,
  drive_file_id: name,
  ...more,
})

// The queue and the backup setting live in modules and outlast a test, so they are reset here. The
// spies keep errors out of the output and stop windows from opening.
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(window, 'open').mockReturnValue(null)
  clearUploads()
  setDriveAutoBackup(false)
})

const open = () => render(<SampleScreen path="/google-drive" screen={GoogleDriveScreen} />)

/**
 * Gives an empty text when nothing matches, so a missing element fails a comparison instead of
 * throwing.
 */
const textOf = (selector: string) => document.querySelector(selector)?.textContent ?? ''
const screen = () => textOf('[data-slot=screen]')
/**
 * Wrapped in act so that React has applied the event before the next check.
 */
const answer = (status: string) =>
  act(async () => sendHostEvent('drive:callback', { status, pickedFileIds: [] }))

test('a consent counts while it is waited for, and switches the backup on', async () => {
  const { state } = await signIn()
  // A leftover error, there to show that a successful connection clears it.
  setDriveLastError('settings.driveStorageFull')
  await open()
  // Comes before anyone pressed Connect, so it must not switch the backup on.
  await answer('connected')
  expect(isDriveAutoBackupEnabled()).toBe(false)

  await press('Connect Google Drive')
  expect(screen()).toContain('Waiting for you to approve')
  await answer('denied')
  expect(screen()).toContain('You declined the permission.')

  await press('Connect Google Drive')
  // The account has to exist before the event is sent, as the screen then asks the service for it.
  state.driveAccount = { email: 'lan@example.com', needsReconnect: false }
  await answer('connected')
  await expect.poll(screen).toContain('lan@example.com')
  expect([isDriveAutoBackupEnabled(), getDriveLastError()]).toEqual([true, null])

  await press('Disconnect')
  await expect.poll(screen).toContain('Connect Google Drive')
  expect(isDriveAutoBackupEnabled()).toBe(false)
})

/** As from the browser, without a link that tells what was done there. */
async function comeBack() {
  // The fake clock must be in place before the focus event, so that timers started by it can be
  // moved on by 2000 ms. The real clock returns before the caller starts to poll.
  vi.useFakeTimers()
  dispatchEvent(new Event('focus'))
  await act(() => vi.advanceTimersByTimeAsync(2000))
  vi.useRealTimers()
}

test('who comes back without an answer can try again', async () => {
  await signIn()
  await open()
  await press('Connect Google Drive')
  await comeBack()
  await expect.poll(screen).not.toContain('Waiting')
  // The waiting has ended by now, yet a late consent still counts, unlike one that was never asked
  // for.
  await answer('connected')
  expect(isDriveAutoBackupEnabled()).toBe(true)
})

test('who has allowed it and comes back by hand is connected', async () => {
  const { state } = await signIn()
  await open()
  await press('Connect Google Drive')
  // No event tells of this account; coming back to the window alone must lead to its discovery.
  state.driveAccount = { email: 'lan@example.com', needsReconnect: false }
  await comeBack()
  await expect.poll(screen).toContain('lan@example.com')
  expect(isDriveAutoBackupEnabled()).toBe(true)
})

test('an access that has expired is said once, with the ways out of it', async () => {
  await signIn({ driveAccount: { email: 'lan@example.com', needsReconnect: true } })
  // Set so that there is something to hide: the message about expired access must stand without
  // it.
  setDriveLastError('settings.driveStorageFull')
  await open()
  await expect.poll(screen).toContain('Google Drive access has expired')
  // The two labels run together because textContent puts nothing between neighbouring buttons.
  expect(screen()).toContain('Reconnect Google DriveDisconnect')
  expect(screen()).not.toMatch(/lan@example|no space/)
})

test('what could not be loaded is not taken for a Drive that is not connected, or empty', async () => {
  const { answerNext } = await signIn({
    driveAccount: { email: 'lan@example.com', needsReconnect: false },
  })
  // A function, because the body of a Response can be read just once and each request needs its
  // own.
  const refuse = () => new Response('', { status: 500 })
  answerNext('/server/drive/status', refuse)
  answerNext('/server/drive/items', refuse)
  await open()
  await expect.poll(screen).toContain("Couldn't load your Drive account")
  expect(screen()).not.toContain('Connect Google Drive')
  // This loads the account, and with it the history appears for the first time. Its request then
  // meets the second refusal, which is why a second Retry follows.
  await press('Retry')
  await expect.poll(screen).toContain("Couldn't load the trial copies")
  expect(screen()).toContain('lan@example.com')
  expect(screen()).not.toContain('No trial copies')
  await press('Retry')
  await expect.poll(screen).toContain('No trial copies yet.')
})

test('a backup without a Drive can be switched off', async () => {
  await signIn()
  setDriveAutoBackup(true)
  enqueueDriveUploads(['/one'])
  // The label of the connect button serves as the error here, so in the row it is followed
  // directly by the retry button's text.
  markFailed('/one', 'settings.driveConnect')
  await open()
  await expect.poll(screen).toContain('Connect Google DriveTry again')
  await act(async () => document.querySelector<HTMLElement>('[role=switch]')?.click())
  expect(isDriveAutoBackupEnabled()).toBe(false)
  expect(document.body.textContent).not.toContain('trial copy failed')
})

test('what is on its way stands above what was backed up, which only opens for the latest day', async () => {
  const now = Date.now()
  // The older item is three days back and comes first in the list, so the order on screen can't
  // simply be that of the input.
  const driveItems = [
    item('old.mp4', now - 3 * 86_400_000),
    item('new.mp4', now, { size_bytes: null, status: 'archived' }),
  ]
  await signIn({ driveAccount: { email: '', needsReconnect: false }, driveItems })
  enqueueDriveUploads(['/done', '/full', '/running'])
  markDone('/done')
  markFailed('/full', 'settings.driveStorageFull')
  // Half of 1,048,576 bytes, hence 0.50 MB of 1.00 MB and 50% below.
  const progress = { filePath: '/running', uploaded: 524_288, total: 1_048_576 }
  sendHostEvent('drive:upload-progress', progress)
  await open()

  const rows = () => Array.from(document.querySelectorAll('tbody tr'), (row) => row.textContent)
  await expect.poll(rows).toHaveLength(3)
  // The finished upload has no row, and old.mp4 has none because its day is closed. A size of null
  // becomes a dash, and the unknown status "archived" is shown as it came.
  expect(rows()).toEqual([
    'running0.50 MB / 1.00 MBCopying 50%-',
    'full-This computer has no space left for the copies.Try again-',
    expect.stringMatching(/^new.mp4-archived\d?\d:\d\d.[AP]M$/),
  ])
  // The link says 2/3 while one file is done and another is running; the screen's own line counts
  // the finished ones, 1/3.
  expect(textOf('a[data-href="/google-drive"]')).toMatch(/^Trial backup 2\/3.*running - 50%$/)
  expect(screen()).toContain('Making trial copies - 1/3 files done')
})

test.each([
  [
    'copies on this computer',
    {},
    /only a trial.*Trial copy.*1 trial copy on/,
    /uploaded|backed up|your Drive/i,
  ],
  [
    'copies that Google has',
    { standIn: undefined },
    /your Drive.*Uploaded.*backed up to/,
    /trial/i,
  ],
])('%s are called so', async (_, more, said, unsaid) => {
  const driveAccount = { email: 'lan@example.com', needsReconnect: false }
  const { answerNext } = await signIn({ driveAccount, driveItems: [item('a.mp4', Date.now())] })
  // In the second case more sets standIn to undefined, which overrides true, and JSON then leaves
  // the field out.
  const status = { connected: true, ...driveAccount, standIn: true, ...more }
  answerNext('/server/drive/status', () => Response.json(status))
  enqueueDriveUploads(['/done'])
  markDone('/done')
  await open()
  await expect.poll(screen).toContain('a.mp4')
  const all = () => `${screen()} ${textOf('a[data-href="/google-drive"]')}`
  await expect.poll(all).toMatch(said)
  expect(all()).not.toMatch(unsaid)
})

test('copies on this computer are called so before the service has answered', async () => {
  const { answerNext } = await signIn({ driveItems: [item('a.mp4', Date.now())] })
  // Never settles, so the status stays pending for the whole test. The backup is switched on below
  // because the history would otherwise wait for a connected account.
  answerNext('/server/drive/status', () => new Promise(() => {}))
  setDriveAutoBackup(true)
  await open()
  await expect.poll(screen).toContain('a.mp4')
  expect(screen()).toMatch(/only a trial.*Trial copy/)
  expect(screen()).not.toMatch(/uploaded|backed up/i)
})

test('a failed backup can be tried again, and its message hidden until something else happens', async () => {
  await signIn({ driveAccount: { email: '', needsReconnect: false } })
  setDriveAutoBackup(true)
  hostState.files.set('/two', { url: '', size: 7 })
  enqueueDriveUploads(['/one', '/two'])
  markDone('/one')
  markFailed('/two', 'drive.problem.offline')
  await open()
  const badge = () => textOf('a[data-href="/google-drive"]')
  expect(badge()).toContain('1 trial copy failed')
  await press('Hide this message')
  expect(badge()).toBe('')
  // Removing finished uploads is no new failure, so the hidden message must stay hidden.
  await act(async () => clearDone())
  expect(badge()).toBe('')

  // The retry fails again, and this new failure brings the message back.
  await press('Try again')
  await expect.poll(badge).toContain('1 trial copy failed')
})

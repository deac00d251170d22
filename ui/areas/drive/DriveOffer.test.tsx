/*
 * Checks the two answers to the offer of a backup: consent given in the browser, and a refusal.
 * Each test starts with the dialog already open, because the shared setup signs in, renders and
 * presses the offer. The browser's part is played by host events, which the tests send themselves.
 */
import { act } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { hostState, sendHostEvent } from '../../gallery/fakeHost'
import { routesTo, SampleApp } from '../../gallery/SampleApp'
import { i18n } from '../../i18n/i18n'
import { checkSession } from '../../online/account'
import { press } from '../../testing/press'
import { render } from '../../testing/render'
import { signIn } from '../../testing/signIn'
import { DriveOffer } from './DriveOffer'
import { isDriveAutoBackupEnabled } from './work/autoBackup'
import { getDriveUploadQueue } from './work/uploadQueue'

await i18n.changeLanguage('en')

const VIDEO = '/shop/videos/video_1.mp4'
/**
 * The offer hides itself unless the app has a `/google-drive` route, so the sample needs that path
 * besides the one it opens on.
 */
const screens = routesTo(() => <DriveOffer paths={[VIDEO]} />, '/', '/google-drive')

beforeEach(async () => {
  hostState.files.set(VIDEO, { url: '', size: 7 })
  await signIn()
  await checkSession() // each test has a user of its own
  await render(<SampleApp path="/" screens={screens} user={null} projects={[]} />)
  await press('Try a backup')
})

const textOf = (selector: string) => document.querySelector(selector)?.textContent ?? null

test('what is there is backed up once the user has given their consent in the browser', async () => {
  // Keeps the test from opening a real window.
  vi.spyOn(window, 'open').mockReturnValue(null)
  await press('Connect Drive')
  // Waits within `act`, so that React has rendered what follows from the event before the next
  // expectation reads the page.
  const answer = (status: string) =>
    act(async () => sendHostEvent('drive:callback', { status, pickedFileIds: [] }))
  await answer('denied')
  expect(textOf('[role=dialog] [role=alert]')).toBe('You declined the permission.')
  await answer('connected') // of a consent that nobody waits for any more
  expect(isDriveAutoBackupEnabled()).toBe(false)

  await press('Connect Drive')
  await answer('connected')
  expect(isDriveAutoBackupEnabled()).toBe(true)
  expect(getDriveUploadQueue().map(({ path }) => path)).toEqual([VIDEO])
})

test('who has said once that they want no backup is not asked again', async () => {
  // The offer button would still be in `main` if the dialog had stayed open, so its absence proves
  // both that the dialog closed and that the answer was kept.
  await press('Not now')
  expect(isDriveAutoBackupEnabled()).toBe(false)
  expect(textOf('main')).not.toContain('Try a backup')
})

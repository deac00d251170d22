/*
 * Runs the Drive client against the service that `signIn` sets up, with the shell's two ways of
 * opening a page replaced by mocks. Each test starts signed in, with a connected account and two
 * files. The tests follow a request both ways: which path and body go out, which browser opens the
 * answered page, and what a caller gets when the request fails.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { API_BASE } from '../../../online/service'
import { signIn } from '../../../testing/signIn'
import {
  connectDrive,
  disconnectDrive,
  getDriveAccessToken,
  getDriveStatus,
  openDrivePicker,
  resolvePickedDriveFiles,
} from './driveClient'

const openUrl = vi.fn(async () => {})
const inChrome = vi.fn(async () => {})

let service: Awaited<ReturnType<typeof signIn>>
beforeEach(async () => {
  // The two shell mocks are shared by the whole file, so calls left from an earlier test would
  // break the exactly-once expectations below.
  vi.clearAllMocks()
  vi.spyOn(console, 'error').mockReturnValue()
  vi.stubGlobal('api', { shell: { openUrl, openUrlInChrome: inChrome } })
  service = await signIn({
    driveAccount: { email: 'lan@example.com', needsReconnect: false },
    driveFiles: [
      { id: 'f1', name: 'one.mp4' },
      { id: 'f2', name: 'two.mp4', size: 7 },
    ],
  })
})

// An empty 500 answer has neither code nor message, so `driveRequest` fills in "UNKNOWN" and "Lỗi
// 500". A rejected fetch has no status at all and becomes 0.
test.each([
  [
    'the code and message of the service',
    async () => Response.json({ code: 'REAUTH_REQUIRED', message: 'Hết hạn' }, { status: 403 }),
    { status: 403, code: 'REAUTH_REQUIRED', message: 'Hết hạn' },
  ],
  [
    'the status when the service says nothing',
    async () => new Response('', { status: 500 }),
    { status: 500, code: 'UNKNOWN', message: 'Lỗi 500' },
  ],
  [
    'that the service was not reached',
    () => Promise.reject(new TypeError('offline')),
    { status: 0, code: 'NETWORK', message: 'Không kết nối được máy chủ' },
  ],
])('a failure carries %s', async (_, answer, failure) => {
  service.answerNext('/server/drive/status', answer)
  await expect(getDriveStatus()).rejects.toMatchObject({ name: 'DriveApiError', ...failure })
})

// Consent alone goes through `openUrl`; whatever leads to the picker goes through Chrome. An empty
// list of types is left out of the body, hence `{}`.
test.each([
  ['the consent page', () => connectDrive(), openUrl, 'connect?origin=desktop'],
  ['the consent page', () => connectDrive(true), inChrome, 'connect?origin=desktop&pick=1'],
  ['the picker', () => openDrivePicker([]), inChrome, 'picker-ticket', '{}'],
  [
    'the picker for videos',
    () => openDrivePicker(['video/mp4']),
    inChrome,
    'picker-ticket',
    '{"mimeTypes":["video/mp4"]}',
  ],
] as const)('opens %s', async (_, open, browser, path, body?: string) => {
  await open()
  const request = expect.objectContaining({ body })
  expect(fetch).toHaveBeenCalledExactlyOnceWith(`${API_BASE}/server/drive/${path}`, request)
  expect(browser).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/\/google\/\w{64}$/))
})

test('without a connection there is nothing to pick or to download', async () => {
  expect(await resolvePickedDriveFiles(['f2'])).toEqual([{ id: 'f2', name: 'two.mp4', size: 7 }])
  expect(await getDriveAccessToken()).toMatch(/./)
  expect(await getDriveStatus()).toMatchObject({ connected: true, email: 'lan@example.com' })
  // The calls that succeeded above are repeated after this, so the refusals come from the
  // disconnection and not from the setup.
  await disconnectDrive()
  expect(await getDriveStatus()).toEqual({
    connected: false,
    needsReconnect: false,
    standIn: true,
  })
  await expect(openDrivePicker()).rejects.toMatchObject({ code: 'NOT_CONNECTED' })
  await expect(getDriveAccessToken()).rejects.toMatchObject({ code: 'NOT_CONNECTED' })
})

/*
 * Checks two sides of the Drive client with a stubbed fetch and stubbed browser calls: how
 * failures become errors with status, code and message, and which page is opened in which browser.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { API_BASE } from '../online/service'
import { connectDrive, getDriveStatus, openDrivePicker } from './driveClient'

/**
 * The default answer holds the address that the page tests expect to see opened.
 */
const send = vi.fn(async (_address: string, _request?: RequestInit) =>
  Response.json({ url: 'https://service.test/page' }),
)
const openUrl = vi.fn(async () => {})
const inChrome = vi.fn(async () => {})

beforeEach(() => {
  // Calls of earlier tests must be forgotten, because the last test demands exactly one.
  vi.clearAllMocks()
  vi.spyOn(console, 'error').mockReturnValue()
  vi.stubGlobal('fetch', send)
  vi.stubGlobal('api', { shell: { openUrl, openUrlInChrome: inChrome } })
})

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
  // Replaces the answer for the next request only; later ones get the default again.
  send.mockImplementationOnce(answer)
  await expect(getDriveStatus()).rejects.toMatchObject({ name: 'DriveApiError', ...failure })
})

// Each row gives path, body, call and browser. Connecting without picking uses the ordinary
// browser call, the other rows the Chrome one. An empty list of types is left out of the body,
// hence "{}".
test.each([
  ['/server/drive/connect?origin=desktop', undefined, () => connectDrive(), openUrl],
  ['/server/drive/connect?origin=desktop&pick=1', undefined, () => connectDrive(true), inChrome],
  ['/server/drive/picker-ticket', '{}', () => openDrivePicker([]), inChrome],
  [
    '/server/drive/picker-ticket',
    '{"mimeTypes":["video/mp4"]}',
    () => openDrivePicker(['video/mp4']),
    inChrome,
  ],
])('opens the page that %s answers to %s', async (path, body, open, browser) => {
  await open()
  expect(send).toHaveBeenCalledWith(API_BASE + path, expect.objectContaining({ body }))
  expect(browser).toHaveBeenCalledExactlyOnceWith('https://service.test/page')
})

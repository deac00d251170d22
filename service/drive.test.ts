/*
 * Walks through the Drive routes from both sides: `drive.ask` sends what the application asks, and
 * `drive.browse` what the browser or an uploading host sends. The tests share the variable
 * `drive`, which is started anew before each of them and stopped after it. Some set
 * `drive.account` directly to reach a state, and look into the folder to see which bytes are
 * really there.
 */
import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { aFile, startDrive } from '../tests/support/drive'
import { readState } from './keptState'

let drive: Awaited<ReturnType<typeof startDrive>>
beforeEach(async () => {
  // With only `Date` faked, the clock stands still until a test moves it, so `created_at` can be
  // compared exactly, while timers and file work run as usual.
  vi.useFakeTimers({ toFake: ['Date'] })
  drive = await startDrive({ driveFiles: [{ id: 'a', name: 'one.mp4', mimeType: 'video/mp4' }] })
})
afterEach(async () => {
  vi.useRealTimers()
  await drive.stop()
})

const DAY_MS = 24 * 3600_000
/**
 * The usual size of 3 is that of `abc`, which the first test sends in two parts.
 */
const openSession = (key: string, size = 3) => drive.ask('upload-session', aFile(key, size))
/**
 * A null id with an error reports a failed upload, an id without one a finished upload.
 */
const complete = (key: string, driveFileId: string | null, error: string | null = null) =>
  drive.ask('complete', { ...aFile(key, 3), driveFileId, error })

/** As the host does, but without https. */
const put = (sessionUri: string, range: string, body?: string) =>
  drive.browse(sessionUri, {
    method: 'PUT',
    headers: { 'Content-Range': `bytes ${range}`, 'Content-Length': String(body?.length ?? 0) },
    body,
  })

/**
 * Where there is no `Range` header the body is shown instead, so an upload of which nothing has
 * arrived reads as 308 with an empty text.
 */
const outcome = async (answer: Response) => [
  answer.status,
  answer.headers.get('Range') ?? (await answer.text()),
]

test('a file is stored once, whatever was cut off', async () => {
  const { sessionUri } = await openSession('one')
  expect(await outcome(await put(sessionUri, '*/3'))).toEqual([308, ''])
  // The same part comes twice, as from an upload whose connection seemed lost.
  const parts = [put(sessionUri, '0-1/3', 'ab'), put(sessionUri, '0-1/3', 'ab')]
  // The second append finds 2 bytes stored where its part starts at 0, and leaves the file alone.
  // Both answers still tell the true state, and the file holds `ab`, not `abab`.
  for (const answer of await Promise.all(parts)) {
    expect(await outcome(answer)).toEqual([308, 'bytes=0-1'])
  }
  // The same key and size find the open upload, so the host can go on where it was.
  expect((await openSession('one')).sessionUri).toBe(sessionUri)
  const { id } = await (await put(sessionUri, '2-2/3', 'c')).json()
  // The upload stays known until `complete`, so a host that missed the last answer can ask again
  // and gets the same id.
  expect(await (await put(sessionUri, '*/3')).json()).toMatchObject({ id })
  expect(await readFile(join(drive.folder, 'drive', id), 'utf8')).toBe('abc')

  await complete('one', null, 'offline')
  await complete('two', null, 'offline')
  // The success replaces the failure of `one` and goes to the end of the list, which is why `two`
  // comes first below.
  await complete('one', id)
  const done = { alreadyUploaded: true, driveFileId: id }
  expect(await openSession('one')).toMatchObject(done)
  expect((await drive.ask('items')).items).toMatchObject([
    { file_name: 'áo thun.mp4', status: 'failed', error: 'offline', size_bytes: 3 },
    { file_name: 'áo thun.mp4', status: 'uploaded', error: null, created_at: Date.now() },
  ])
  // The answer keeps the order of the question and leaves out the unknown id. File `a` was given
  // no size, so it shows none.
  expect(await drive.ask('picked', { fileIds: [id, 'none', 'a'] })).toEqual({
    files: [
      { id, name: 'áo thun.mp4', size: 3 },
      { id: 'a', name: 'one.mp4' },
    ],
  })
})

test('what is refused carries a code that the application knows', async () => {
  // The first round leaves its upload open although it is refused, so the second one finds it
  // there and must be refused all the same.
  for (const _ of ['at first', 'again']) {
    expect(await openSession('one', 2 ** 50)).toMatchObject({ code: 'STORAGE_FULL' })
  }
  drive.account.driveAccount = { email: 'lan@example.com', needsReconnect: true }
  expect(await drive.ask('token', {})).toMatchObject({ code: 'REAUTH_REQUIRED' })
  drive.account.driveAccount = null
  expect(await openSession('one')).toMatchObject({ code: 'NOT_CONNECTED' })
})

test('the keys to a Drive end, with its connection too, and an upload takes its bytes along', async () => {
  const { sessionUri } = await openSession('one')
  await put(sessionUri, '0-1/3', 'ab')
  const { accessToken } = await drive.ask('token', {})
  // The default applies only to a missing argument, so `read('')` really sends an empty token.
  const read = async (token = accessToken) =>
    (
      await drive.browse('/drive/v3/files/a?alt=media', {
        headers: { Authorization: `Bearer ${token}` },
      })
    ).status
  const send = async (uri = sessionUri) => (await put(uri, '*/3')).status
  // The right token gets as far as 404, because no bytes of `a` are stored; the others already
  // fail at the token.
  expect([await read(), await read(`${accessToken}0`), await read('')]).toEqual([404, 401, 401])
  expect([await send(), await send(`${sessionUri}0`)]).toEqual([308, 404])

  const { driveAccount } = drive.account
  await drive.ask('disconnect', {})
  // The token is still within its hour and the upload within its days: the missing connection
  // alone ends both.
  expect([await read(), await send()]).toEqual([401, 404])
  drive.account.driveAccount = driveAccount
  // With the connection back, only time counts. A day is beyond the token's hour, but within the
  // seven days of an upload.
  vi.advanceTimersByTime(DAY_MS)
  expect([await read(), await send()]).toEqual([401, 308])

  vi.advanceTimersByTime(7 * DAY_MS)
  // Eight days have passed by now. Old uploads are cleared when a session is asked for, so this
  // call is what removes the first one and its two bytes.
  await openSession('two')
  expect(await send()).toBe(404)
  expect(await readdir(join(drive.folder, 'drive'))).toEqual([])
})

/** Opens a page in the browser, and answers the address that this then shows. */
const open = async ({ url }: { url: string }) =>
  (await drive.browse(url)).headers.get('Location') ?? url

async function formTokenOf(address: string) {
  const page = await (await drive.browse(address)).text()
  return /name="formToken" value="(\w+)"/.exec(page)?.[1] ?? ''
}

/** Presses a button of a page in the browser, and answers the link that then opens. */
async function press(address: string, answer: string, entries: [string, string | File][] = []) {
  const formToken = await formTokenOf(address)
  const body = new FormData()
  // The token goes before the files, because each file is handed on with only the fields that
  // precede it.
  for (const [name, value] of [['formToken', formToken], ...entries, ['answer', answer]] as const) {
    body.append(name, value)
  }
  const pressed = await drive.browse(address, { method: 'POST', body })
  // A refusal comes back as its status, so a test compares either a number or a link.
  if (pressed.status !== 303) return pressed.status
  // The page shown after the redirect carries the link in its `Refresh` header. Without that
  // header the result is undefined: the visit has not ended.
  return (await drive.browse(address)).headers.get('Refresh')?.replace('0;url=', '')
}

const link = (status: string, picked = '') =>
  `quorvane-tools://drive?drive=${status}&picked=${picked}`

test('the user connects a Drive in the browser, and picks files there and from the computer', async () => {
  await drive.ask('disconnect', {})
  const connect = async (query = '') => open(await drive.ask(`connect?origin=desktop${query}`))
  expect(await press(await connect(), 'deny')).toBe(link('denied'))
  // An email without an `@` is refused, and the status below shows that nothing was connected.
  expect(await press(await connect(), 'allow', [['email', 'lan']])).toBe(400)
  expect(await drive.ask('status')).toEqual({
    connected: false,
    needsReconnect: false,
    standIn: true,
  })
  const email: [string, string] = ['email', 'hoa@example.com']
  expect(await press(await connect(), 'allow', [email])).toBe(link('connected'))
  expect(await drive.ask('status')).toMatchObject({ connected: true, email: email[1] })

  const both = await connect('&pick=1')
  // With `pick=1` the visit goes on after the connection, so there is no link yet and the same
  // address takes the next press.
  expect(await press(both, 'allow', [email])).toBeUndefined()
  // Nothing is chosen here. The refusal must leave the visit open, for the next press uses it
  // again.
  expect(await press(both, 'pick')).toBe(400)
  const film = new File(['phim'], 'phim.mkv', { type: 'video/x-matroska' })
  const opened = await press(both, 'pick', [
    ['picked', 'a'],
    ['added', film],
  ])
  // The new file has a random id, so it is cut from the link, where it follows the picked `a`.
  const [, added = ''] = opened?.toString().split('a,') ?? []
  expect(opened).toBe(link('connected', `a,${added}`))
  expect(await readFile(join(drive.folder, 'drive', added), 'utf8')).toBe('phim')
  expect((await drive.ask('picked', { fileIds: [added] })).files).toEqual([
    { id: added, name: 'phim.mkv', size: 4 },
  ])

  const picker = await open(await drive.ask('picker-ticket', { mimeTypes: ['video/mp4'] }))
  const page = await (await drive.browse(picker)).text()
  // The ticket asks for `video/mp4` only, and the added film was sent as `video/x-matroska`.
  expect([page.includes('one.mp4'), page.includes('phim.mkv')]).toEqual([true, false])
  expect(await press(picker, 'cancel')).toBe(link('cancelled'))
})

test('each page on the way speaks the language of the application, whatever that of the browser is', async () => {
  const { url } = await drive.ask('connect?pick=1')
  // The language is given once, when the visit is opened; the reads below ask for English and must
  // not change it.
  const address = await open({ url: `${url}?language=vi` })
  const headers = { 'Accept-Language': 'en-US,en;q=0.9' }
  const read = async (address: string) => (await drive.browse(address, { headers })).text()
  const pages = [await read(address)]
  await press(address, 'allow', [['email', 'hoa@example.com']])
  pages.push(await read(address))
  await press(address, 'cancel')
  pages.push(await read(address))
  // The whole link is taken from the first page, with whatever follows the path.
  const [terms = ''] = /\/terms[^"]*/.exec(pages[0] ?? '') ?? []
  pages.push(await read(terms))
  expect(pages.map((page) => /<h1>(.*)<\/h1>/.exec(page)?.[1])).toEqual([
    'Kết nối Google Drive?',
    'Chọn file trong Drive',
    'Quay lại ứng dụng',
    'Điều khoản sử dụng',
  ])
})

test('nothing is left of a file whose sending breaks off', async () => {
  const url = await open(await drive.ask('picker-ticket', {}))
  // A form written by hand that stops within the file, as its closing boundary never comes. The
  // token stands before the file, as in `press`.
  const begun = [
    ...['--x', 'Content-Disposition: form-data; name="formToken"', '', await formTokenOf(url)],
    ...['--x', 'Content-Disposition: form-data; name="added"; filename="a.mp4"', '', 'film'],
  ]
  const body = new ReadableStream({
    start: (sent) => sent.enqueue(new TextEncoder().encode(begun.join('\r\n'))),
    async pull(sent) {
      // The sending breaks off only once a file is in the folder; otherwise the test could pass
      // without anything to remove. Until the folder exists, reading it fails and counts as empty.
      await expect.poll(() => readdir(join(drive.folder, 'drive')).catch(() => [])).toHaveLength(1)
      sent.error(new Error('lost'))
    },
  })
  const headers = { 'Content-Type': 'multipart/form-data; boundary=x' }
  // In Node.js, `fetch` and `Request` take a stream as body only with `duplex: 'half'`.
  const init = { method: 'POST', headers, body, duplex: 'half' }
  expect((await drive.browse(url, init)).status).toBe(500)
  await expect.poll(() => readdir(join(drive.folder, 'drive'))).toEqual([])
  expect(drive.account.driveFiles).toHaveLength(1)
})

test('nobody else can answer for the user, or put files into the Drive', async () => {
  const { url } = await drive.ask('picker-ticket', {})
  const body = new FormData()
  body.append('added', new File(['x'], 'x.mp4'))
  body.append('answer', 'pick')
  // Neither request has a form token, and the second names another site as its origin too.
  const send = async (headers: Record<string, string>) =>
    (await drive.browse(url, { method: 'POST', body, headers })).status
  expect([await send({}), await send({ Origin: 'https://example.com' })]).toEqual([403, 403])
  expect(drive.account.driveFiles).toHaveLength(1)
  expect((await drive.browse('/google/other')).status).toBe(404)
})

test('the address with which the browser was started opens the page for nobody else', async () => {
  const ticket = await drive.ask('picker-ticket', {})
  const picker = await open(ticket)
  // `open` has already used the ticket, so its address now gives 404, while the one it led to
  // still shows the page.
  const seen = await Promise.all([ticket.url, picker].map((address) => drive.browse(address)))
  expect(seen.map(({ status }) => status)).toEqual([404, 200])
})

test('an account from before there were uploads can have some', async () => {
  // Without `driveUploads` the account looks like one kept earlier; reading it must fill the field
  // in.
  const { driveUploads, ...account } = drive.account
  const kept = JSON.stringify({ accounts: [account], sessions: [], deviceLogins: [] })
  const files = { folder: '', port: 0, read: async () => kept, write: async () => {} }
  expect((await readState('', files)).accounts).toEqual([drive.account])
})

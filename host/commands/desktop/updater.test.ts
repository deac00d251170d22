/*
 * Checks and installs updates against a local HTTP server that plays the release host, with
 * archives that are packed and signed during the test. The server looks up `feed` and
 * `sendArchive` at each request, so a test shapes a release by assigning to them before it calls
 * `checkForUpdate` or `update`. `beforeEach` puts back a good release 0.10.0, a new folder and a
 * download count of zero. Since these variables are shared by the whole module, the tests have to
 * run one after another.
 */
import { createHash, generateKeyPairSync, sign } from 'node:crypto'
import { once } from 'node:events'
import { mkdir, mkdtemp, readdir, rm, writeFile } from 'node:fs/promises'
import { createServer, type RequestListener } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { buffer } from 'node:stream/consumers'
import { createGzip } from 'node:zlib'
import { Effect, ManagedRuntime } from 'effect'
import { pack } from 'tar-fs'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { setReleaseHost } from '../../lib/assets/assetManifest'
import { captureError } from '../../lib/telemetry/telemetry'
import { asTask, TaskState } from '../../services/TaskState'
import type { Host } from '../room'
import { checkForUpdate, updateOnce } from './updater'

vi.mock('../../../package.json', () => ({ version: '0.9.0' }))
vi.mock('../../lib/telemetry/telemetry', () => ({ captureError: vi.fn() }))

const keys = generateKeyPairSync('ed25519')

/** A feed with a release of this version. */
function published(version: string, archive: Buffer, { privateKey } = keys) {
  const sha256 = createHash('sha256').update(archive).digest('hex')
  // Version and hash are signed as one text, so neither can be exchanged without the other. The
  // algorithm is null because Ed25519 brings its own hashing.
  const signature = sign(null, Buffer.from(`${version} ${sha256}`), privateKey)
  const { length: bytes } = archive
  return { version, file: 'new.tar.gz', bytes, signature: signature.toString('base64') }
}

let folder: string
let archive: Buffer
let feed: object | null
let sendArchive: RequestListener
let downloads: number

const server = createServer((request, response) => {
  if (request.url === '/releases/latest.json') {
    // A null feed stands for a release host that fails.
    return response.writeHead(feed ? 200 : 500).end(JSON.stringify(feed))
  }
  // Any other address counts as a download of the archive, which lets tests prove that none was
  // begun.
  downloads++
  sendArchive(request, response)
})

beforeAll(async () => {
  // Port 0 lets the system pick a free port, which is known only once the server is listening.
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  setReleaseHost(`http://127.0.0.1:${(server.address() as AddressInfo).port}`)
})
afterAll(() => {
  server.close()
  // `close` only stops new connections; answers that a test left hanging have to be cut off as
  // well.
  server.closeAllConnections()
})
beforeEach(async () => {
  vi.clearAllMocks()
  folder = await mkdtemp(join(tmpdir(), 'quorvane-updater-'))
  const publicKey = keys.publicKey.export({ type: 'spki', format: 'pem' })
  await writeFile(join(folder, 'releaseKey.pem'), publicKey)
  // The script leaves a file `built` at the root of the unpacked application, which proves that it
  // was run and from the right place.
  archive = await packed(
    "(await import('node:fs')).writeFileSync(new URL('../built', import.meta.url), '')",
  )
  feed = published('0.10.0', archive)
  sendArchive = (_, response) => response.end(archive)
  downloads = 0
  // Vitest runs a function returned from `beforeEach` as the cleanup after that test.
  return () => rm(folder, { recursive: true })
})

function* endlessly(bytes: Buffer) {
  while (true) yield bytes
}

/** The archive of an application that is set up like this. */
async function packed(setUp: string) {
  // A later call overwrites the script in the same folder, so only the newest set-up gets packed.
  await mkdir(join(folder, 'new/scripts'), { recursive: true })
  const script = `export async function setUp() { ${setUp} }`
  await writeFile(join(folder, 'new/scripts/setUp.mjs'), script)
  return buffer(pack(join(folder, 'new')).pipe(createGzip()))
}

const installed = () => readdir(join(folder, 'updates'), { recursive: true })

function application({ isInstalled = false } = {}) {
  const progress: unknown[] = []
  const quit = vi.fn()
  const page = new AbortController()
  // The test gets the same runtime as the host, because tasks it starts must show up in the
  // `TaskState` that `update` asks.
  const { runPromise: run } = ManagedRuntime.make(TaskState.layer)
  const host = {
    runToEnd: run,
    folders: { resourcesDir: folder },
    updatesDir: join(folder, 'updates'),
    isPackaged: true,
    isInstalled,
    // The channel name is ignored, so every payload sent lands in one list.
    sender: () => (payload: unknown) => progress.push(payload),
    quit,
    window: { pageGone: page.signal },
  } as object as Host
  return { update: updateOnce(host), run, progress, quit, page }
}

const copy = () => {
  const folders = { resourcesDir: folder } as Host['folders']
  // Here the updates lie in `folder` itself, not in `updates` below it as for `application`.
  return { isPackaged: true, isInstalled: false, updatesDir: folder, folders }
}

/**
 * Blank and absent notes both drop out, so these four entries give just two headings, 1.2.0 and
 * 1.0.0.
 */
const entries = [
  { version: '1.2.0', note: ' Fixes\n' },
  { version: '1.1.1', note: ' ' },
  { version: '1.1.0' },
  { version: '1.0.0', note: 'First' },
]
test.each([
  ['no notes', { version: '0.10.0' }, { version: '0.10.0', notes: null }],
  ['blank notes', { version: '1.0.0', notes: ' \n' }, { version: '1.0.0', notes: null }],
  ['a text', { version: '1.0.0', notes: ' Faster ' }, { version: '1.0.0', notes: 'Faster' }],
  [
    'a list',
    { version: '1.2.0', notes: entries },
    { version: '1.2.0', notes: '## 1.2.0\nFixes\n\n## 1.0.0\nFirst' },
  ],
  ['this version', { version: '0.9.0', notes: 'Old' }, { available: false }],
  ['a trial of this version', { version: '0.9.0-beta.2' }, { available: false }],
  ['an older version', { version: '0.8.12' }, { available: false }],
  ['a path for a version', { version: '../1.0.0' }, { available: false, error: 'check_failed' }],
  ['a failure', null, { available: false, error: 'check_failed' }],
])('a feed with %s', async (_, answer, expected) => {
  // The length is filled in because a feed without one is refused, which would hide what each row
  // is about. Null stays null and makes the server fail.
  feed = answer && { bytes: 1, ...answer }
  const nothing = { version: null, notes: null, error: null }
  const check = (isPackaged: boolean) => checkForUpdate({ ...copy(), isPackaged })
  // Each row names only what differs from an update without notes; the later spread wins.
  expect(await check(true)).toEqual({ available: true, ...nothing, ...expected })
  // A copy in development gets the plain answer even from a failing feed, since it never asks for
  // one.
  expect(await check(false)).toEqual({ available: false, ...nothing })
})

test('a version that failed to start is not offered again', async () => {
  // The marker counts for the version before the underscore, whatever follows it. 0.10.1 has no
  // such folder and is offered.
  await mkdir(join(folder, '0.10.0_a/.failed'), { recursive: true })
  const check = () => checkForUpdate(copy())
  expect(await check()).toMatchObject({ available: false, error: null })
  feed = published('0.10.1', archive)
  expect(await check()).toMatchObject({ available: true })
})

test('an update is made ready once, with its progress, and only then takes over', async () => {
  const { update, progress, quit } = application()
  // The second call comes while the first is running and gets the same promise, hence one download
  // and one restart.
  await Promise.all([update(), update()])
  expect(downloads).toBe(1)
  expect(progress.at(-1)).toEqual({ received: archive.length, total: archive.length })
  expect(quit.mock.calls).toEqual([[{ startAgain: true }]])
  // After sorting, the version's own folder comes first, because its name is the beginning of all
  // the other paths.
  const [name = '', ...files] = (await installed()).sort()
  expect(name).toMatch(/^0\.10\.0_/)
  expect(files).toEqual(
    ['.ready', 'built', 'scripts', 'scripts/setUp.mjs', 'setUp.log'].map((file) =>
      join(name, file),
    ),
  )
})

test('an installed copy takes the archive with everything in it, and no other', async () => {
  const { update, quit } = application({ isInstalled: true })
  const check = () => checkForUpdate({ ...copy(), isInstalled: true })
  // The feed has no `windows` entry yet, so an installed copy finds no release, and that is not an
  // error.
  expect(await check()).toMatchObject({ available: false, error: null })
  await expect(update()).rejects.toThrow('no newer version')

  const sources = feed
  // Without the scripts the new archive holds only `dist`, so there is no set-up to run and no
  // `setUp.log` afterwards.
  await rm(join(folder, 'new'), { recursive: true })
  await mkdir(join(folder, 'new/dist'), { recursive: true })
  archive = await buffer(pack(join(folder, 'new')).pipe(createGzip()))
  // The outer fields still describe the first archive. The server now sends the second, so the
  // install succeeds only if length and signature are taken from `windows`.
  feed = { ...sources, windows: published('0.10.0', archive) }
  expect(await check()).toMatchObject({ available: true, version: '0.10.0' })
  await update()
  expect(quit).toHaveBeenCalledOnce()
  const [name = '', ...files] = (await installed()).sort()
  expect(files).toEqual(['.ready', 'dist'].map((file) => join(name, file)))
})

test.each<[string, string, () => unknown]>([
  [
    'breaks off',
    'other side closed',
    () => {
      sendArchive = (_, response) => {
        // The full length is promised, but the connection is destroyed after nine bytes, so the
        // transfer itself fails.
        response.writeHead(200, { 'Content-Length': archive.length })
        response.write(archive.subarray(0, 9), () => response.destroy())
      }
    },
  ],
  [
    'was altered',
    'no valid signature',
    () => {
      // Zeros of the right length pass the count of bytes, which leaves the signature to refuse
      // them.
      sendArchive = (_, response) => response.end(Buffer.alloc(archive.length))
    },
  ],
  [
    'ends early',
    'bytes came',
    () => {
      // This answer ends properly after nine bytes, so only the length in the feed shows that
      // something is lacking.
      sendArchive = (_, response) => response.end(archive.subarray(0, 9))
    },
  ],
  [
    'has no end',
    'bytes came',
    () => {
      // Too many bytes fail with the same message as too few, and the download must stop by itself
      // because the answer never does.
      sendArchive = (_, response) => void Readable.from(endlessly(archive)).pipe(response)
    },
  ],
  [
    'is an old release under a new version',
    'no valid signature',
    () => {
      // The signature is genuine, but it was made for `0.8.0` and the hash, so it does not fit the
      // text that begins with `1.0.0`.
      feed = { ...published('0.8.0', archive), version: '1.0.0' }
    },
  ],
  [
    'somebody else has signed',
    'no valid signature',
    () => {
      feed = published('1.0.0', archive, generateKeyPairSync('ed25519'))
    },
  ],
  [
    'nobody has signed',
    'no valid signature',
    () => {
      // JSON leaves out undefined fields, so the feed arrives with no signature at all.
      feed = { ...published('1.0.0', archive), signature: undefined }
    },
  ],
  [
    'cannot be set up',
    'Is this computer online?',
    async () => {
      // The archive is sound and signed, so the failure comes only after unpacking, and the
      // script's own words must reach the caller.
      archive = await packed("throw 'Is this computer online?'")
      feed = published('1.0.0', archive)
    },
  ],
])('an update that %s leaves everything as it was', async (_, reason, spoil) => {
  await spoil()
  const { update, quit } = application()
  await expect(update()).rejects.toThrow(reason)
  expect(quit).not.toHaveBeenCalled()
  expect(captureError).toHaveBeenCalledWith('updater_install_failed', expect.any(Error))
  // `readdir` would reject if the updates folder were absent, so this expects it to be there and
  // empty.
  expect(await installed()).toEqual([])
})

test('an update takes over from work that the user agreed to stop', async () => {
  const { update, run, quit } = application()
  // This work ends only by being cancelled. The page is still the one on which the user agreed, so
  // the update goes ahead regardless.
  const work = run(asTask('batch', [], (task) => task.untilCancelled(Effect.never)))
  await update()
  expect(quit).toHaveBeenCalledWith({ startAgain: true })
  // `quit` is a mock that stops nothing, so the test ends the work itself.
  await run(TaskState.useSync((tasks) => tasks.cancelAll()))
  await expect(work).rejects.toThrow()
})

test('an update waits for work that was begun on a new page, and is not downloaded again', async () => {
  const { update, run, quit, page } = application()
  const work = run(asTask('batch', [], (task) => task.untilCancelled(Effect.never)))
  // An aborted `pageGone` means the page was lost and loaded again, so running work may be newer
  // than the user's consent.
  page.abort()
  await expect(update()).rejects.toThrow('at the next start')
  expect(quit).not.toHaveBeenCalled()

  await run(TaskState.useSync((tasks) => tasks.cancelAll()))
  await expect(work).rejects.toThrow()
  // The first attempt failed only after the version was made ready. This one finds it installed
  // and goes straight to the restart, so the count stays at one.
  await update()
  expect(quit).toHaveBeenCalled()
  expect(downloads).toBe(1)
})

test('an update whose feed does not tell its length is neither offered nor downloaded', async () => {
  // The undefined length vanishes from the JSON, and the install has to fail before it asks for
  // the archive.
  feed = { ...published('0.10.0', archive), bytes: undefined }
  expect(await checkForUpdate(copy())).toMatchObject({ available: false, error: 'check_failed' })
  await expect(application().update()).rejects.toThrow('bytes')
  expect(downloads).toBe(0)
})

test('without a key nothing is offered or downloaded', async () => {
  await rm(join(folder, 'releaseKey.pem'))
  expect(await checkForUpdate(copy())).toMatchObject({ available: false, error: 'no_release_key' })
  await expect(application().update()).rejects.toThrow('releaseKey.pem')
  expect(downloads).toBe(0)
})

test('an update that comes no further is given up', async () => {
  // Only these two timers are faked; `setImmediate` stays real because the loop below needs it
  // while the first bytes travel.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // Three bytes are sent and the answer is never ended.
  sendArchive = (_, response) => void response.write('the')
  const { update, progress } = application()
  // The expectation is attached before the clock moves, so the rejection never goes unhandled.
  const outcome = expect(update()).rejects.toThrow('no answer any more')
  // Progress shows that the download has begun; moving the clock earlier would test a connection
  // without any bytes.
  while (progress.length === 0) await new Promise(setImmediate)
  vi.advanceTimersByTime(30_000)
  vi.useRealTimers()
  await outcome
  expect(await installed()).toEqual([])
})

/*
 * Runs the asset check and the downloads against a local server that plays the release host. The
 * server gives the texts in contents unless a test puts another answer in place for a path, and it
 * notes each path that is asked for. The mocked list of published files gets its digests and sizes
 * from the same texts, so an unchanged answer passes verification. Each test starts with an empty
 * folder, the usual answers and the platform set to Linux on x64.
 */
import { once } from 'node:events'
import { mkdir, mkdtemp, readdir, readlink, rm, stat, symlink, writeFile } from 'node:fs/promises'
import { createServer, type RequestListener } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { Readable } from 'node:stream'
import { Effect } from 'effect'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { AssetProgress } from '../../../common/assets'
import { assetManifest, setReleaseHost } from './assetManifest'
import { checkAssets, downloadAssets, downloadSttModel } from './assets'
import type { ModelFolders } from './assetsPath'

/** What is published, by path. */
const { contents } = vi.hoisted(() => ({
  contents: {
    '/models/v1/autoshot.onnx': 'cuts'.repeat(25_000),
    '/models/stt-vi/v1/encoder.int8.onnx': 'the encoder',
    '/models/stt-vi/v1/decoder.onnx': 'the decoder',
    '/models/stt-vi/v1/joiner.int8.onnx': 'the joiner',
    '/models/stt-vi/v1/tokens.txt': 'xin',
    '/assets/v1/darwin-arm64/ffmpeg': 'makes videos',
    '/assets/v1/darwin-arm64/ffprobe': 'measures videos',
    '/assets/v1/win32-x64/ffmpeg.exe': 'makes videos',
  } as Record<string, string>,
}))

// Mocks are moved above the imports, which is why contents comes from vi.hoisted. The texts are
// plain ASCII, so their length is also their size in bytes.
vi.mock('../../../resources/publishedFiles.json', async () => {
  const { createHash } = await import('node:crypto')
  const published = Object.entries(contents).map(([path, text]) => {
    const sha256 = createHash('sha256').update(text).digest('hex')
    return [path, { sha256, bytes: text.length }]
  })
  return { default: Object.fromEntries(published) }
})

/**
 * In the order of the manifest, which is also the order of download; the tests that cut this list
 * with slice rely on it.
 */
const models = [
  'models/autoshot.onnx',
  'stt/encoder.int8.onnx',
  'stt/decoder.onnx',
  'stt/joiner.int8.onnx',
  'stt/tokens.txt',
]

const decoder = '/models/stt-vi/v1/decoder.onnx'
/** Stands in for the published file of its path. */
let answers: Record<string, RequestListener>
let requests: string[]
let assetsDir: string
let folders: ModelFolders

const server = createServer((request, response) => {
  const path = request.url ?? ''
  requests.push(path)
  const publish: RequestListener = () => response.end(contents[path])
  // Looked up at each request, so a test can change an answer between two downloads.
  const answer = answers[path] ?? publish
  answer(request, response)
})
/**
 * Nothing sets the real values back; beforeEach puts every test on Linux x64 again.
 */
const runOn = (platform: string, arch: string) =>
  Object.defineProperties(process, { platform: { value: platform }, arch: { value: arch } })

beforeAll(async () => {
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
})
afterAll(() => {
  server.close()
  server.closeAllConnections()
})
beforeEach(async () => {
  answers = {}
  requests = []
  // Set before each test, because one test points it at a closed port. The slash at the end is cut
  // off, as the paths bring their own.
  setReleaseHost(`http://127.0.0.1:${(server.address() as AddressInfo).port}/`)
  runOn('linux', 'x64')
  assetsDir = await mkdtemp(join(tmpdir(), 'quorvane-assets-'))
  folders = { assetsDir, resourcesDir: join(assetsDir, 'shipped') }
  // Vitest runs a function that beforeEach returns after the test.
  return () => rm(assetsDir, { recursive: true })
})

const run = Effect.runPromise

async function installed() {
  const entries = await readdir(assetsDir, { recursive: true, withFileTypes: true })
  // Lists partial files and links as well, so an exact match also proves that no leftovers remain.
  return entries.filter((entry) => !entry.isDirectory()).map(({ name }) => name)
}

/** Files that are still open, though they may be removed. */
async function open() {
  // Each entry is a link to an open file. One that closes between listing and reading gives an
  // empty path, and a removed file still shows its old path at the start.
  const links = (await readdir('/proc/self/fd')).map((id) => readlink(`/proc/self/fd/${id}`))
  const paths = await Promise.all(links.map((link) => link.catch(() => '')))
  return paths.filter((path) => path.startsWith(assetsDir))
}

test.each([
  ['linux', 'x64', models],
  ['linux', 'arm64', undefined],
  ['darwin', 'arm64', [...models, 'ffmpeg/ffmpeg', 'ffmpeg/ffprobe']],
  ['darwin', 'x64', undefined],
  ['win32', 'arm64', [...models, 'ffmpeg/ffmpeg.exe']], // the other is not published
] as const)('what %s on %s needs', (platform, arch, expected) => {
  expect(assetManifest(platform, arch)?.map(({ rel }) => rel)).toEqual(expected)
})

test('only what is missing is downloaded, with its progress', async () => {
  await mkdir(join(assetsDir, 'models'))
  // Not the published text, and yet the check takes the file as present: its content isn't
  // compared once it is installed.
  await writeFile(join(assetsDir, 'models/autoshot.onnx'), 'finds cuts')
  await writeFile(join(assetsDir, 'models/autoshot.onnx.part'), '')
  const missing = models.slice(1)
  expect(await checkAssets(folders)).toEqual({ ready: false, missing })

  const reports: AssetProgress[] = []
  await run(downloadAssets(folders, (progress) => reports.push(progress)))

  // Index and count run over the four missing files, not over all five; the 3 bytes are the text
  // "xin".
  const file = { file: 'stt/tokens.txt', index: 4, count: 4, received: 3, total: 3 }
  expect(reports.slice(-2)).toEqual([
    { phase: 'download', ...file },
    { phase: 'verify', ...file },
  ])
  expect(reports.filter(({ phase }) => phase === 'verify').map(({ file }) => file)).toEqual(missing)
  expect(await checkAssets(folders)).toEqual({ ready: true, missing: [] })
})

test('of what ships, only a damaged file is downloaded, and its lack keeps nobody out', async () => {
  const shipped = (path: string) => join(folders.resourcesDir, path)
  for (const [path, text] of Object.entries(contents)) {
    await mkdir(dirname(shipped(path)), { recursive: true })
    await writeFile(shipped(path), text)
  }
  expect(await checkAssets(folders)).toEqual({ ready: true, missing: [] })

  await writeFile(shipped(decoder), 'the')
  // One damaged file makes all four files of the speech model count as missing, though only the
  // decoder is fetched afterwards.
  expect(await checkAssets(folders)).toEqual({ ready: false, missing: models.slice(1) })
  answers[decoder] = (_, response) => response.writeHead(404).end()
  // Resolves in spite of the 404. Without shipped files the same answer makes the download fail,
  // as the first of the failures below shows.
  await run(downloadAssets(folders, () => {}))
  expect((await checkAssets(folders)).ready).toBe(false)

  answers = {}
  await run(downloadAssets(folders, () => {}))
  expect(await checkAssets(folders)).toEqual({ ready: true, missing: [] })
  // One request was refused and one answered; no other file was asked for, since the shipped ones
  // serve.
  expect(requests).toEqual([decoder, decoder])
})

// The condition is evaluated while tests are collected, before runOn changes anything, so it sees
// the real platform.
test.runIf(process.platform !== 'win32')('a downloaded program can be started', async () => {
  runOn('darwin', 'arm64')
  await run(downloadAssets(folders, () => {}))
  // All three bits that allow running: for the owner, the group and everybody else.
  expect((await stat(join(assetsDir, 'ffmpeg/ffprobe'))).mode & 0o111).toBe(0o111)
})

function* endlessly(text: string) {
  while (true) yield text
}

/**
 * Each row has the name of the case, the reason expected in the message, and the answer for the
 * decoder, whose published text has 11 bytes. An empty 204 has to fail too, although its status is
 * a good one.
 */
const failures: [string, string, RequestListener][] = [
  ['missing', '404 Not Found', (_, response) => response.writeHead(404).end()],
  ['busy', '503 Service Unavailable', (_, response) => response.writeHead(503).end('later')],
  ['empty', '204 No Content', (_, response) => response.writeHead(204).end()],
  ['silent', 'other side closed', (request) => request.socket.destroy()],
  [
    'cut short',
    'other side closed',
    (_, response) => {
      response.writeHead(200, { 'Content-Length': 11 })
      // Breaks off only when the first 3 bytes are written, so the failure comes in the middle of
      // the body.
      response.write('the', () => response.destroy())
    },
  ],
  ['too short', 'only 3 of its 11 bytes came', (_, response) => response.end('the')],
  [
    'without an end',
    'more than its 11 bytes came',
    (_, response) => void Readable.from(endlessly('the '.repeat(9000))).pipe(response),
  ],
]
test.each(failures)('an answer that is %s ends the download', async (_, reason, answer) => {
  answers[decoder] = answer
  await expect(run(downloadAssets(folders, () => {}))).rejects.toThrow(
    `Asset download failed for stt/decoder.onnx (${reason})`,
  )
  // Files that were finished before the failure stay, and those after the decoder were not begun.
  expect((await installed()).sort()).toEqual(['autoshot.onnx', 'encoder.int8.onnx'])
})

test('a server that falls silent does not hold the download up for ever', async () => {
  // Only these two are faked: setImmediate has to stay real for the loop below, which lets the
  // network go on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  answers[decoder] = (_, response) => void response.write('the')
  const reports: AssetProgress[] = []
  const download = run(downloadAssets(folders, (progress) => reports.push(progress)))
  // Expected before the clock moves, so that the rejection finds a handler.
  const outcome = expect(download).rejects.toThrow('stt/decoder.onnx (no answer any more)')
  // The clock may move only once the download has reached the decoder; before that, there is no
  // silence of this file to measure.
  while (reports.at(-1)?.file !== 'stt/decoder.onnx') await new Promise(setImmediate)
  vi.advanceTimersByTime(30_000)
  vi.useRealTimers()
  await outcome
})

test('an altered file is not installed, and fetched again the next time', async () => {
  // As long as the published text, 11 bytes, so its size gives nothing away and only the digest
  // can.
  answers[decoder] = (_, response) => response.end('the decodes')
  await expect(run(downloadAssets(folders, () => {}))).rejects.toThrow(
    /^Asset integrity check failed for stt\/decoder.onnx: expected [0-9a-f]{64}, got [0-9a-f]{64}$/,
  )
  // The encoder came before the altered decoder and stays installed, so the list starts with the
  // decoder.
  expect(await checkAssets(folders)).toEqual({ ready: false, missing: models.slice(2) })
  expect(await installed()).toHaveLength(2)

  answers = {}
  await run(downloadAssets(folders, () => {}))
  expect(await installed()).toHaveLength(5)
})

test('a host that cannot be reached is named as the reason', async () => {
  // A port that was open a moment ago and is closed again refuses connections, without a guess at
  // a free number.
  const closed = createServer().listen(0, '127.0.0.1')
  await once(closed, 'listening')
  const { port } = closed.address() as AddressInfo
  await new Promise((resolve) => closed.close(resolve))
  setReleaseHost(`http://127.0.0.1:${port}`)
  await expect(run(downloadAssets(folders, () => {}))).rejects.toThrow(
    `Asset download failed for models/autoshot.onnx (connect ECONNREFUSED 127.0.0.1:${port})`,
  )
})

test.runIf(process.platform === 'linux')('a full disk keeps no partial file', async () => {
  await mkdir(join(assetsDir, 'models'))
  // Each write to /dev/full fails as on a full disk, and the link leads the writes for the partial
  // file there. The link has to be gone afterwards as well.
  await symlink('/dev/full', join(assetsDir, 'models/autoshot.onnx.part'))
  await expect(run(downloadAssets(folders, () => {}))).rejects.toThrow(
    'Asset download failed for models/autoshot.onnx (ENOSPC: no space left on device, write)',
  )
  expect(await installed()).toEqual([])
})

test('a file without a published digest is not even asked for', async () => {
  // The English model isn't among contents, so its entries get no digest and the download ends
  // before any request.
  await expect(run(downloadSttModel(folders, 'en', () => {}))).rejects.toThrow(
    'Asset download failed for stt-en/encoder.int8.onnx (it has no published digest)',
  )
  expect(requests).toEqual([])
})

test.each<[string, RequestListener]>([
  ['is on its way', (_, response) => void response.write('finds')],
  ['has come, but is not yet written', (_, response) => response.end('cuts'.repeat(25_000))],
])('a download cancelled when its file %s leaves nothing behind', async (_, answer) => {
  answers['/models/v1/autoshot.onnx'] = answer
  const controller = new AbortController()
  // Cancels at the first report of progress, when the server has sent either a few bytes without
  // an end or the whole file.
  const download = downloadAssets(folders, () => controller.abort())
  await expect(run(download, controller)).rejects.toThrow('interrupted')
  expect(await installed()).toEqual([])
  // A file that was removed but not closed would still show here. Closing may take a moment longer
  // than the rejection, hence the polling.
  if (process.platform === 'linux') await expect.poll(open).toEqual([])
})

test('downloads that want the same files fetch each of them once', async () => {
  await Promise.all([
    run(downloadAssets(folders, () => {})),
    run(downloadAssets(folders, () => {})),
    run(downloadSttModel(folders, 'vi', () => {})),
  ])
  // The first five paths are the models, which are all that Linux needs; the programs after them
  // belong to other platforms. Three downloads that didn't share their work would ask for 5 + 5 +
  // 4 = 14 files.
  expect(requests.sort()).toEqual(Object.keys(contents).slice(0, 5).sort())
  expect(await installed()).toHaveLength(5)
})

test('the progress of a speech model runs over all its files', async () => {
  const reports: AssetProgress[] = []
  await run(downloadSttModel(folders, 'vi', (progress) => reports.push(progress)))
  const verified = reports.filter(({ phase }) => phase === 'verify')
  // The sums after each file: 11 for the encoder, 11 for the decoder, 10 for the joiner and 3 for
  // the tokens make 35.
  expect(verified.map(({ received, total }) => [received, total])).toEqual([
    [11, 35],
    [22, 35],
    [32, 35],
    [35, 35],
  ])
})

/*
 * Tests how the host fetches, checks and loads its public models, with a local server in place of
 * the network. The mocked list of published files fills `contents` and gives the hash and length
 * of each entry; the server hands out the same bytes, and a spy on fetch leads https requests to
 * it. A test sets in `hosts` how a source behaves, calls the app's commands, and then looks at the
 * reported state, the files on disk or the logged requests. The app and the server are shared, so
 * answers, log and downloaded assets are reset before each test.
 */
import { once } from 'node:events'
import { mkdir, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { createServer, type RequestListener } from 'node:http'
import type { AddressInfo } from 'node:net'
import { dirname, join } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { PublicModel } from '../common/publicModels'
import { setReleaseHost } from '../host/lib/assets/assetManifest'
import { rootDir } from './support/application'
import { ffmpeg } from './support/clips'
import { startHostAlone } from './support/host'

/**
 * vi.mock is moved above the imports, so its factory can only use a variable that vi.hoisted has
 * made before it. The factory fills this record; the server and the tests read it.
 */
const { contents } = vi.hoisted(() => ({ contents: {} as Record<string, Buffer> }))

/** What stands in for the published models: the small one that ships, as long as those that know words. */
vi.mock('../resources/publishedFiles.json', async (load) => {
  const { createHash } = await import('node:crypto')
  const { readFile } = await import('node:fs/promises')
  const { default: published } = await load<{ default: object }>()
  const small = (name: string) => readFile(`resources/models/stt-vi/v1/${name}`)
  // Makes the encoder 1,000,004 bytes longer. Hash and length are taken from the joined buffer
  // further down, so the listed entry fits what the server sends.
  const note = Buffer.concat([Buffer.of(0x32, 0xc0, 0x84, 0x3d), Buffer.alloc(1_000_000)])
  const vi = '/models/speech-vi/2025-04-20'
  const en = '/models/speech-en/parakeet-110m'
  const encoder = Buffer.concat([await small('encoder.int8.onnx'), note])
  contents[`${vi}/encoder-epoch-12-avg-8.int8.onnx`] = encoder
  contents[`${vi}/decoder-epoch-12-avg-8.onnx`] = await small('decoder.onnx')
  contents[`${vi}/joiner-epoch-12-avg-8.int8.onnx`] = await small('joiner.int8.onnx')
  contents[`${vi}/tokens.txt`] = await small('tokens.txt')
  // These are plain text: they pass a check of hash and length, but no model can be loaded from
  // them. The test of the unusable model depends on that.
  for (const name of ['encoder.int8', 'decoder.int8', 'joiner.int8', 'tokens']) {
    const file = name === 'tokens' ? 'tokens.txt' : `${name}.onnx`
    contents[`${en}/${file}`] = Buffer.from(`English ${file}`)
  }
  const ofVoices = Object.keys(published).filter((path) => path.startsWith('/models/voices/'))
  for (const path of ofVoices) contents[path] = Buffer.from(`Voices ${path}`)
  // Has to run after `contents` is filled, as a file added later would get no entry. Spread last,
  // these entries win over published ones with the same path.
  const entries = Object.entries(contents).map(([path, content]) => {
    const sha256 = createHash('sha256').update(content).digest('hex')
    return [path, { sha256, bytes: content.length }]
  })
  return { default: { ...published, ...Object.fromEntries(entries) } }
})

/** How each host answers; by default it has everything. */
const hosts: Record<'releases' | 'huggingface.co' | 'github.com', RequestListener | null> = {
  releases: null,
  'huggingface.co': null,
  'github.com': null,
}
let requests: string[]
const server = createServer(async (request, response) => {
  // The host is the first part of the path here: '/huggingface.co/a/tokens.txt' splits into an
  // empty part, 'huggingface.co', and the rest.
  const [, host = '', ...path] = (request.url ?? '').split('/')
  requests.push(`${host} ${path.at(-1)}`)
  const answer = hosts[host as keyof typeof hosts]
  if (answer) return answer(request, response)
  if (host === 'github.com') {
    return response.end(await readFile(join(rootDir, 'tests/support/englishSpeech.tar.bz2')))
  }
  // Both languages have a tokens.txt, so the file name alone is not enough. Only files that agree
  // with the request on having '-en' in their path are searched.
  const isEnglish = request.url?.includes('-en')
  const known = Object.keys(contents).filter((file) => file.includes('-en') === isEnglish)
  response.end(contents[known.find((file) => file.endsWith(`/${path.at(-1)}`)) ?? ''])
})

const refuse: RequestListener = (_, response) => void response.writeHead(403).end('not here')
/**
 * Promises 99 bytes but sends two, the right beginning of an English file. The connection is
 * destroyed in the callback of the write, so that these bytes are handed on first.
 */
const breakOff: RequestListener = (_, response) => {
  response.writeHead(200, { 'Content-Length': 99 })
  response.write('En', () => response.destroy())
}

let app: Awaited<ReturnType<typeof startHostAlone>>
let address: string

beforeAll(async () => {
  app = await startHostAlone()
  // Port 0 lets the system choose a free port, so the address can be read only once the server
  // listens.
  await once(server.listen(0, '127.0.0.1'), 'listening')
  address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  // Taken before the spy is in place; a plain `fetch` inside the mock would call the mock again.
  const realFetch = fetch
  vi.spyOn(globalThis, 'fetch').mockImplementation((input, init) =>
    realFetch(String(input).replace(/^https:\//, address), init),
  )
})
afterAll(async () => {
  server.close()
  // Also ends connections whose answer was never finished, as in the test that cancels.
  server.closeAllConnections()
  await app.stop()
})
beforeEach(async () => {
  requests = []
  Object.assign(hosts, { releases: refuse, 'huggingface.co': null, 'github.com': null })
  setReleaseHost(`${address}/releases`)
  await rm(join(app.userData, 'assets'), { recursive: true, force: true })
})

const fetchModel = (model: PublicModel, taskId = 'a') =>
  app.invoke('models:fetch', { model, taskId })
const stateOf = (model: PublicModel) => app.invoke('models:state', { model })
const kept = async () => {
  // The reset removes this folder, so failing to read it counts as having no files.
  const entries = await readdir(join(app.userData, 'assets'), {
    recursive: true,
    withFileTypes: true,
  }).catch(() => [])
  return entries.filter((entry) => entry.isFile()).map(({ name }) => name)
}
const ENGLISH = ['decoder.int8.onnx', 'encoder.int8.onnx', 'joiner.int8.onnx', 'tokens.txt']

test('a release host that has a model is asked alone', async () => {
  hosts.releases = null
  // The bytes are those still to be fetched: 25 + 25 + 24 + 18 = 92 for the four English texts,
  // and 0 once they are there.
  expect(await stateOf('speechEn')).toEqual({ status: 'missing', bytes: 92 })
  await fetchModel('speechEn')
  expect(await stateOf('speechEn')).toEqual({ status: 'ready', bytes: 0 })
  expect(new Set(requests.map((request) => request.split(' ')[0]))).toEqual(new Set(['releases']))
})

test.each<[string, Partial<typeof hosts>, lastHost: string]>([
  ['its makers', {}, 'huggingface.co'],
  ['an archive', { 'huggingface.co': refuse }, 'github.com'],
  ['an archive, where a file breaks off', { 'huggingface.co': breakOff }, 'github.com'],
])('else it comes from %s', async (_, answers, lastHost) => {
  // The release host refuses by default, so the order shows in the log: the makers' host comes
  // next, and the archive on github.com only when that one fails.
  Object.assign(hosts, answers)
  await fetchModel('speechEn')
  expect(await stateOf('speechEn')).toMatchObject({ status: 'ready' })
  expect((await kept()).sort()).toEqual(ENGLISH)
  expect(requests.at(-1)).toContain(lastHost)
})

// The damaged answer is the encoder's text with its first letter moved to the end. It has the same
// 25 bytes, so for that file only the hash can tell the difference.
test.each<[reason: string, RequestListener]>([
  ['refused', refuse],
  ['offline', breakOff],
  ['damaged', (_, response) => response.end('nglish encoder.int8.onnxE')],
])('what comes from nobody is told as %s, and leaves no file', async (reason, answer) => {
  Object.assign(hosts, { 'huggingface.co': answer, 'github.com': answer })
  const failure = { name: 'AssetDownloadFailed', reason }
  await expect(fetchModel('speechEn')).rejects.toMatchObject(failure)
  expect(await kept()).toEqual([])
  expect(await stateOf('speechEn')).toMatchObject({ status: 'missing' })
})

test('a download can be cancelled', async () => {
  // Sends one byte and never ends the answer, so the download is still running when it is
  // cancelled.
  hosts['huggingface.co'] = (_, response) => void response.write('E')
  // The expectation is attached before anything is awaited, so the rejection is already handled
  // when it comes. The poll then waits for the partial file, which proves that the download has
  // begun.
  const end = expect(fetchModel('speechEn', 'b')).rejects.toMatchObject({ name: 'CancelledError' })
  await expect.poll(kept).toHaveLength(1)
  await app.invoke('cancel_task', { taskId: 'b' })
  await end
  expect(await kept()).toEqual([])
})

test('with the model, speech is written down, but not with a damaged one', async () => {
  const knows = () => app.invoke('stt:knows_words', { language: 'vi' })
  const recording = join(app.folder, 'beep.wav')
  await ffmpeg('-f', 'lavfi', '-i', 'sine=d=1', '-af', 'adelay=1000', recording)
  const transcribe = () => app.invoke('voice:transcribe_segments', { filePath: recording })
  expect(await knows()).toBe(false)
  await fetchModel('speechVi')
  expect(await knows()).toBe(true)
  expect((await transcribe()).segments).toMatchObject([{ startSec: expect.closeTo(1, 1) }])

  const tokens = join(app.userData, 'assets/v1/speech-vi/tokens.txt')
  const text = await readFile(tokens, 'utf8')
  // Changes one letter but not the length, so the damage shows only in the hash. The other files
  // stay valid, which is why just the size of this one is missing afterwards.
  await writeFile(tokens, text.replace('mua', 'Mua'))
  expect(await knows()).toBe(false)
  expect(await stateOf('speechVi')).toEqual({ status: 'missing', bytes: Buffer.byteLength(text) })
})

test('a model that can not be loaded gives way to the one that ships, which writes nothing down', async () => {
  await fetchModel('speechEn')
  const recording = join(app.folder, 'beep.wav')
  // The beep is delayed by 1000 ms, so what is heard has to start at about 1 second.
  await ffmpeg('-f', 'lavfi', '-i', 'sine=d=1', '-af', 'adelay=1000', recording)
  const heard = await app.invoke('voice:analyze_ref', { filePath: recording, language: 'en' })
  expect(heard.timestamps).toEqual([expect.closeTo(1, 1)])
  expect(await stateOf('speechEn')).toEqual({ status: 'unusable', bytes: 0 })
  expect(await app.invoke('stt:knows_words', { language: 'en' })).toBe(false)
})

test('voices that ship are used once the user agrees to their terms, without a network', async () => {
  const resourcesDir = join(app.folder, 'resources')
  for (const [path, content] of Object.entries(contents)) {
    if (!path.includes('voices')) continue
    await mkdir(dirname(join(resourcesDir, path)), { recursive: true })
    await writeFile(join(resourcesDir, path), content)
  }
  const { invoke, stop } = await startHostAlone({ resourcesDir })
  onTestFinished(stop)
  setReleaseHost(`${address}/releases`)
  const model = 'voices'
  // Missing with 0 bytes to fetch: the files are there already, and only the user's consent, given
  // by the fetch below, is lacking.
  expect(await invoke('models:state', { model })).toEqual({ status: 'missing', bytes: 0 })
  expect(await invoke('models:terms', { model })).toMatch(/^Voices .*LICENSE$/)
  await invoke('models:fetch', { model, taskId: 'c' })
  expect(await invoke('models:state', { model })).toEqual({ status: 'ready', bytes: 0 })
  expect(requests).toEqual([])
})

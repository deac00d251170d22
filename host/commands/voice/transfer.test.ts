/*
 * Tests the rows that send and fetch voices against a local HTTPS server that takes the place of
 * the store. Before each test the server, the folder and the list of requests are made anew, and
 * `answer` gives back a whole voice until a test sets another. The server notes a request before
 * it answers, so tests can tell what was sent as well as what was saved. Much of this is about
 * failure: a download leaves either a whole voice or what was there before.
 */
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import type { IncomingMessage } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect } from 'effect'
import { beforeEach, expect, test } from 'vitest'
import { startGoogleServer } from '../../../service/google/googleServer'
import type { Host } from '../room'
import { voiceRows } from './rows'
import { isAllowedPresignedUrl } from './transfer'

/** A WAV file, as far as its beginning tells. */
const wav = (sound: string) => {
  const header = Buffer.from('RIFF    WAVE')
  // The size in a RIFF header leaves out the first 8 bytes. For `a voice` it is 4 + 7 = 11, in a
  // file of 19 bytes, and by this a download can be told from one that was cut short.
  header.writeUInt32LE(4 + sound.length, 4)
  return Buffer.concat([header, Buffer.from(sound)])
}

let answer: (connection: IncomingMessage['socket']) => Response
let requests: { method: string; type: string | null; body: string }[]
let store: Awaited<ReturnType<typeof startGoogleServer>>
let folder: string
let savePath: string
beforeEach(async () => {
  requests = []
  answer = () => new Response(wav('a voice'))
  store = await startGoogleServer(async (request, env) => {
    const { method, headers } = request
    requests.push({ method, type: headers.get('Content-Type'), body: await request.text() })
    // Looks `answer` up at each request, so a test can change it between two downloads. The socket
    // lets a test break the connection off.
    return answer((env as { incoming: IncomingMessage }).incoming.socket)
  })
  folder = await mkdtemp(join(tmpdir(), 'quorvane-voices-'))
  savePath = join(folder, 'voices', 'voice_a.wav')
  // Vitest runs the function that is returned here after each test.
  return async () => {
    store.close()
    await rm(folder, { recursive: true })
  }
})

/**
 * Holds only what `voiceRows` takes from the host. `Effect.runPromise` rejects with the error of
 * the work, so tests can match its name and reason.
 */
const rows = () =>
  voiceRows({ runForPage: Effect.runPromise, voiceStore: async () => store } as object as Host)
const download = (url = `https://${store.host}/a?key=1`) =>
  rows()['voice:download_file']({ url, savePath })
const upload = (contentType?: string, url = `https://${store.host}/a?key=1`) =>
  rows()['voice:upload_file']({ url, contentType, filePath: join(folder, 'ref.wav') })

test('a recording is sent as the link wants it, and a voice comes into a folder made for it', async () => {
  await writeFile(join(folder, 'ref.wav'), 'mine')
  // An empty type counts as none: the header is left out, not sent empty.
  for (const type of ['audio/wav', undefined, '']) await upload(type)
  await download()
  expect(requests).toEqual([
    { method: 'PUT', type: 'audio/wav', body: 'mine' },
    { method: 'PUT', type: null, body: 'mine' },
    { method: 'PUT', type: null, body: 'mine' },
    { method: 'GET', type: null, body: '' },
  ])
  expect(await readFile(savePath)).toEqual(wav('a voice'))
  answer = () => new Response(wav('a newer one'))
  // Two downloads to the same path at once must both succeed, and leave nothing beside the voice.
  await Promise.all([download(), download()])
  expect(await readFile(savePath)).toEqual(wav('a newer one'))
  expect(await readdir(join(folder, 'voices'))).toEqual(['voice_a.wav'])
})

test('a link to anywhere else is refused before anything is sent', async () => {
  const message = (work: string) => `Refusing ${work} non-R2 presigned URL`
  // The first differs from a good link only in its scheme, and the last is no URL at all.
  for (const url of [
    `http://${store.host}/a`,
    'https://127.0.0.1/a',
    'https://example.com/',
    'a',
  ]) {
    await expect(download(url)).rejects.toMatchObject({
      name: 'VoiceDownloadError',
      message: message('download from'),
      reason: 'linkEnded',
    })
    await expect(upload('audio/wav', url)).rejects.toMatchObject({
      name: 'VoiceUploadError',
      message: message('upload to'),
    })
  }
  expect(requests).toEqual([])
})

// A host that begins with a dot stands for the names under it, with any port. The bare domain, a
// longer name that merely contains it, and a path that ends with it are refused.
test.each([
  ['https://a.store.example/x?y=1', true],
  ['https://a.store.example:8443/', true],
  ['http://a.store.example/', false],
  ['https://store.example/', false],
  ['https://a.store.example.com/', false],
  ['https://example.com/.store.example', false],
])('the published store may be at %s: %s', (url, isAllowed) =>
  expect(isAllowedPresignedUrl(url, { host: '.store.example' })).toBe(isAllowed),
)

test('what the store refuses is told, and leaves no file', async () => {
  await writeFile(join(folder, 'ref.wav'), 'mine')
  // Longer than the 200 characters that the message quotes.
  const said = 'x'.repeat(300)
  answer = () => new Response(said, { status: 403 })
  const refusal = (method: string) =>
    `Presigned ${method} failed (403 Forbidden): ${said.slice(0, 200)}`
  await expect(upload()).rejects.toThrow(refusal('PUT'))
  const ended = { name: 'VoiceDownloadError', reason: 'linkEnded' }
  await expect(download()).rejects.toMatchObject({ ...ended, message: refusal('GET') })
  // A status of 400 alone isn't known to mean an ended link; here the body names the reason.
  answer = () => new Response('<Code>ExpiredRequest</Code>', { status: 400 })
  await expect(download()).rejects.toMatchObject(ended)
  answer = () => new Response('NoSuchKey', { status: 404 })
  await expect(download()).rejects.toMatchObject(ended)
  // A fault of the store itself gets no `linkEnded`, since the link may still be good.
  answer = () => new Response('', { status: 500 })
  await expect(download()).rejects.toMatchObject({ name: ended.name, reason: undefined })
  // The folder for voices is missing too, so a refused download doesn't even make it.
  expect(await readdir(folder)).toEqual(['ref.wav'])
})

const endless = (start: Uint8Array) =>
  new ReadableStream({
    start: (body) => body.enqueue(start),
    // Called whenever the reader wants more, and never closes the body, so a download ends only if
    // it stops reading by itself.
    pull: (body) => body.enqueue(new Uint8Array(65_536)),
  })

// The half voice has 16 of the 19 bytes that its header tells of. The last header claims
// 4,294,967,295 bytes, written as latin1 because UTF-8 would make two bytes of each `\xff`. Bodies
// without an end are functions, so that a stream is made only when a request comes.
test.each([
  ['a web page', '<!doctype html><title>WiFi</title>'],
  ['nothing', ''],
  ['half a voice', wav('a voice').subarray(0, -3)],
  ['no more than the beginning', wav('').subarray(0, 5)],
  ['a voice without an end', () => endless(wav('a voice'))],
  ['no voice, and without an end', () => endless(new Uint8Array(3))],
  ['more than any voice', () => endless(Buffer.from('RIFF\xff\xff\xff\xffWAVE', 'latin1'))],
])('a store that sends %s leaves no file, and the voice comes once it is well', async (_, sent) => {
  answer = () => new Response(typeof sent === 'function' ? sent() : sent)
  await expect(download()).rejects.toThrow()
  // The folder may not have been made at all, which counts as empty.
  expect(await readdir(join(folder, 'voices')).catch(() => [])).toEqual([])
  answer = () => new Response(wav('a voice'))
  await download()
  expect(await readFile(savePath)).toEqual(wav('a voice'))
})

test('a voice that breaks off leaves the one that is there, and nothing of itself', async () => {
  await mkdir(join(folder, 'voices'))
  await writeFile(savePath, 'the whole voice')
  answer = (connection) =>
    new Response(
      new ReadableStream({
        // Four bytes fewer than the header tells of.
        start: (body) => body.enqueue(wav('half of it').subarray(0, -4)),
        async pull() {
          // Waits until the unfinished download lies beside the old voice. Broken off sooner, the
          // test could pass without anything having been written that must be removed.
          await expect.poll(() => readdir(join(folder, 'voices'))).toHaveLength(2)
          connection.destroy()
        },
      }),
    )
  await expect(download()).rejects.toThrow()
  expect(await readdir(join(folder, 'voices'))).toEqual(['voice_a.wav'])
  expect(await readFile(savePath, 'utf8')).toBe('the whole voice')
})

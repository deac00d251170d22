/*
 * Downloads a real film from a local server and checks the saved file, the reports of progress and
 * what is left in the folder. Each test sets `serve` to the answer it wants and then calls
 * `download`, which collects the reports in `told`. The failing cases share one rule: an earlier
 * file at `savePath` survives unchanged and no partial file stays beside it.
 */
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { createServer, type ServerResponse } from 'node:http'
import { createServer as createHttpsServer } from 'node:https'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { Layer, ManagedRuntime } from 'effect'
import { generate } from 'selfsigned'
import { afterAll, beforeEach, expect, test } from 'vitest'
import type { DownloadProgress } from '../../../common/downloader'
import { installedFfmpeg } from '../../../tests/support/installedFfmpeg'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { TaskState } from '../../services/TaskState'
import { cancelDownload, downloadVideo } from './download'

/**
 * It has to be a playable video, because a web page or half a film is refused as incomplete even
 * when the transfer went well.
 */
const film = await readFile(join(import.meta.dirname, '../../../resources/films/1.mp4'))

function* endlessly(bytes: Buffer) {
  while (true) yield bytes
}

/** What the next request gets. */
let serve = (_response: ServerResponse) => {}
/**
 * The arrow looks up `serve` at each request; passing `serve` itself would fix the first, empty
 * answer for good.
 */
const server = createServer((_, response) => serve(response))
await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/film.mp4`
afterAll(() => void server.close())

/**
 * One runtime serves both `downloadVideo` and `cancelDownload`, so that a cancellation finds the
 * job it names.
 */
const runtime = ManagedRuntime.make(
  Layer.merge(FfmpegRunner.layer, TaskState.layer).pipe(Layer.provide(installedFfmpeg)),
)

let folder: string
let savePath: string
let told: DownloadProgress[]
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-channel-'))
  savePath = join(folder, 'áo thun', 'Sale 🔥-1.mp4')
  told = []
  return () => rm(folder, { recursive: true })
})

const download = (onProgress = () => {}, address = url) =>
  runtime.runPromise(
    downloadVideo(
      { jobId: 'one', url: address, savePath },
      (progress) => {
        // The report is stored before the callback runs, so `told` is complete even when the
        // callback cancels the job.
        told.push(progress)
        onProgress()
      },
      2 * film.length,
    ),
  )

/**
 * A folder that was never made counts as empty.
 */
const filesLeft = () => readdir(join(folder, 'áo thun')).catch(() => [])

test.each([
  ['with its length', film.length, { 'Content-Length': film.length }],
  ['without', null, {}],
])('a video arrives as it is served, %s', async (_, total, headers) => {
  // `writeHead` settles the headers before the body is given, so the second row goes out without a
  // length and the first report has a null total.
  serve = (response) => void response.writeHead(200, headers).end(film)
  expect(await download()).toEqual({ jobId: 'one', savePath })
  expect((await readFile(savePath)).equals(film)).toBe(true)
  expect(await filesLeft()).toEqual(['Sale 🔥-1.mp4'])
  const job = { jobId: 'one', errorCode: null }
  const whole = { downloaded: film.length, total: film.length }
  // How much the first report counts depends on how the bytes were split on the way, so any number
  // will do.
  expect(told[0]).toEqual({ ...job, status: 'downloading', downloaded: expect.any(Number), total })
  // At the end the total is known even where the server never told it.
  expect(told.at(-1)).toEqual({ ...job, status: 'completed', ...whole })
})

test.each<[string, object, (response: ServerResponse) => void]>([
  [
    'is cancelled',
    { name: 'TikTokDownloadAborted', message: 'aborted' },
    (response) => void response.writeHead(200).write(film),
  ],
  [
    'breaks off',
    { name: 'TikTokDownloadFailed', reason: 'offline' },
    (response) => {
      response.writeHead(200, { 'Content-Length': film.length })
      // Leaving out nine bytes keeps the body shorter than the promised length when the connection
      // is destroyed.
      response.write(film.subarray(9), () => response.destroy())
    },
  ],
  [
    'breaks off and has told no length',
    { name: 'TikTokDownloadFailed', reason: 'offline' },
    (response) => void response.writeHead(200).write(film, () => response.destroy()),
  ],
  [
    'is refused',
    {
      name: 'TikTokDownloadFailed',
      message: 'Download failed (403 Forbidden): The link has ended.',
      reason: 'linkEnded',
    },
    (response) => void response.writeHead(403).end('The link has ended.'),
  ],
  [
    'brings nothing',
    { name: 'TikTokDownloadFailed', message: 'Download response had no body' },
    (response) => void response.writeHead(200).end(),
  ],
  [
    'brings a web page',
    { name: 'TikTokDownloadFailed', reason: 'incomplete' },
    (response) => void response.writeHead(200).end('<!doctype html><title>Log in</title>'),
  ],
  [
    'brings half of the video',
    { name: 'TikTokDownloadFailed', reason: 'incomplete' },
    (response) => void response.writeHead(200).end(film.subarray(0, film.length / 2)),
  ],
  [
    'has no end',
    { name: 'TikTokDownloadFailed', reason: 'incomplete' },
    (response) => void Readable.from(endlessly(film)).pipe(response),
  ],
])('a download that %s leaves the earlier one, and nothing else', async (end, error, answer) => {
  // With an earlier file in place, a download that wrote straight to `savePath` would be caught.
  await mkdir(join(folder, 'áo thun'))
  await writeFile(savePath, 'an earlier one')
  serve = answer
  // Runs at each report, the first of which comes after the job has begun. The server never ends
  // that answer, so only the cancellation can.
  const cancel = () => void runtime.runPromise(cancelDownload({ jobId: 'one' }))
  await expect(download(end === 'is cancelled' ? cancel : undefined)).rejects.toMatchObject(error)

  expect(await readFile(savePath, 'utf8')).toBe('an earlier one')
  expect(await filesLeft()).toEqual(['Sale 🔥-1.mp4'])
  const status = end === 'is cancelled' ? 'cancelled' : 'failed'
  const { name } = error as Error
  // The last report takes back what was counted before: zero bytes and no total, with the name of
  // the error as its code.
  expect(told.at(-1)).toEqual({ jobId: 'one', status, downloaded: 0, total: null, errorCode: name })
})

test('what no connection would help is not taken for the lack of one', async () => {
  // The certificate is signed by itself, so the server can be reached but the secure connection is
  // refused.
  const { private: key, cert } = await generate([{ name: 'commonName', value: 'tiktok.com' }])
  const untrusted = createHttpsServer({ key, cert })
  await new Promise<void>((resolve) => untrusted.listen(0, '127.0.0.1', resolve))
  const { port } = untrusted.address() as AddressInfo
  // The first address is no complete URL and the second fails on its certificate. Neither may be
  // given the reason `offline`, which would send the user to look at their connection.
  for (const address of ['film.mp4', `https://127.0.0.1:${port}/film.mp4`]) {
    const error = await download(undefined, address).catch((error) => error)
    expect([error.name, error.reason]).toEqual(['TikTokDownloadFailed', undefined])
  }
  untrusted.close()
})

test('what a killed host had received goes with its job, whatever that is called', async () => {
  // The partial file of job `../one`: its name has no slash, so an id like that can't lead out of
  // the folder.
  const left = join(folder, 'áo thun', '.__one.mp4')
  await mkdir(join(folder, 'áo thun'))
  await writeFile(left, 'a part')
  // No such job is running here, so `savePath` is what tells the cancellation where to look for
  // the leftover.
  await runtime.runPromise(cancelDownload({ jobId: '../one', savePath }))
  expect(await filesLeft()).toEqual([])
})

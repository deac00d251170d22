/*
 * Uploads a file of random bytes to a test server for Drive, then checks what arrived, the ranges
 * that were sent, the progress and the waits. Functions queued in `drive.faults` are used up one
 * per upload request: a `Response` is answered instead, and undefined lets the request go on.
 * Their order must therefore match that of the requests, the first of which asks how much the
 * session has.
 */
import { randomBytes } from 'node:crypto'
import { appendFile, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { Effect } from 'effect'
import { beforeEach, expect, test, vi } from 'vitest'
import { aFile, startDrive } from '../../../tests/support/drive'
import { uploadToDrive } from './upload'

/**
 * Hoisted, since `vi.mock` is moved above the imports and its factory needs the array. Whole
 * seconds are kept, so the random part of a wait drops out: 4731 ms is recorded as 4.
 */
const { waits } = vi.hoisted(() => ({ waits: [] as number[] }))
vi.mock('node:timers/promises', () => ({
  setTimeout: async (ms: number) => void waits.push(Math.floor(ms / 1000)),
}))

const CHUNK = 8 * 2 ** 20
/**
 * One byte more than a chunk of upload.ts, so that the second range holds a single byte.
 */
const SIZE = CHUNK + 1

let drive: Awaited<ReturnType<typeof startDrive>>
let filePath: string
let progress: [uploaded: number, total: number][]
beforeEach(async () => {
  waits.length = 0
  progress = []
  drive = await startDrive()
  filePath = join(drive.folder, 'áo thun.mp4')
  await writeFile(filePath, randomBytes(SIZE))
  return () => drive.stop()
})

/** As the page does, but the service isn't told how it ended. */
async function upload() {
  const { sessionUri } = await drive.ask('upload-session', aFile('one', SIZE))
  const onProgress = (...now: [number, number]) => progress.push(now)
  return Effect.runPromise(uploadToDrive({ sessionUri, filePath, onProgress }, drive.google))
}

const arrived = async (fileId: string) =>
  (await readFile(join(drive.folder, 'drive', fileId))).equals(await readFile(filePath))

const busy = () => new Response('Busy.', { status: 503 })
const lost = (connection: { destroy(): void }) => {
  connection.destroy()
  return undefined
}
/**
 * A range names its last byte, so `held(100)` says `bytes=0-99`, which is read as offset 100.
 */
const held = (bytes: number) => () =>
  new Response(null, { status: 308, headers: { Range: `bytes=0-${bytes - 1}` } })

test('8 MiB and a byte go up in two ranges', async () => {
  expect(await arrived(await upload())).toBe(true)
  expect(drive.ranges).toEqual([
    'bytes */8388609',
    'bytes 0-8388607/8388609',
    'bytes 8388608-8388608/8388609',
  ])
  expect(progress).toEqual([
    [CHUNK, SIZE],
    [SIZE, SIZE],
  ])
})

test.each([
  ['a busy server', busy, 'Drive upload failed (503): Busy.'],
  ['a lost connection', lost, /ECONNRESET|socket hang up/],
])('%s is waited for, up to five times in a row', async (_, fault, message) => {
  const took = () => undefined
  // The first `took` lets the question be answered with offset 0, which is no progress; the second
  // lets a chunk arrive, which sets the retries back to 0. So five more faults are borne, while
  // six in a row end the upload.
  drive.faults.push(...Array(5).fill(fault), took, took, ...Array(5).fill(fault))
  expect(await arrived(await upload())).toBe(true)
  expect(waits).toEqual([1, 2, 4, 8, 16, 1, 2, 4, 8, 16])

  drive.faults.push(...Array(6).fill(fault))
  await expect(upload()).rejects.toThrow(message)
})

test('an upload that was cut off goes on where it was, and one that had ended is found whole', async () => {
  drive.faults.push(
    () => undefined,
    () => undefined,
    () => new Response('Gone.', { status: 410 }),
  )
  await expect(upload()).rejects.toThrow('Drive upload failed (410): Gone.')
  drive.restart()
  drive.ranges.length = 0
  const fileId = await upload()
  expect(await arrived(fileId)).toBe(true)
  expect(drive.ranges).toEqual(['bytes */8388609', 'bytes 8388608-8388608/8388609'])

  drive.restart()
  drive.ranges.length = 0
  expect(await upload()).toBe(fileId)
  expect(drive.ranges).toEqual(['bytes */8388609'])
})

test('what the session says it has counts, and one that takes nothing more is given up', async () => {
  // The session falls from 100 bytes to 50. That is no gain, so the upload waits, asks again and
  // goes on from 50.
  drive.faults.push(() => undefined, held(100), held(50), held(50))
  expect(await arrived(await upload())).toBe(true)
  expect(drive.ranges.slice(1, 5)).toEqual([
    'bytes 0-8388607/8388609',
    'bytes 100-8388608/8388609',
    'bytes */8388609',
    'bytes 50-8388608/8388609',
  ])

  drive.account.driveUploads = []
  // Twelve are used: a question and a chunk in each of six rounds, the last of which finds all
  // five retries spent.
  drive.faults.push(...Array(20).fill(held(50)))
  await expect(upload()).rejects.toThrow('Drive takes no more of the file')
})

test('a refusal ends the upload at once, and its message keeps the secret of the session', async () => {
  // `upload()` asks for a session again and must get this same address, or the values in `said`
  // wouldn't be taken out.
  const { sessionUri } = await drive.ask('upload-session', aFile('one', SIZE))
  const said = `The requested URL ${new URL(sessionUri).search} was not found.`
  drive.faults.push(
    () => undefined,
    () => new Response(said, { status: 404 }),
  )
  const message =
    'Drive upload failed (404): The requested URL ?uploadType=…&upload_id=… was not found.'
  await expect(upload()).rejects.toMatchObject({ name: 'DriveUploadError', message })
  expect(waits).toEqual([])
})

test('a file that is changed meanwhile does not arrive as a mixture', async () => {
  // The file grows while the first chunk is being sent, so the check after reading the second one
  // fails.
  drive.faults.push(
    () => undefined,
    async () => void (await appendFile(filePath, 'x')),
  )
  await expect(upload()).rejects.toThrow(`The file was changed during its upload: ${filePath}`)
  expect(drive.account.driveFiles).toEqual([])
})

test('only Google is sent files, and only files with something in them', async () => {
  const { host } = drive.google
  // The default path doesn't exist: if the file were opened before the address is checked, the
  // error would be ENOENT.
  const uploadTo = (sessionUri: string, path = '/nowhere') =>
    Effect.runPromise(uploadToDrive({ sessionUri, filePath: path }, drive.google))
  for (const address of [
    `http://${host}/`,
    'https://127.0.0.1/',
    `https://${host}.example.com/`,
    '',
  ]) {
    await expect(uploadTo(address)).rejects.toThrow('Refusing upload to a non-Google session URI')
  }
  await expect(uploadTo(`https://${host}/`)).rejects.toMatchObject({ code: 'ENOENT' })
  await writeFile(filePath, '')
  const refusal = `Refusing to upload an empty file: ${filePath}`
  await expect(uploadTo(`https://${host}/`, filePath)).rejects.toThrow(refusal)
  expect(drive.ranges).toEqual([])
})

import { spawnSync } from 'node:child_process'
import { randomBytes } from 'node:crypto'
import { mkdir, mkdtemp, open, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { ManagedRuntime } from 'effect'
import { beforeEach, expect, test, vi } from 'vitest'
import { startDrive } from '../../../tests/support/drive'
import { IoError } from '../../lib/errors'
import { TaskState } from '../../services/TaskState'
import type { Host } from '../room'
import { downloadFromDrive } from './download'
import { sanitizeFileName } from './fileNames'
import { driveRows } from './rows'
import { withReason } from './withReason'

const MIB = 2 ** 20
/**
 * One and a half MiB passes the 1 MiB progress step once, so a whole download reports twice: once
 * on the way and once at the end.
 */
const film = randomBytes(1.5 * MIB)
const file = { id: 'a_B-1', name: 'one.mp4', size: film.length }

let drive: Awaited<ReturnType<typeof startDrive>>
let appData: string

const runtime = ManagedRuntime.make(TaskState.layer)
const isBusy = () => runtime.runSync(TaskState.useSync((tasks) => tasks.hasActiveTasks()))
beforeEach(async () => {
  drive = await startDrive({ driveFiles: [file] })
  await mkdir(join(drive.folder, 'drive'))
  await writeFile(join(drive.folder, 'drive', file.id), film)
  appData = await mkdtemp(join(tmpdir(), 'quorvane-downloads-'))
  // Vitest runs the returned function after each test, which stops the server and clears the
  // folder even when the test fails.
  return async () => {
    await drive.stop()
    await rm(appData, { recursive: true })
  }
})

async function download(
  onProgress?: (received: number, total: number | null) => void,
  { fileId = file.id, signal }: { fileId?: string; signal?: AbortSignal } = {},
) {
  const { accessToken } = await drive.ask('token', {})
  // No `bytes` is passed, so whether an existing file is still current rests on the checksum
  // alone. The name holds a path, a colon and a question mark to show that it is cleaned.
  const wanted = { fileId, fileName: '../Áo: thun?.mp4', accessToken, onProgress }
  return runtime.runPromise(downloadFromDrive(wanted, drive.google, appData), { signal })
}

/**
 * Counts files only: empty folders may stay behind without failing a test.
 */
async function filesLeft() {
  const entries = await readdir(appData, { recursive: true, withFileTypes: true })
  return entries.filter((entry) => entry.isFile()).map(({ name }) => name)
}

test('a file is there once it is whole, and whoever reads it is not disturbed by the next', async () => {
  const progress = vi.fn()
  const path = await download(progress)
  expect(path).toBe(join(appData, 'quorvane-drive-import', 'a_B-1', '_Áo thun.mp4'))
  expect(progress.mock.calls).toEqual([
    [expect.any(Number), film.length],
    [film.length, film.length],
  ])

  // Opened before the second download: the new file is moved into place rather than written into
  // the old one, so this handle goes on reading the old bytes.
  const reader = await open(path)
  await writeFile(join(drive.folder, 'drive', file.id), 'a newer one')
  expect(await download()).toBe(path)
  expect(await readFile(path, 'utf8')).toBe('a newer one')
  expect((await reader.readFile()).equals(film)).toBe(true)
  await reader.close()
  expect(await filesLeft()).toEqual(['_Áo thun.mp4'])
})

test('a file that is there already is not downloaded again, also under its name of earlier versions', async () => {
  const path = await download()
  // The older layout puts the id in front of the name instead of in a folder of its own. Where
  // such a file exists, it decides the path, even when its content has to be fetched again.
  const earlier = join(appData, 'quorvane-drive-import', 'a_B-1-_Áo thun.mp4')
  const progress = vi.fn()
  expect(await download(progress)).toBe(path)
  await rename(path, earlier)
  expect(await download(progress)).toBe(earlier)
  expect(progress).not.toHaveBeenCalled()

  // Only the byte at index 9 is overwritten, in a copy, so the length stays the same and just the
  // checksum can tell the two apart.
  await writeFile(join(drive.folder, 'drive', file.id), Buffer.from(film).fill(0, 9, 10))
  expect(await download(progress)).toBe(earlier)
  expect(progress).toHaveBeenCalled()
  expect((await readFile(earlier)).equals(film)).toBe(false)
  // Without the older file, the path falls back to the folder named by the id.
  await rm(earlier)
  expect(await download()).toBe(path)
})

test('no update interrupts a download', async () => {
  const busy: boolean[] = []
  // Both progress calls must see a running task, and the last look, after the download, none.
  await download(() => busy.push(isBusy()))
  expect([...busy, isBusy()]).toEqual([true, true, false])
})

test('what a killed application had received of a file makes way for the next', async () => {
  // `spawnSync` returns once the child has ended, so its pid stands for an application that no
  // longer runs.
  const { pid } = spawnSync(process.execPath, ['-e', ''])
  const left = join(appData, 'quorvane-drive-import', `quorvane-${pid}-drive-a1B2c3`)
  await mkdir(left, { recursive: true })
  await writeFile(join(left, 'file'), 'a part')
  await download()
  expect(await filesLeft()).toEqual(['_Áo thun.mp4'])
})

test('a download that breaks off, is cancelled or refused leaves nothing', async () => {
  // Nothing lies at the path yet, so `isUnchanged` returns before it asks Drive, and the fault
  // meets the download itself. The body never closes; the first progress call cuts the connection.
  let breakOff = () => {}
  drive.faults.push((connection) => {
    breakOff = () => connection.destroy()
    return new Response(new ReadableStream({ start: (body) => body.enqueue(film) }))
  })
  await expect(download(() => breakOff())).rejects.toThrow('aborted')

  const cancelled = new AbortController()
  // The controller itself serves as the options, since it has a `signal` property.
  await expect(download(() => cancelled.abort(), cancelled)).rejects.toThrow()

  drive.faults.push(() => new Response('Not yours.', { status: 403 }))
  const refusal = { name: 'DriveUploadError', message: 'Drive download failed (403): Not yours.' }
  await expect(download()).rejects.toMatchObject(refusal)
  expect(await filesLeft()).toEqual([])
})

/** As the page asks for it, which knows the length from the picker. */
async function request() {
  const { accessToken } = await drive.ask('token', {})
  const host = {
    runForPage: runtime.runPromise,
    folders: { appDataDir: appData },
    google: async () => drive.google,
    sender: () => () => {},
  } as object as Host
  // Unlike `download`, this passes the expected length, which lets an answer that is too short or
  // too long be noticed.
  const wanted = { fileId: file.id, fileName: file.name, accessToken, bytes: file.size }
  return driveRows(host)['drive:download_file'](wanted)
}

/**
 * The answer names no length of its own, so only the one from the picker can show that something
 * is wrong.
 */
const chunked = (chunks: Iterable<Uint8Array>) =>
  new Response(Readable.toWeb(Readable.from(chunks)) as ReadableStream)
function* endlessly() {
  while (true) yield film
}

test.each<[string, string, Parameters<typeof drive.faults.push>[0]]>([
  ['that ends early', 'incomplete', () => chunked([film.subarray(9)])],
  ['without an end', 'incomplete', () => chunked(endlessly())],
  ['that is gone', 'notInDrive', () => new Response('', { status: 404 })],
  ['of somebody else', 'noAccess', () => new Response('', { status: 403 })],
  ['with an old token', 'accessExpired', () => new Response('', { status: 401 })],
  ['out of reach', 'offline', (connection) => void connection.destroy()],
])(
  'the page learns why a file %s does not come, and nothing of it stays',
  async (_, reason, fault) => {
    drive.faults.push(fault)
    await expect(request()).rejects.toMatchObject({ name: 'DriveUploadError', reason })
    expect(await filesLeft()).toEqual([])
    // The fault counts for one request only, and a failed attempt must not stand in the way of the
    // next.
    expect(await request()).toContain(file.name)
  },
)

// The code sits in the cause of the `IoError`, so `withReason` has to look there.
test('a disk that is too full for a new folder is named as well', () => {
  const full = Object.assign(new Error('ENOSPC: no space left, mkdtemp'), { code: 'ENOSPC' })
  const reason = expect.objectContaining({ reason: 'diskFull' })
  expect(() => withReason(new IoError({ cause: full }))).toThrow(reason)
})

// The id becomes a folder name, so separators, dots, percent signs and letters outside ASCII are
// refused before Drive is asked for the file.
test.each(['', '..', '../a', 'a/b', 'a%2fb', 'ả'])('no path is made of the id "%s"', async (id) => {
  const refusal = { name: 'InvalidInputError', message: `Not the id of a Drive file: ${id}` }
  await expect(download(undefined, { fileId: id })).rejects.toMatchObject(refusal)
  expect(drive.ranges).toEqual([])
})

test('a name becomes one that every system takes, and keeps its ending', () => {
  // The ending counts towards the limit: 116 letters and `.mp4` make 120 characters. Of the
  // accented letter only 48 stay, so characters alone don't set the limit. An ending that is
  // itself too long is cut like the rest: `a.` and 118 letters.
  const names = {
    '../a:b?.mp4': '_ab.mp4',
    '  ': 'drive-file',
    'a\\b\n. .': 'a_b',
    'con.mp4': '_con.mp4',
    ['a'.repeat(200)]: 'a'.repeat(120),
    [`${'a'.repeat(200)}.mp4`]: `${'a'.repeat(116)}.mp4`,
    [`${'ố'.repeat(200)}.mp4`]: `${'ố'.repeat(48)}.mp4`,
    [`a.${'b'.repeat(200)}`]: `a.${'b'.repeat(118)}`,
  }
  for (const [name, cleaned] of Object.entries(names)) expect(sanitizeFileName(name)).toBe(cleaned)
})

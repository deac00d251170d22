/*
 * Plays a whole import from Drive with a fake host, a fake browser page and the service of
 * `signIn`. `start` begins an import and waits for its page; `answer` then sends the event with
 * which the browser would report back. From there the import looks up the picked ids and downloads
 * the files one after another, while the tests read its result and the progress it reported.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { answers, sendHostEvent } from '../../../gallery/fakeHost'
import { signIn } from '../../../testing/signIn'
import { type DriveImportProgress, importFromDrive } from './importFromDrive'

const account = { email: 'lan@example.com', needsReconnect: false }
/**
 * The size is text here, yet progress is expected to carry the number 7: `importFromDrive`
 * converts it.
 */
const driveFiles = ['one', 'two', 'three'].map((id) => ({ id, name: `${id}.mp4`, size: '7' }))
const diskFull = { name: 'DriveUploadError', reason: 'diskFull' }
const openPage = vi.fn(async (_: string) => {})

beforeEach(async () => {
  // The two seconds of grace after a return and the ten minutes of waiting pass only when a test
  // advances the clock.
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockReturnValue()
  openPage.mockClear()
  vi.stubGlobal('api', { ...api, shell: { openUrlInChrome: openPage } })
  // Reports progress before it settles, because the import listens only while that file's download
  // runs. With `total` null, the size in the progress falls back to the one the service listed.
  answers['drive:download_file'] = async ({ fileId, fileName }) => {
    sendHostEvent('drive:download-progress', { fileId, received: 3, total: null })
    if (fileId === 'two') throw Object.assign(new Error('ENOSPC'), diskFull)
    return `/import/${fileName}`
  }
  await signIn({ driveAccount: account, driveFiles })
})

const answer = (status: string, ...pickedFileIds: string[]) =>
  sendHostEvent('drive:callback', { status, pickedFileIds })

/** Begins an import, and waits until the page to pick on is open. */
async function start() {
  const progress: (DriveImportProgress | null)[] = []
  // A test may start two imports, so the count before the call tells this import's page from an
  // earlier one.
  const pages = openPage.mock.calls.length
  const result = importFromDrive((step) => progress.push(step), ['video/mp4'])
  await expect.poll(() => openPage.mock.calls.length).toBeGreaterThan(pages)
  return { result, progress }
}

// Four ids are picked but the service knows three, so `total` is 3. "two" fails on the full disk
// without stopping "one", and the unknown id adds a nameless entry at the end.
test('files arrive in the order in which they were picked, and the user learns why others do not', async () => {
  const { result, progress } = await start()
  answer('connected', 'three', 'two', 'deleted', 'one')
  expect(await result).toEqual({
    paths: ['/import/three.mp4', '/import/one.mp4'],
    failed: [
      { name: 'two.mp4', problem: 'drive.problem.diskFull' },
      { name: null, problem: 'drive.problem.notInDrive' },
    ],
  })
  const three = { kind: 'downloading', index: 1, total: 3, name: 'three.mp4', size: 7 }
  expect(progress.slice(0, 4)).toEqual([
    { kind: 'waiting' },
    { kind: 'resolving' },
    { ...three, received: 0 },
    { ...three, received: 3 },
  ])
})

test('files that arrive hours after the pick still come with a token that is valid', async () => {
  const tokens = new Set<string>()
  answers['drive:download_file'] = async ({ fileName, accessToken }) => {
    tokens.add(accessToken)
    // Each download takes an hour on the fake clock. Two different tokens show that one is
    // requested per file, not once for the whole import.
    vi.setSystemTime(Date.now() + 3_600_000)
    return fileName
  }
  const { result } = await start()
  answer('connected', 'one', 'two')
  await result
  expect(tokens.size).toBe(2)
})

test.each([
  ['cancelled', null],
  ['denied', 'denied'],
  ['ok', 'failed'],
])('"%s" from the browser ends the import', async (status, failure) => {
  const { result } = await start()
  // The handler is attached before the answer is sent, so that the rejection is never without one.
  const outcome = result.catch((error) => error.message)
  answer(status)
  expect(await outcome).toEqual(failure ?? { paths: [], failed: [] })
})

test('who comes back without files is not waited for, but may still pick some', async () => {
  const { result, progress } = await start()
  // Focus starts the grace of 2000 ms: nothing happens at 1999, and at 2000 the import reports
  // null. It keeps listening, which is why the later answer still delivers a file.
  dispatchEvent(new Event('focus'))
  await vi.advanceTimersByTimeAsync(1999)
  expect(progress).toEqual([{ kind: 'waiting' }])
  await vi.advanceTimersByTimeAsync(1)
  expect(progress).toEqual([{ kind: 'waiting' }, null])
  answer('connected', 'one')
  expect(await result).toEqual({ paths: ['/import/one.mp4'], failed: [] })
})

// Opening the second pick settles the first with no files, so the single event reaches just one
// import.
test('an answer is for the pick that was opened last', async () => {
  const first = await start()
  const second = await start()
  answer('connected', 'one')
  expect(await first.result).toEqual({ paths: [], failed: [] })
  expect(await second.result).toEqual({ paths: ['/import/one.mp4'], failed: [] })
})

test('ten minutes without an answer are a failure', async () => {
  const { result } = await start()
  const outcome = result.catch((error) => error.message)
  await vi.advanceTimersByTimeAsync(600_000)
  expect(await outcome).toBe('timeout')
})

// Without an account the request for a picker ticket is refused as "NOT_CONNECTED", and
// `openPicker` falls back to `connectDrive(true)`.
test('who has not connected their Drive is led from the consent to the picker', async () => {
  await signIn({ driveFiles })
  await start()
  const consent = expect.stringContaining('/server/drive/connect?origin=desktop&pick=1')
  expect(fetch).toHaveBeenLastCalledWith(consent, expect.anything())
})

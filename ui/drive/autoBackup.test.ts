/*
 * Runs the backup code and its real upload queue against a stubbed service and host. The fetch
 * stub looks each answer up by path and records the request, while the api stub supplies file
 * size, source key and upload. A test swaps one answer or one upload result, starts a backup, and
 * then reads the queue, the recorded requests or the last error. Queue, switch and last error
 * outlive a single test, so they are put back before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { API_BASE } from '../online/service'
import {
  autoBackupFile,
  autoBackupFiles,
  getDriveLastError,
  setDriveAutoBackup,
  setDriveLastError,
} from './autoBackup'
import { backupToDrive, driveMimeType } from './backupToDrive'
import { getDriveUploadQueue, removeUpload } from './uploadQueue'

const SESSION = '/server/drive/upload-session'
const COMPLETE = '/server/drive/complete'

/** What the service answers, by path. */
let answers: Record<string, () => Response>
/**
 * Filled in the order of sending. The array is emptied in place, because the fetch stub keeps
 * pushing to this same one.
 */
const sent: { path: string; body: unknown }[] = []
const uploadFile = vi.fn(async (_: { filePath: string }) => 'drive-id')

/**
 * One text per row, such as "/a done", so that a single comparison covers path, state and order.
 */
const queued = () => getDriveUploadQueue().map(({ path, state }) => `${path} ${state}`)
const bodies = (path: string) => sent.filter((request) => request.path === path).map((r) => r.body)

beforeEach(() => {
  answers = {
    [SESSION]: () => Response.json({ sessionUri: 'https://drive.test/session' }),
    [COMPLETE]: () => Response.json({}),
  }
  vi.spyOn(console, 'error').mockReturnValue()
  // Without the base address, what is left matches the keys of the answers. The body is parsed
  // again so that tests can compare objects instead of JSON text.
  vi.stubGlobal('fetch', async (address: string, request: RequestInit) => {
    const path = address.slice(API_BASE.length)
    sent.push({ path, body: JSON.parse(String(request.body)) })
    return answers[path]?.()
  })
  vi.stubGlobal('api', {
    on: () => {},
    fs: { stat: async () => ({ size: 7 }) },
    // Any other channel resolves to undefined.
    invoke: async (channel: string, args: { filePath: string }) => {
      if (channel === 'drive:source_key') return `key of ${args.filePath}`
      if (channel === 'drive:upload_file') return uploadFile(args)
    },
  })
  sent.length = 0
  // This forgets the calls but not an implementation that a test has set.
  uploadFile.mockClear()
  for (const { path } of getDriveUploadQueue()) removeUpload(path)
  setDriveLastError(null)
  setDriveAutoBackup(true)
})

test('all files wait in the queue at once and go up one after the other', async () => {
  const seen: string[][] = []
  // The queue is read while an upload is running, which shows that the second file is already
  // waiting before its turn comes.
  uploadFile.mockImplementation(async () => {
    seen.push(queued())
    return 'drive-id'
  })
  await autoBackupFiles(['/out/a.mp4', 'C:\\out\\b.wav'])
  expect(seen).toEqual([
    ['/out/a.mp4 uploading', 'C:\\out\\b.wav pending'],
    ['/out/a.mp4 done', 'C:\\out\\b.wav uploading'],
  ])
  const file = {
    fileName: 'b.wav',
    sizeBytes: 7,
    sourceKey: 'key of C:\\out\\b.wav',
    source: 'desktop-export',
  }
  // Index 1 is the second file. Its name is cut out of a path with backslashes.
  expect(bodies(SESSION)[1]).toEqual({ ...file, mimeType: 'audio/wav' })
  expect(bodies(COMPLETE)[1]).toEqual({ ...file, driveFileId: 'drive-id', error: null })
})

test('switched off, nothing is sent, also when that happens part-way', async () => {
  // The switch goes off while "/a" is uploading. That file still ends as done, since the switch is
  // read only on entry; "/b" then loses its row, and "/c" never gets one.
  uploadFile.mockImplementationOnce(async () => {
    setDriveAutoBackup(false)
    return 'drive-id'
  })
  await autoBackupFiles(['/a', '/b'])
  expect(queued()).toEqual(['/a done'])
  await autoBackupFiles(['/c'])
  expect(queued()).toEqual(['/a done'])
  expect(uploadFile).toHaveBeenCalledTimes(1)
})

test('a file that the service knows is not sent again', async () => {
  answers[SESSION] = () => Response.json({ alreadyUploaded: true, driveFileId: 'old' })
  expect(await backupToDrive('/a.mp4')).toEqual({ skipped: true, driveFileId: 'old' })
  expect(uploadFile).not.toHaveBeenCalled()
  expect(bodies(COMPLETE)).toEqual([])
})

test('a session without an address is a failure', async () => {
  answers[SESSION] = () => Response.json({ alreadyUploaded: false, sessionUri: '' })
  await expect(backupToDrive('/a.mp4')).rejects.toMatchObject({ status: 502, code: 'NO_SESSION' })
  expect(bodies(COMPLETE)).toEqual([])
})

test('a failed upload is reported to the service and keeps its own message', async () => {
  // The report is cut from 900 characters to 500, and the service refuses even that, yet the
  // caller must receive the very same error object.
  const failure = new Error('x'.repeat(900))
  uploadFile.mockRejectedValueOnce(failure)
  answers[COMPLETE] = () => new Response('', { status: 500 })
  await expect(backupToDrive('/a.mp4')).rejects.toBe(failure)
  expect(bodies(COMPLETE)).toMatchObject([{ driveFileId: null, error: 'x'.repeat(500) }])
})

test('the last error stays until a backup succeeds with no failed file in the queue', async () => {
  const openSession = answers[SESSION]
  answers[SESSION] = () => Response.json({ code: 'STORAGE_FULL' }, { status: 507 })
  await autoBackupFile('/a')
  expect(getDriveUploadQueue()).toMatchObject([
    { state: 'failed', errorKey: 'settings.driveStorageFull' },
  ])
  // "/b" now succeeds, but the failed row of "/a" keeps the error alive. Only the second try of
  // "/a" leaves no failed row and clears it.
  answers[SESSION] = openSession as () => Response
  await autoBackupFile('/b')
  expect(getDriveLastError()).toBe('settings.driveStorageFull')
  await autoBackupFile('/a')
  expect(getDriveLastError()).toBeNull()
})

// Case is ignored, the dot is part of the ending, and only the end of the name counts.
test.each([
  ['Clip.final.MP4', 'video/mp4'],
  ['mp4', 'application/octet-stream'],
  ['clip.mp4.part', 'application/octet-stream'],
])('%s is %s', (name, type) => expect(driveMimeType(name)).toBe(type))

/*
 * Runs backups from a path through the queue and the session request to the host's upload, against
 * the service from `signIn` and a stubbed `api`. Tests then read the queue, the last error and the
 * paths that reached `uploadFile`. Leaving `keepBackups` and entering it again stands for a
 * sign-out or a restart. The queue, the switch and the last error are set afresh before each test,
 * but `gone`, `edition` and `isHostThere` are not, so what a test leaves in them reaches the next.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { checkSession } from '../../../online/account'
import { API_BASE } from '../../../online/service'
import { setSessionToken } from '../../../online/session'
import { tellSaved } from '../../../project/madeFiles'
import { signIn } from '../../../testing/signIn'
import {
  autoBackupFile,
  autoBackupFiles,
  getDriveLastError,
  isDriveAutoBackupChosen,
  isDriveAutoBackupEnabled,
  isSwitchInherited,
  setDriveAutoBackup,
  setDriveLastError,
} from './autoBackup'
import { backupToDrive, driveMimeType } from './backupToDrive'
import { keepBackups } from './DriveBackups'
import { listDriveItems } from './driveClient'
import { clearUploads, enqueueDriveUploads, getDriveUploadQueue } from './uploadQueue'

const SESSION = '/server/drive/upload-session'
const uploadFile = vi.fn(async (_: { filePath: string }) => 'drive-id')
const sent = () => uploadFile.mock.calls.map(([{ filePath }]) => filePath)
const gone = new Set<string>()
/**
 * Part of the source key: raising it makes the same path count as a newly written file.
 */
let edition = 1

let isHostThere = true
/**
 * Once the host has ended, the ping rejects too, which is how `autoBackupFile` tells a backup that
 * was cut off from one that failed.
 */
const fromHost = async <Answer>(answer: Answer) => {
  if (!isHostThere) throw new Error('The application has ended.')
  return answer
}

const queued = () => getDriveUploadQueue().map(({ path, state }) => `${path} ${state}`)

let service: Awaited<ReturnType<typeof signIn>>
beforeEach(async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  service = await signIn({ driveAccount: { email: 'lan@example.com', needsReconnect: false } })
  vi.stubGlobal('api', {
    on: () => {},
    ping: () => fromHost('pong'),
    path: { sep: '/' },
    fs: {
      exists: (path: string) => fromHost(!gone.has(path)),
      stat: async (path: string) => {
        if (gone.has(path)) throw new Error('ENOENT')
        return { size: 7 }
      },
    },
    invoke: async (channel: string, args: { filePath: string }) => {
      // `placeOf` looks for a missing file's project among these two folders.
      if (channel === 'list_projects') return [{ dir: '/home/Bags' }, { dir: '/media/SSD/Hats' }]
      if (channel === 'drive:source_key') return fromHost(`${edition} ${args.filePath}`)
      if (channel === 'drive:upload_file') return uploadFile(args)
    },
  })
  // Forgets the calls but keeps the implementations, so a `Once` answer that a test leaves unused
  // would reach the next.
  uploadFile.mockClear()
  clearUploads()
  setDriveLastError(null)
  // The switch is stored under the id of the signed-in user, so this has to come after `signIn`.
  setDriveAutoBackup(true)
})

test('all files wait in the queue at once and go up one after the other', async () => {
  const seen: string[][] = []
  uploadFile.mockImplementation(async () => {
    // Taken as each upload begins: the second path is already pending during the first, because
    // the whole batch is queued before the loop starts.
    seen.push(queued())
    return 'drive-id'
  })
  await autoBackupFiles(['/out/a.mp4', 'C:\\out\\b.wav'])
  expect(seen).toEqual([
    ['/out/a.mp4 uploading', 'C:\\out\\b.wav pending'],
    ['/out/a.mp4 done', 'C:\\out\\b.wav uploading'],
  ])
  expect(await listDriveItems()).toMatchObject([
    { file_name: 'a.mp4' },
    { file_name: 'b.wav', size_bytes: 7, status: 'uploaded', error: null },
  ])
  const body = expect.stringContaining('"source":"desktop-export","mimeType":"audio/wav"')
  expect(fetch).toHaveBeenCalledWith(API_BASE + SESSION, expect.objectContaining({ body }))
})

test('whatever an area makes is backed up for the user who is signed in', async () => {
  const leave = keepBackups('lan')
  let finish = (_: string) => {}
  uploadFile.mockReturnValueOnce(
    new Promise((resolve) => {
      finish = resolve
    }),
  )
  tellSaved(['/out/a.mp4'])
  // A call of its own, whose turn awaits that of the first, so /out/b.mp4 stays pending while the
  // upload of /out/a.mp4 is held open.
  tellSaved(['/out/b.mp4'])
  await expect.poll(sent).toEqual(['/out/a.mp4'])
  expect(queued()).toEqual(['/out/a.mp4 uploading', '/out/b.mp4 pending'])
  finish('drive-id')
  await expect.poll(queued).toEqual(['/out/a.mp4 done', '/out/b.mp4 done'])
  leave()
  tellSaved(['/out/late.mp4'])
  expect(queued()).toEqual([])
})

test('switched off, nothing is sent, also when that happens part-way', async () => {
  // /a is already with the host and still ends as done. /b finds the switch off at its turn and is
  // taken out of the queue; /c never enters it.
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

test('what failed or waits when the backup is switched off goes on once it is on again', async () => {
  const leave = keepBackups('lan')
  uploadFile.mockRejectedValueOnce(new Error('refused')).mockImplementationOnce(async () => {
    // The switch is off before `clearFailed` drops /a, so `keepBackups` goes by its stored list
    // instead of the shrinking queue and takes out what is done: /a, /b, /c becomes /a, /c.
    setDriveAutoBackup(false)
    return 'drive-id'
  })
  await autoBackupFiles(['/a', '/b', '/c'])
  expect(queued()).toEqual(['/b done'])
  leave()

  onTestFinished(keepBackups('lan'))
  expect(queued()).toEqual([])
  setDriveAutoBackup(true)
  await expect.poll(queued).toEqual(['/a done', '/c done'])
})

test('a file that the service knows is not sent again', async () => {
  expect(await backupToDrive('/a.mp4')).toEqual({ skipped: false, driveFileId: 'drive-id' })
  expect(await backupToDrive('/a.mp4')).toEqual({ skipped: true, driveFileId: 'drive-id' })
  expect(uploadFile).toHaveBeenCalledTimes(1)
  expect(await listDriveItems()).toHaveLength(1)
})

test('a file whose upload still goes on is not sent a second time', async () => {
  // Both calls get the same address, under which `uploadOnce` keeps a running upload, so the
  // second joins the promise of the first.
  const session = () => Response.json({ sessionUri: 'https://drive.example.com/1' })
  service.answerNext(SESSION, session)
  service.answerNext(SESSION, session)
  await Promise.all([backupToDrive('/a.mp4'), backupToDrive('/a.mp4')])
  expect(uploadFile).toHaveBeenCalledTimes(1)
})

test('a file that is made anew while its upload goes on is sent once more', async () => {
  uploadFile.mockImplementationOnce(async () => {
    edition++
    // The path is `uploading` now, so it gets a second turn although it is in the queue. Not
    // awaited here: that turn waits for this very upload, and neither would end.
    again = autoBackupFiles(['/out/a.mp4'])
    return 'drive-id'
  })
  let again: Promise<void> | undefined
  await autoBackupFiles(['/out/a.mp4'])
  await again
  expect(sent()).toEqual(['/out/a.mp4', '/out/a.mp4'])
})

test('a session without an address is a failure', async () => {
  service.answerNext(SESSION, () => Response.json({ alreadyUploaded: false, sessionUri: '' }))
  await expect(backupToDrive('/a.mp4')).rejects.toMatchObject({ status: 502, code: 'NO_SESSION' })
  // The error is thrown before `complete` is posted, so no failed item is recorded.
  expect(await listDriveItems()).toEqual([])
})

test('a failed upload is reported to the service and keeps its own message', async () => {
  // Longer than the 500 characters that are reported. The caller still gets this same object, also
  // when the report itself is refused, as below.
  const failure = new Error('x'.repeat(900))
  uploadFile.mockRejectedValueOnce(failure).mockRejectedValueOnce(failure)
  await expect(backupToDrive('/a.mp4')).rejects.toBe(failure)
  expect(await listDriveItems()).toMatchObject([{ status: 'failed', error: 'x'.repeat(500) }])

  service.answerNext('/server/drive/complete', () => new Response('', { status: 500 }))
  await expect(backupToDrive('/a.mp4')).rejects.toBe(failure)
})

test('the last error stays until a backup succeeds with no failed file in the queue', async () => {
  service.answerNext(SESSION, () => Response.json({ code: 'STORAGE_FULL' }, { status: 507 }))
  await autoBackupFile('/a')
  expect(getDriveUploadQueue()).toMatchObject([
    { state: 'failed', errorKey: 'settings.driveStorageFull' },
  ])
  // /b succeeds, but /a is still a failed row, so the error stays. Only the retry of /a leaves no
  // failed row and clears it.
  await autoBackupFile('/b')
  expect(getDriveLastError()).toBe('settings.driveStorageFull')
  await autoBackupFile('/a')
  expect(getDriveLastError()).toBeNull()
})

test('what the end of the application cut off goes on after the next start', async () => {
  const leave = keepBackups('lan')
  uploadFile.mockImplementationOnce(() => {
    // From here the ping rejects, so the three rows are neither marked failed nor removed, and all
    // three paths stay in the stored list.
    isHostThere = false
    return fromHost('')
  })
  await autoBackupFiles(['/a', '/deleted', '/b'])
  expect(getDriveLastError()).toBeNull()
  leave()

  isHostThere = true
  // No listed project contains this path, so it counts as deleted and leaves the queue when its
  // turn fails.
  gone.add('/deleted')
  onTestFinished(keepBackups('lan'))
  await expect.poll(queued).toEqual(['/a done', '/b done'])
  expect(await listDriveItems()).toMatchObject([{ file_name: 'a' }, { file_name: 'b' }])
})

test('a damaged list of unfinished backups keeps nobody from signing in', async () => {
  // This one cannot be parsed at all. In the next, just the null entry is dropped and /b still
  // goes up.
  localStorage.setItem('quorvane:drive-unfinished:minh', '["/a"')
  keepBackups('minh')()
  localStorage.setItem('quorvane:drive-unfinished:tam', '[null,"/b"]')
  onTestFinished(keepBackups('tam'))
  await expect.poll(queued).toEqual(['/b done'])
})

test('files on a drive that is unplugged wait for it, and deleted ones do not', async () => {
  const unplugged = '/media/SSD/Hats/videos/a.mp4'
  // The first is missing from a project folder that is there, the second lies in no listed
  // project: both count as deleted. The unplugged file's project is listed but its folder is gone,
  // so that file is kept as failed.
  const deleted = ['/home/Bags/videos/b.mp4', '/media/SSD/Shoes/videos/c.mp4']
  for (const path of [unplugged, '/media/SSD/Hats', ...deleted]) gone.add(path)
  onTestFinished(() => gone.clear())
  const leave = keepBackups('lan')
  await autoBackupFiles([unplugged, ...deleted])
  expect(queued()).toEqual([`${unplugged} failed`])
  expect(getDriveLastError()).toBe('drive.problem.projectGone')
  leave()

  gone.clear()
  onTestFinished(keepBackups('lan'))
  await expect.poll(queued).toEqual([`${unplugged} done`])
})

test('failed files go on once the Drive is connected again, or after the next start', async () => {
  const expire = () =>
    service.answerNext(SESSION, () => Response.json({ code: 'REAUTH_REQUIRED' }, { status: 403 }))
  const leave = keepBackups('lan')
  expire()
  await autoBackupFiles(['/a', '/b'])
  expect(queued()).toEqual(['/a failed', '/b done'])
  expire()
  // Setting the switch to what it was still tells its subscribers, and `goOn` queues /a again.
  setDriveAutoBackup(true)
  // /a now stands behind /b, so this cannot pass on the rows from before the retry.
  await expect.poll(queued).toEqual(['/b done', '/a failed'])
  expect(sent()).toEqual(['/b'])
  leave()

  onTestFinished(keepBackups('lan'))
  await expect.poll(queued).toEqual(['/a done'])
  expect(sent()).toEqual(['/b', '/a'])
})

test('files that failed while the computer was offline go on as soon as it is online', async () => {
  onTestFinished(keepBackups('lan'))
  const offline = new TypeError('Failed to fetch')
  // One rejection for each file's session request. The host still answers the ping, so both count
  // as failed and not as cut off.
  vi.mocked(fetch).mockRejectedValueOnce(offline).mockRejectedValueOnce(offline)
  await autoBackupFiles(['/a', '/b'])
  expect(queued()).toEqual(['/a failed', '/b failed'])
  dispatchEvent(new Event('online'))
  await expect.poll(queued).toEqual(['/a done', '/b done'])
})

test('what still waits is not sent twice when the Drive is connected again', async () => {
  onTestFinished(keepBackups('lan'))
  uploadFile.mockImplementationOnce(async () => {
    // `goOn` asks for both again. /b is waiting already and is not added twice; /a gets another
    // turn, by which time the service knows it.
    setDriveAutoBackup(true)
    return 'drive-id'
  })
  await autoBackupFiles(['/a', '/b'])
  expect(sent()).toEqual(['/a', '/b'])
})

test('an upload that breaks off because the Drive was disconnected is no failure', async () => {
  uploadFile.mockImplementationOnce(async () => {
    // The switch is off before the error arrives, so the row is removed instead of marked failed,
    // and no last error is set.
    setDriveAutoBackup(false)
    throw new Error('refused')
  })
  await autoBackupFile('/a')
  expect([queued(), getDriveLastError()]).toEqual([[], null])
})

test("a user's files wait for them while somebody else is signed in", async () => {
  const leave = keepBackups('lan')
  let finish = (_: string) => {}
  uploadFile.mockReturnValueOnce(
    new Promise((resolve) => {
      finish = resolve
    }),
  )
  const backup = autoBackupFiles(['/a', '/b'])
  await expect.poll(sent).toEqual(['/a'])
  // Ends the first session while /a is held open: its upload may finish, but /b must not begin.
  await setSessionToken('of Hoa')
  leave()
  const leaveOther = keepBackups('hoa')
  // The same path in the other user's queue would show it if the end of the first upload marked a
  // row there.
  enqueueDriveUploads(['/a'])
  finish('drive-id')
  await backup
  expect(queued()).toEqual(['/a pending']) // it has gone to the other Drive only
  leaveOther()

  await setSessionToken('secret')
  onTestFinished(keepBackups('lan'))
  await expect.poll(queued).toEqual(['/a done', '/b done'])
  // /a was completed with the token read at its start, so the service knows it for `lan` and skips
  // it; /b goes up now.
  expect(sent()).toEqual(['/a', '/b'])
})

test('the one switch of earlier versions goes on for who backed up with it, and for nobody else', async () => {
  localStorage.clear()
  localStorage.setItem('quorvane:drive-auto-backup', 'true')
  const driveAccount = { email: 'lan@example.com', needsReconnect: false }
  let leave = () => {}
  /** The next user makes a video. */
  async function enter(account: typeof driveAccount | null, waiting?: string, refusals = 0) {
    leave()
    const { answerNext } = await signIn({ driveAccount: account })
    const { id } = await checkSession()
    if (waiting) localStorage.setItem(`quorvane:drive-unfinished:${id}`, `["${waiting}"]`)
    // `keepBackups` asks for the status once as it starts and once more for /new, so two refusals
    // leave the switch undecided until the `online` event.
    for (let count = 0; count < refusals; count++) {
      answerNext('/server/drive/status', () => new Response('', { status: 500 }))
    }
    leave = keepBackups(id)
    tellSaved(['/new'])
  }
  // Wrapped, so that it calls the `leave` of whoever entered last.
  onTestFinished(() => leave())

  await enter(driveAccount, undefined, 2)
  expect(queued()).toEqual([])
  dispatchEvent(new Event('online'))
  await expect.poll(queued).toEqual(['/new done'])

  // No longer the first user, but one with a list from before, so the old switch may be theirs.
  // Without a Drive it is set to off.
  await enter(null, '/failed')
  await expect.poll(isSwitchInherited).toBe(false)
  expect([queued(), isDriveAutoBackupEnabled()]).toEqual([[], false])

  // Neither the first nor with a list: the old switch does not count for them, and they have
  // chosen nothing.
  await enter(driveAccount)
  expect([queued(), isDriveAutoBackupChosen()]).toEqual([[], false])

  await enter(driveAccount, '/failed')
  await expect.poll(queued).toEqual(['/failed done', '/new done'])
})

test('who signs out before their upload begins has none begin later', async () => {
  // Stays open until its signal aborts. Signing out aborts it, so the backup ends before the host
  // is asked to upload.
  const unanswered: typeof fetch = (_, init) =>
    new Promise((_, reject) => {
      init?.signal?.addEventListener('abort', () => reject(init.signal?.reason))
    })
  vi.mocked(fetch).mockImplementationOnce(unanswered)
  const backup = autoBackupFile('/a')
  await expect.poll(() => vi.mocked(fetch).mock.calls.length).toBe(1)
  await setSessionToken('of Hoa')
  await backup
  expect([sent(), getDriveLastError()]).toEqual([[], null])
})

// Case does not matter, the dot is needed, and only the last ending counts.
test.each([
  ['Clip.final.MP4', 'video/mp4'],
  ['mp4', 'application/octet-stream'],
  ['clip.mp4.part', 'application/octet-stream'],
])('%s is %s', (name, type) => expect(driveMimeType(name)).toBe(type))

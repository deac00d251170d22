/*
 * Drives the upload queue through its exported functions and through the host's progress event, on
 * a fake clock. The queue is one list for the whole module, so it is emptied before each test.
 * Covered are the order of rows, which rows give way at the limit, when finished ones disappear,
 * and how the percentage is worked out.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { DriveUploadProgress } from '../../../../common/drive'
import {
  clearUploads,
  enqueueDriveUploads,
  getDriveUploadQueue,
  markDone,
  markFailed,
  markUploading,
  subscribeDriveUploadQueue,
  summarizeDriveUploads,
} from './uploadQueue'

let report: (progress: DriveUploadProgress) => void
// Stubbed once for all tests, since the queue subscribes to the host a single time, on first use.
// A stub made anew for each test would never receive the handler.
vi.stubGlobal('api', {
  on: (_: string, handler: typeof report) => {
    report = handler
  },
})
vi.useFakeTimers()

const paths = (count: number, prefix = '/out/') =>
  Array.from({ length: count }, (_, index) => `${prefix}${index}.mp4`)
const queued = () => getDriveUploadQueue().map(({ path, state }) => `${path} ${state}`)

beforeEach(() => {
  // This also cancels a clearing timer left by the previous test, as every change of the rows
  // does.
  clearUploads()
})

test('a failed file starts anew at the end; one under way keeps its row', () => {
  enqueueDriveUploads(['/a', '/b'])
  markFailed('/a', 'settings.driveFailed')
  markUploading('/b')
  enqueueDriveUploads(['/b', '/a', '/a'])
  expect(queued()).toEqual(['/b uploading', '/a pending'])
  expect(getDriveUploadQueue()[1]?.errorKey).toBeNull()
})

// 53 rows are 3 too many, so the done rows 1, 2 and 3 go; row 0 is older but has failed, and
// stays. With 60 more there are 110, yet only 44 are done, which leaves 66: one failed and 65
// active.
test('of more than 50 rows, the oldest finished ones leave, and no others', () => {
  enqueueDriveUploads(paths(50))
  for (const path of paths(48)) markDone(path)
  markFailed('/out/0.mp4', 'settings.driveFailed')
  enqueueDriveUploads(paths(3, '/new/'))
  expect(getDriveUploadQueue()).toHaveLength(50)
  expect(queued().slice(0, 2)).toEqual(['/out/0.mp4 failed', '/out/4.mp4 done'])

  enqueueDriveUploads(paths(60, '/more/'))
  expect(getDriveUploadQueue()).toHaveLength(66)
  expect(summarizeDriveUploads(getDriveUploadQueue())).toMatchObject({ active: 65, done: 0 })
})

test('done rows leave 6 seconds after the last upload has ended; failed ones stay', () => {
  enqueueDriveUploads(['/a', '/b'])
  markDone('/a')
  markFailed('/b', 'settings.driveFailed')
  vi.advanceTimersByTime(5000)
  // A new upload at 5 seconds cancels the running timer. The full 6 seconds start again once `/c`
  // is done.
  enqueueDriveUploads(['/c'])
  vi.advanceTimersByTime(60_000)
  expect(queued()).toEqual(['/a done', '/b failed', '/c pending'])
  markDone('/c')
  vi.advanceTimersByTime(5999)
  expect(getDriveUploadQueue()).toHaveLength(3)
  vi.advanceTimersByTime(1)
  expect(queued()).toEqual(['/b failed'])
})

test('progress that arrives after the end is ignored', () => {
  enqueueDriveUploads(['/a', '/b'])
  markDone('/a')
  markFailed('/b', 'settings.driveFailed')
  for (const filePath of ['/a', '/b']) report({ filePath, uploaded: 100, total: 100 })
  expect(queued()).toEqual(['/a done', '/b failed'])
})

test('the percentage moves with the bytes', () => {
  const listener = vi.fn()
  const unsubscribe = subscribeDriveUploadQueue(listener)
  enqueueDriveUploads(['/a', '/b'])
  const before = getDriveUploadQueue()
  report({ filePath: '/a', uploaded: 50, total: 100 })
  expect(listener).toHaveBeenCalledTimes(2)
  expect(getDriveUploadQueue()).not.toBe(before)
  expect(queued()).toEqual(['/a uploading', '/b pending'])
  // The size of `/b` is unknown, so it counts as the average, 100: 50 of 200 bytes are 25 percent.
  expect(summarizeDriveUploads(getDriveUploadQueue()).percent).toBe(25)
  unsubscribe()
  markDone('/a')
  expect(listener).toHaveBeenCalledTimes(2)
  expect(summarizeDriveUploads([]).percent).toBe(0)
})

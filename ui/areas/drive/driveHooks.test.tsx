/*
 * Runs the hook that refreshes the Drive's data and the one that reads the queue in a single
 * component, against the real upload queue. A spy on the query client counts the refreshes. The
 * two rounds of changes show that just a growing number of ended uploads causes one.
 */
import '../../gallery/fakeHost'
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act, type ReactNode } from 'react'
import { expect, test, vi } from 'vitest'
import { renderHook } from '../../testing/render'
import { useDriveUploadQueue, useFreshDrive } from './driveHooks'
import {
  clearDone,
  enqueueDriveUploads,
  markDone,
  markFailed,
  markUploading,
} from './work/uploadQueue'

function useBoth() {
  useFreshDrive()
  return useDriveUploadQueue()
}

test('shows what is left to upload, and has the Drive looked at again after each file', async () => {
  const queryClient = new QueryClient()
  const invalidate = vi.spyOn(queryClient, 'invalidateQueries')
  const queue = await renderHook(useBoth, ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  ))

  act(() => {
    enqueueDriveUploads(['failed', 'waiting', 'uploading', 'done'])
    markFailed('failed', 'settings.driveFailed')
    markUploading('uploading')
    markDone('done')
  })
  // Sorted by state and not in the order of queueing; the finished row is left out here but still
  // counts in the total.
  expect(queue.current.rows.map((row) => row.path)).toEqual(['uploading', 'waiting', 'failed'])
  expect(queue.current.summary).toMatchObject({ active: 2, done: 1, failed: 1, total: 4 })

  // Clearing takes the number of ended rows from 2 to 1, which refreshes nothing, and the next
  // finished upload takes it back to 2, which does. With the failed and the finished one from the
  // first round, that makes three calls.
  act(() => {
    clearDone()
    markDone('uploading')
  })
  expect(invalidate.mock.calls).toEqual(Array(3).fill([{ queryKey: ['drive'] }]))
})

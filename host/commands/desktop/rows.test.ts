import { access, statfs } from 'node:fs/promises'
import { Effect } from 'effect'
import { expect, test, vi } from 'vitest'
import type { Host } from '../room'
import { desktopRows } from './rows'

vi.mock('node:fs/promises', async (importOriginal) => {
  const real = await importOriginal<typeof import('node:fs/promises')>()
  return { ...real, access: vi.fn(real.access), statfs: vi.fn(real.statfs) }
})

test('whoever asks for a drive that does not answer is told so', async () => {
  vi.useFakeTimers()
  const ask = async (path: unknown) => (path === '/media/usb' ? new Promise(() => {}) : undefined)
  vi.mocked(access).mockImplementation(ask as typeof access)
  vi.mocked(statfs).mockImplementation(ask as typeof statfs)
  const quitting = new AbortController().signal
  const rows = desktopRows({ runForPage: Effect.runPromise, folders: {}, quitting } as Host)
  const answer = rows['fs:exists']('/media/usb').catch((error) => error._tag)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await Promise.race([answer, 'still waiting'])).toBe('SilentFolderError')
})

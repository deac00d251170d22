import { access, mkdtemp, rm, statfs } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { Effect } from 'effect'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { SaveDialog } from '../../shell/Shell'
import type { Host } from '../room'
import { desktopRows } from './rows'

vi.mock('node:fs/promises', async (importOriginal) => {
  const real = await importOriginal<typeof import('node:fs/promises')>()
  return { ...real, access: vi.fn(real.access), statfs: vi.fn(real.statfs) }
})

test('a file can be saved in a folder that is made only then', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'quorvane-save-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const saveDialog = async ({ defaultPath = '' }: SaveDialog) => {
    await access(dirname(defaultPath))
    return defaultPath
  }
  const quitting = new AbortController().signal
  const host = { runForPage: Effect.runPromise, folders: {}, desktop: { saveDialog }, quitting }
  const defaultPath = join(folder, 'editor-videos', 'Áo.mp4')
  const rows = desktopRows(host as unknown as Host)
  expect(await rows['dialog:save']({ title: '', defaultPath })).toBe(defaultPath)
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

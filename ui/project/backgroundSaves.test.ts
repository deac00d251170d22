import { toast } from 'sonner'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { i18n } from '../i18n/i18n'
import { forgetUnsaved, isAllSaved, saveInBackground, savePhase } from './backgroundSaves'
import { leaveQuestion, mayEndWork } from './mayEndWork'

/** What the disk holds, and what it answers while it takes nothing. */
const disk = new Map<string, string>()
let trouble: { name: string; reason?: string } | null = null

const save = (name: string, text: string) =>
  saveInBackground(name, async () => {
    if (trouble) throw Object.assign(new Error(), trouble)
    disk.set(name, text)
  })

/** What the user was told, in the order of events. */
const told: unknown[] = []

beforeEach(async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockReturnValue()
  await i18n.changeLanguage('en')
  disk.clear()
  trouble = null
  told.length = 0
  const tell = (title: unknown, data?: object) => {
    told.push([title, (data as { description?: string }).description])
    return ''
  }
  vi.spyOn(toast, 'error').mockImplementation(tell)
  vi.spyOn(toast, 'success').mockImplementation(tell)
})
afterEach(() => {
  forgetUnsaved()
  vi.useRealTimers()
})

test('the latest state of each thing is stored as soon as the disk takes it, and the user told once', async () => {
  trouble = { name: 'IoError', reason: 'ENOSPC' }
  save('pools', 'one clip')
  save('settings', 'loud')
  save('pools', 'two clips')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(told).toEqual([
    ['Your latest changes are not saved yet', expect.stringContaining('The drive is full.')],
  ])
  expect(savePhase.get()).toBe('settling')

  trouble = null
  await vi.advanceTimersByTimeAsync(60_000)
  expect(Object.fromEntries(disk)).toEqual({ pools: 'two clips', settings: 'loud' })
  expect(told.slice(1)).toEqual([['Everything is saved now', null]])
  expect(savePhase.get()).toBe('idle')
})

test.each([
  ['IoError', 'EROFS', 'write-protected'],
  ['IoError', 'ENOENT', 'folder is no longer where it was'],
  ['SilentFolderError', undefined, 'does not answer'],
  ['Error', undefined, 'keeps trying'],
])('%s %s is told in the words of the user', async (name, reason, words) => {
  trouble = { name, reason }
  save('pools', '')
  await vi.advanceTimersByTimeAsync(0)
  expect(told).toEqual([[expect.anything(), expect.stringContaining(words)]])
})

test('what belongs to a deleted project is given up', async () => {
  trouble = { name: 'InvalidInputError' }
  save('pools', '')
  await vi.advanceTimersByTimeAsync(0)
  expect([told, savePhase.get()]).toEqual([[], 'idle'])
})

test('before the project is closed it is tried once more, and the user asked only if that fails', async () => {
  trouble = { name: 'IoError', reason: 'EIO' }
  save('pools', 'clips')
  await vi.advanceTimersByTimeAsync(0)
  const mayEnd = mayEndWork('otherProject')
  await vi.advanceTimersByTimeAsync(0)
  expect(leaveQuestion.get()?.losses).toEqual(['saving.loss'])
  leaveQuestion.get()?.answer(false)
  expect(await mayEnd).toBe(false)

  trouble = null
  expect(await mayEndWork('signOut')).toBe(true)
  expect(disk.get('pools')).toBe('clips')
})

test('a disk that takes minutes holds nobody up', async () => {
  saveInBackground('pools', () => new Promise(() => {}))
  const saved = isAllSaved()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await saved).toBe(false)
})

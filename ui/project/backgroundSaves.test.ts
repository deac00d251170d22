/*
 * Exercises the queue of unsaved changes with a store that writes to a map, or throws what
 * `trouble` holds. On the fake clock the 5-second retries and the pauses in typing pass at once,
 * and toasts are recorded in `told`. The queue, the missing folders and the known moves belong to
 * the module and outlive a test, so what a test leaves waiting must be able to be saved once
 * `trouble` is gone.
 */
import { toast } from 'sonner'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Move } from '../../common/projects'
import { i18n } from '../i18n/i18n'
import {
  followUnsaved,
  forgetUnsaved,
  isAllSaved,
  missingFolders,
  saveInBackground,
  saveWhenQuiet,
  unsavedText,
} from './backgroundSaves'
import { leaveQuestion, mayEndWork } from './mayEndWork'

/** What each folder holds, and what it answers while it takes nothing. */
const disk = new Map<string, Record<string, string>>()
let trouble: { name: string; reason?: string } | null = null

const save = (name: string, text: string, projectDir = '/shop') =>
  saveInBackground({
    projectDir,
    name,
    text,
    // Folder and text come from the queue, not from the caller, so a moved project shows up on the
    // disk under its new paths.
    async store(dir, latest) {
      // The name and reason are what the queue tells failures apart by.
      if (trouble) throw Object.assign(new Error(), trouble)
      disk.set(dir, { ...disk.get(dir), [name]: latest })
    },
  })

/** What the user was told, in the order of events. */
const told: unknown[] = []

beforeEach(async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockReturnValue()
  await i18n.changeLanguage('en')
  disk.clear()
  const tell = (title: unknown, data?: object) => {
    told.push([title, (data as { description?: string }).description])
    return ''
  }
  vi.spyOn(toast, 'error').mockImplementation(tell)
  vi.spyOn(toast, 'success').mockImplementation(tell)
})
// Emptying the queue also resets the message it remembers; otherwise the same failure in the next
// test would go untold. That may record a success toast, so `told` is cleared afterwards.
afterEach(async () => {
  trouble = null
  await isAllSaved()
  told.length = 0
  vi.useRealTimers()
})

test('the latest state of each thing is stored as soon as the disk takes it, and the user told once', async () => {
  trouble = { name: 'IoError', reason: 'DISK_FULL' }
  save('pools', 'one clip')
  save('settings', 'loud')
  // Replaces the first state but keeps its place at the head of the queue, and only the head's
  // failure is told.
  save('pools', 'two clips')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(told).toEqual([
    [
      'Your latest changes in "shop" are not saved yet',
      expect.stringContaining('The drive is full.'),
    ],
  ])
  expect(unsavedText('/shop', 'pools')).toBe('two clips')

  trouble = null
  await vi.advanceTimersByTimeAsync(60_000)
  expect(disk.get('/shop')).toEqual({ pools: 'two clips', settings: 'loud' })
  // Success is told when the queue becomes empty, so two changes give one message.
  expect(told.slice(1)).toEqual([['Everything is saved now', null]])
  expect(unsavedText('/shop', 'pools')).toBeNull()
})

test('what changes with every key is stored after a pause, or before anything ends', async () => {
  const type = async (text: string, ms: number) => {
    saveWhenQuiet('/shop', 'name', () => save('name', text))
    await vi.advanceTimersByTimeAsync(ms)
    return disk.get('/shop')?.name
  }
  // Keys at 0, 700 and 1400 ms restart the 800 ms pause, so the first save comes at 2200 ms,
  // before the 3000 ms limit.
  expect(await type('S', 700)).toBeUndefined()
  expect(await type('Sh', 700)).toBeUndefined()
  expect(await type('Shoe', 800)).toBe('Shoe')
  expect(await type('Shoes', 0)).toBe('Shoe')
  expect(unsavedText('/shop', 'name')).toBe('Shoes')

  await type('Shoes!', 0)
  await isAllSaved()
  expect(disk.get('/shop')?.name).toBe('Shoes!')

  await type('Shoes?', 0)
  // Nothing is awaited before the check: a page that goes away gives no more time, so the store
  // has to be called within the event.
  dispatchEvent(new Event('pagehide'))
  expect(disk.get('/shop')?.name).toBe('Shoes?')
})

test('what changes for a minute without a pause is stored every few seconds', async () => {
  for (let key = 1; key <= 600; key++) {
    saveWhenQuiet('/shop', 'name', () => save('name', `${key}`))
    await vi.advanceTimersByTimeAsync(100)
    // The pause never runs out. The limit set by key 1 fires at 3000 ms and saves key 30, so up to
    // 29 keys are outstanding.
    const lost = key - Number(disk.get('/shop')?.name ?? 0)
    expect(lost).toBeLessThanOrEqual(30)
  }
})

test.each([
  ['IoError', 'NOT_WRITABLE', 'write-protected'],
  ['IoError', 'PROJECT_GONE', 'folder is no longer where it was'],
  ['SilentFolderError', undefined, 'does not answer'],
  ['Error', undefined, 'keeps trying'],
])('%s %s is told in the words of the user', async (name, reason, words) => {
  trouble = { name, reason }
  save('pools', '')
  await vi.advanceTimersByTimeAsync(0)
  expect(told).toEqual([[expect.anything(), expect.stringContaining(words)]])
})

test('what belongs to a deleted project is given up', async () => {
  trouble = { name: 'IoError', reason: 'PROJECT_GONE' }
  save('pools', '')
  await vi.advanceTimersByTimeAsync(0)
  // The next retry meets this error, which drops the change, no longer counts the folder as
  // missing and hides the toast without announcing success.
  trouble = { name: 'InvalidInputError' }
  await vi.advanceTimersByTimeAsync(60_000)
  expect([unsavedText('/shop', 'pools'), missingFolders.get()]).toEqual([null, []])
  expect(told).toHaveLength(1) // it isn't saved
})

test('a new project gets nothing that waits for the one that had its folder before', async () => {
  trouble = { name: 'IoError', reason: 'PROJECT_GONE' }
  save('pools', 'old')
  save('pools', 'other', '/café')
  await vi.advanceTimersByTimeAsync(0)
  // Only changes of this folder are dropped; the one for `/café` stays and goes out with the next
  // retry.
  forgetUnsaved('/shop')
  trouble = null
  await vi.advanceTimersByTimeAsync(60_000)
  expect([...disk]).toEqual([['/café', { pools: 'other' }]])
  expect(missingFolders.get()).toEqual([])
})

test('a folder that has gone is noted, and gets what waits for it where it is found', async () => {
  // One path inside the project and one outside, since only the first may be rewritten when the
  // folder moves.
  const clips = (folder: string) => JSON.stringify([`${folder}/a.mp4`, '/phone/b.mp4'])
  trouble = { name: 'IoError', reason: 'PROJECT_GONE' }
  save('clips', clips('/trip'), '/trip')
  save('clips', clips('/café'), '/café')
  await vi.advanceTimersByTimeAsync(0)
  expect(missingFolders.get()).toEqual(['/trip', '/café'])

  let find = (_: { moves: Move[] }) => {}
  const search = new Promise<{ moves: Move[] }>((resolve) => {
    find = resolve
  })
  const following = followUnsaved(search)
  // The retry at 5 seconds gets this error, but an attempt waits for the search before it judges
  // the result. By then the changes have been queued anew, so the old attempt no longer counts and
  // nothing is given up.
  trouble = { name: 'InvalidInputError' } // the project has its new folder, and the page doesn't know
  await vi.advanceTimersByTimeAsync(10_000)
  trouble = null
  find({ moves: [{ from: '/trip', to: '/old/trip' }] })
  await following
  expect(await isAllSaved()).toBe(true)
  // Known moves are kept, so a late save under the old path still lands in the new folder.
  save('title', clips('/trip'), '/trip') // by work that has not ended yet
  await vi.advanceTimersByTimeAsync(0)
  expect(Object.fromEntries(disk)).toEqual({
    '/old/trip': { clips: clips('/old/trip'), title: clips('/old/trip') },
    '/café': { clips: clips('/café') },
  })
})

test('the user is asked only where the page ends, and what can not be saved would be lost', async () => {
  trouble = { name: 'IoError', reason: 'NO_ANSWER' }
  save('pools', 'clips')
  await vi.advanceTimersByTimeAsync(0)
  expect(await mayEndWork('otherProject')).toBe(true)
  // Not awaited yet, as it stays pending until the question is answered below.
  const mayEnd = mayEndWork('update')
  await vi.advanceTimersByTimeAsync(0)
  expect(leaveQuestion.get()?.losses).toEqual(['saving.loss'])
  leaveQuestion.get()?.answer(false)
  expect(await mayEnd).toBe(false)

  trouble = null
  expect(await mayEndWork('update')).toBe(true)
  expect(disk.get('/shop')).toEqual({ pools: 'clips' })
})

test('what changes while all is being saved is waited for as well', async () => {
  const change = (text: string) =>
    saveInBackground({
      projectDir: '/shop',
      name: 'pools',
      text,
      store: () => new Promise((resolve) => setTimeout(resolve, 10)),
    })
  change('one clip')
  const saved = isAllSaved()
  await vi.advanceTimersByTimeAsync(5)
  // Comes at 5 ms, while the first state is still being stored until 10 ms. That attempt ends
  // well, but the queue isn't empty, so `isAllSaved` goes round again.
  change('two clips')
  await vi.advanceTimersByTimeAsync(100)
  expect(await saved).toBe(true)
})

test('a disk that takes minutes holds nobody up', async () => {
  let finish = () => {}
  const written = new Promise<void>((resolve) => {
    finish = resolve
  })
  saveInBackground({ projectDir: '/shop', name: 'pools', text: '', store: () => written })
  const saved = isAllSaved()
  await vi.advanceTimersByTimeAsync(60_000)
  // The answer comes after 5 seconds, although the store has not ended.
  expect(await saved).toBe(false)
  // Without this the cleanup would hang: its `isAllSaved` would wait for a time limit on a fake
  // clock that nobody moves.
  finish()
})

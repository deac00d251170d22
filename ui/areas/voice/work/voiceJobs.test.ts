import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { renderHook } from '../../../testing/render'
import {
  hasActiveVoiceJobsAnywhere,
  readVoiceJobs,
  removeVoiceJob,
  removeVoiceJobs,
  subscribeVoiceJobs,
  upsertVoiceJob,
  useHasActiveVoiceJobs,
  type VoiceJob,
} from './voiceJobs'

const KEY = 'quorvane:voice-jobs:'

const job = (id: string, more: Partial<VoiceJob> = {}): VoiceJob => {
  const now = new Date().toISOString()
  const base = { kind: 'clone', status: 'completed', charCount: 9 } as const
  return { id, ...base, createdAt: now, updatedAt: now, ...more }
}
const idsOf = (jobs: VoiceJob[]) => jobs.map(({ id }) => id)
const ids = (projectId = project) => idsOf(readVoiceJobs(projectId))
const numbered = (count: number) => Array.from({ length: count }, (_, index) => `j${index}`)

/** Each test has its own, for what was read stays in memory. */
let project: string
beforeEach(() => {
  localStorage.clear()
  project = crypto.randomUUID()
})

function countChanges(projectId = project) {
  const listener = vi.fn()
  onTestFinished(subscribeVoiceJobs(projectId, listener))
  return listener
}

test('a change keeps the other fields and the place, and only its project hears of it', () => {
  const [here, elsewhere] = [countChanges(), countChanges('other')]
  const announced: string[] = []
  addEventListener('quorvane:voice-jobs-changed', (event) =>
    announced.push((event as CustomEvent).detail.projectId),
  )
  upsertVoiceJob(project, job('a', { text: 'xin chào' }))
  upsertVoiceJob(project, job('b'))
  const before = readVoiceJobs(project)
  expect(readVoiceJobs(project)).toBe(before) // or screens draw for ever
  upsertVoiceJob(project, { id: 'a', localPath: '/a.wav' })
  expect(readVoiceJobs(project)).toMatchObject([
    { id: 'b' },
    { text: 'xin chào', localPath: '/a.wav' },
  ])
  expect([here.mock.calls.length, elsewhere.mock.calls.length]).toEqual([3, 0])
  expect(announced).toEqual([project, project, project])
})

test('what comes late brings back no deleted job, and adds no half of one', () => {
  for (const id of ['a', 'b', 'c']) upsertVoiceJob(project, job(id))
  removeVoiceJob(project, 'a')
  removeVoiceJobs(project, new Set(['b']))
  const changes = countChanges()
  upsertVoiceJob(project, job('a'))
  upsertVoiceJob(project, job('b'))
  upsertVoiceJob(project, { id: 'unknown', localPath: '/d.wav' })
  removeVoiceJobs(project, new Set())
  expect(ids()).toEqual(['c'])
  expect(changes).not.toHaveBeenCalled()
})

test('the latest 100 jobs are kept, and the latest 300 deletions', () => {
  for (const id of numbered(101)) upsertVoiceJob(project, job(id))
  expect([ids().length, ids()[0], ids()[99]]).toEqual([100, 'j100', 'j1'])
  removeVoiceJobs(project, new Set(numbered(300)))
  removeVoiceJob(project, 'last')
  for (const id of ['last', 'j0', 'j298', 'j299']) upsertVoiceJob(project, job(id))
  expect(ids()).toEqual(['j299'])
})

test.each([
  ['{"id":', []],
  ['{"id":"a"}', []],
  [
    JSON.stringify([null, job('a'), { ...job('b'), status: 'lost' }, { ...job('c'), id: 3 }]),
    ['a'],
  ],
])('of what is stored as %s the sound jobs are read', (stored, expected) => {
  localStorage.setItem(KEY + project, stored)
  expect(ids()).toEqual(expected)
})

test('a damaged field of a stored job takes nothing else with it', () => {
  const stored = { ...job('a', { localPath: '/a.wav' }), pinned: true }
  localStorage.setItem(KEY + project, JSON.stringify([{ ...stored, text: {}, section: 'coda' }]))
  expect(readVoiceJobs(project)).toEqual([stored])
})

test('a full storage loses no job before the application ends', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const storage = localStorage
  const setItem = () => {
    throw new DOMException('full', 'QuotaExceededError')
  }
  const getItem = (key: string) => storage.getItem(key)
  vi.stubGlobal('localStorage', { ...storage, getItem, setItem })
  upsertVoiceJob(project, job('a'))
  upsertVoiceJob(project, job('b', { status: 'queued' }))
  removeVoiceJob(project, 'a')
  upsertVoiceJob(project, job('a'))
  expect([ids(), hasActiveVoiceJobsAnywhere()]).toEqual([['b'], true])

  vi.stubGlobal('localStorage', storage)
  upsertVoiceJob(project, job('c'))
  expect(idsOf(JSON.parse(localStorage.getItem(KEY + project) ?? ''))).toEqual(['c', 'b'])
})

test('a voice that nobody asks the service for, as its project is closed, keeps nothing waiting', async () => {
  const isActive = await renderHook(() => useHasActiveVoiceJobs(project))
  const states = () => [isActive.current, hasActiveVoiceJobsAnywhere()]
  localStorage.setItem(`quorvane:voice-jobs-deleted:${project}`, JSON.stringify([job('x')]))
  const old = new Date(Date.now() - 61_000).toISOString()
  upsertVoiceJob(project, job('done'))
  expect(states()).toEqual([false, false])
  upsertVoiceJob(project, job('a', { status: 'queued', updatedAt: old }))
  await expect.poll(states).toEqual([true, false])
  upsertVoiceJob(project, { id: 'a', status: 'processing', polledAt: new Date().toISOString() })
  expect(states()).toEqual([true, true])
})

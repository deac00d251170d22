/*
 * Follows a project's list of voice jobs from changes in memory to the drafts that the host keeps,
 * and back. Most tests load a project, change its list through voiceJobs, wait for the saves, and
 * open the same folder under a new id, so that what they then read can't come from memory. Older
 * lists, in the browser or in the draft voice-jobs, are put there by hand to see how they are
 * joined with the draft voices. The host can also refuse a save, or lose files.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { isAllSaved } from '../../../project/backgroundSaves'
import { renderHook } from '../../../testing/render'
import { stubVoiceHost } from '../../../testing/voiceHost'
import { areVoicesSaved, hideMissingVoices, loadKeptVoices } from './keptVoices'
import type { VoiceJob } from './voiceJob'
import {
  hasActiveVoiceJobsAnywhere,
  readVoiceJobs,
  removeVoiceJob,
  removeVoiceJobs,
  subscribeVoiceJobs,
  upsertVoiceJob,
  useHasActiveVoiceJobs,
} from './voiceJobs'

/**
 * Whole enough to pass the check in upsertVoiceJob, which adds a job it doesn't know only if no
 * required field is missing.
 */
const job = (id: string, more: Partial<VoiceJob> = {}): VoiceJob => {
  const now = new Date().toISOString()
  const base = { kind: 'clone', status: 'completed', charCount: 9 } as const
  return { id, ...base, createdAt: now, updatedAt: now, ...more }
}
const ids = (projectId = project) => readVoiceJobs(projectId).map(({ id }) => id)

let host: ReturnType<typeof stubVoiceHost>
/** Each test has its own, for what was read stays in memory. */
let project: string
beforeEach(() => {
  localStorage.clear()
  host = stubVoiceHost()
  project = crypto.randomUUID()
})

/**
 * The folder is the same for each id, which is how another id finds the same drafts.
 */
const load = (id = project) => loadKeptVoices({ id, dir: '/shop' })

/** The same project in a browser that knows nothing of it. */
async function loadElsewhere() {
  // Without this wait, the new id could read drafts that lack the latest changes.
  await isAllSaved()
  project = crypto.randomUUID()
  await load()
}

function countChanges(projectId = project) {
  const listener = vi.fn()
  onTestFinished(subscribeVoiceJobs(projectId, listener))
  return listener
}

test('a change keeps the other fields and the place, and only its project hears of it', () => {
  const [here, elsewhere] = [countChanges(), countChanges('other')]
  upsertVoiceJob(project, job('a', { text: 'xin chào' }))
  upsertVoiceJob(project, job('b'))
  const before = readVoiceJobs(project)
  expect(readVoiceJobs(project)).toBe(before) // or screens draw for ever
  upsertVoiceJob(project, { id: 'a', localPath: '/a.wav' })
  expect(readVoiceJobs(project)).toMatchObject([
    { id: 'b' },
    { text: 'xin chào', localPath: '/a.wav' },
  ])
  // Two jobs added and one changed make three calls; reading makes none.
  expect([here.mock.calls.length, elsewhere.mock.calls.length]).toEqual([3, 0])
})

test('what comes late brings back no deleted job, and adds no half of one', async () => {
  await load()
  for (const id of ['a', 'b', 'c']) upsertVoiceJob(project, job(id))
  removeVoiceJob(project, 'a')
  removeVoiceJobs(project, new Set(['b']))
  await loadElsewhere()
  // Both ids are still refused after the reload, so the deletions were saved along with the jobs.
  // The unknown job is dropped for another reason: with only an id and a path it fails the check.
  upsertVoiceJob(project, job('a'))
  upsertVoiceJob(project, job('b'))
  upsertVoiceJob(project, { id: 'unknown', localPath: '/d.wav' })
  removeVoiceJobs(project, new Set())
  expect(ids()).toEqual(['c'])
})

test('a project keeps all its voices, wherever it is opened', async () => {
  await load()
  // More than the hundred that earlier versions kept. Each job goes before the others, so j149
  // ends up first and j0 last.
  for (let index = 0; index < 150; index++) {
    upsertVoiceJob(project, job(`j${index}`, { localPath: `D:\\shop\\voices\\j${index}.wav` }))
  }
  await loadElsewhere()
  expect([ids().length, ids()[0], ids()[149]]).toEqual([150, 'j149', 'j0'])
  // Only the file name of the stored Windows path counts; the folder is that of the project as it
  // is opened now.
  expect(readVoiceJobs(project)[0]?.localPath).toBe('/shop/voices/j149.wav')
})

test('a recording is looked for in the project, unless the user has brought it in this run', async () => {
  await load()
  const path = 'D:\\own\\Lan.wav'
  const placeOf = () => readVoiceJobs(project)[0]?.recording?.path
  upsertVoiceJob(project, job('a', { recording: { path, text: '' } }))
  // Loading again under the same id must not replace the path that is in memory.
  await load()
  expect(placeOf()).toBe(path)
  await loadElsewhere()
  expect(placeOf()).toBe('/shop/voices/samples/Lan.wav')
})

test('no more is saved than what the service could not tell again', async () => {
  await load()
  upsertVoiceJob(project, job('a'))
  await isAllSaved()
  const saves = host.requests('draft:save').length
  // The time of the last poll alone is no reason to save.
  upsertVoiceJob(project, { id: 'a', polledAt: new Date().toISOString() })
  await isAllSaved()
  expect(host.requests('draft:save')).toHaveLength(saves)
})

test('voices of earlier versions stay where they are, and are in the list at each start', async () => {
  const keep = (name: string, value: unknown) =>
    localStorage.setItem(`quorvane:${name}:${project}`, JSON.stringify(value))
  const [late, early] = ['2020-02-02', '2020-01-01']
  // The field pinned is unknown to this version, but must outlast the reading.
  const stored = { ...job('kept', { createdAt: early, localPath: '/a.wav' }), pinned: true }
  const half = job('half', { createdAt: early, updatedAt: early, status: 'queued' })
  // The null and the job with the status 'lost' don't fit the form and are left out, without
  // costing the list its other entries.
  const inBrowser = [null, { ...job('b'), status: 'lost' }, stored, { ...half, text: {} }]
  keep('voice-jobs', inBrowser)
  // The browser's deletions take away 'gone', but not 'moved', which the draft voices already
  // holds.
  keep('voice-jobs-deleted', ['gone', 'moved'])
  const underWay = [job('new', { createdAt: late }), { ...half, updatedAt: late }, job('gone')]
  host.drafts.set('voice-jobs', JSON.stringify(underWay))
  // An earlier version has looked for its file elsewhere.
  const moved = job('moved', { createdAt: '2019', localPath: '/shop/voices/voice_moved.wav' })
  host.drafts.set('voices', JSON.stringify({ jobs: [moved] }))
  const before = [{ ...localStorage }, host.drafts.get('voice-jobs')]
  await load()
  expect(readVoiceJobs(project)).toMatchObject([
    { id: 'new' },
    { id: 'half', updatedAt: late },
    { id: 'kept', pinned: true },
    { id: 'moved' },
  ])
  removeVoiceJob(project, 'kept')
  await isAllSaved()
  // Neither loading nor deleting writes to the older places; the deletion of 'kept' is noted in
  // the draft voices only.
  expect([{ ...localStorage }, host.drafts.get('voice-jobs')]).toEqual(before)

  // Meanwhile the earlier version has had another one made.
  project = crypto.randomUUID()
  keep('voice-jobs', [job('there', { createdAt: '2021' }), ...inBrowser])
  await load()
  // 'kept' is still in the browser's list, but its noted deletion holds. The order is that of
  // createdAt, compared as text: '2021' comes before '2020-02-02'.
  expect(ids()).toEqual(['there', 'new', 'half', 'moved'])
})

test('voices of two computers come together', async () => {
  await load()
  upsertVoiceJob(project, job('first'))
  await isAllSaved()
  const first = host.drafts.get('voices') ?? ''
  await loadElsewhere()
  removeVoiceJob(project, 'first')
  upsertVoiceJob(project, job('theirs'))
  await isAllSaved()
  const theirs = host.drafts.get('voices') ?? ''

  // Goes back to the draft from before the other computer's changes, opens it, and then puts
  // theirs in its place, so that this list is out of date when it is saved.
  host.drafts.set('voices', first)
  await loadElsewhere()
  host.drafts.set('voices', theirs)
  host.refuseSave({ name: 'ChangedElsewhereError', reason: 'voices' })
  upsertVoiceJob(project, job('ours', { createdAt: '2999' }))
  // The refused save makes the list take in theirs, which happens later, hence the poll. 'first'
  // goes, because a deletion on either side counts.
  await expect.poll(() => ids()).toEqual(['ours', 'theirs'])
  await loadElsewhere()
  expect(ids()).toEqual(['ours', 'theirs'])
})

// One list names a version that this code doesn't know, the other breaks off in the middle.
test.each(['{"version":99,"jobs":[]}', '{"jobs":[{"id"'])(
  'a list that can not be read is not replaced: %s',
  async (theirs) => {
    await load()
    const refuse = () => host.refuseSave({ name: 'ChangedElsewhereError', reason: 'voices' })
    host.drafts.set('voices', theirs)
    refuse()
    upsertVoiceJob(project, job('ours'))
    refuse()
    expect(await areVoicesSaved('/shop')).toBe(false)
    // Neither side may be lost: our job stays in memory, and their text stays at the host as it
    // was.
    expect([ids(), host.drafts.get('voices')]).toEqual([['ours'], theirs])
    await isAllSaved() // now that the host takes it
  },
)

test('a voice whose file is away is shown again when that is back, and its drive may be away', async () => {
  await load()
  const localPath = '/shop/voices/a.wav'
  upsertVoiceJob(project, job('a', { localPath }))
  const look = () => hideMissingVoices({ id: project, dir: '/shop' })
  // Now the project's folder is gone as well, as when a drive is unplugged. That says nothing
  // about the single file, so the voice stays in the list.
  host.files.clear()
  await look()
  expect(ids()).toEqual(['a'])
  host.files.add('/shop')
  await look()
  expect(ids()).toEqual([])
  host.files.add(localPath)
  await look()
  expect(ids()).toEqual(['a'])
})

test('a voice that nobody asks the service for, as its project is closed, keeps nothing waiting', async () => {
  const isActive = await renderHook(() => useHasActiveVoiceJobs(project))
  const states = () => [isActive.current, hasActiveVoiceJobsAnywhere()]
  // One second past the 60 for which a job counts as watched. Without polledAt, updatedAt decides.
  const old = new Date(Date.now() - 61_000).toISOString()
  upsertVoiceJob(project, job('done'))
  expect(states()).toEqual([false, false])
  upsertVoiceJob(project, job('a', { status: 'queued', updatedAt: old }))
  await expect.poll(states).toEqual([true, false])
  // updatedAt is still the old one; the fresh polledAt goes before it, and the application waits
  // for the job again.
  upsertVoiceJob(project, { id: 'a', status: 'processing', polledAt: new Date().toISOString() })
  expect(states()).toEqual([true, true])
})

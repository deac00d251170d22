/*
 * Drives the posting queue from start to end under fake time. A test opens a project's work, fills
 * account drafts, starts them and compares the uploads that began with the rows, drafts and plan
 * that remain. The state shared by both sides is `host`: its `post` function decides how an upload
 * ends, `started` records the uploads, and its jobs, plan and drafts outlive `stop()`, so opening
 * again on the same `host` acts as a restart. Faults are therefore put on `host` before the step
 * that should meet them, and a project's work is stopped before that project is opened again.
 */
import { createAtom } from '@xstate/store-react'
import { toast } from 'sonner'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { failure } from '../../../gallery/fakeTasks'
import {
  account,
  at,
  inDraft,
  MINUTE_MS,
  nameOf,
  type Opened,
  openAndPost,
  openWork,
  paths,
  rowsOf,
  type Shop,
  settings,
  startShop,
  until,
} from '../../../testing/tiktokWork'
import { heldFiles } from './heldFiles'
import { isPutOff, setPutOff } from './putOff'
import { listProfiles, removeProfile, updateProfile, upsertProfile } from './tiktokProfiles'
import { handVideosOn, tiktokWork } from './tiktokWork'

/**
 * Replaced before each test, so faults and stored jobs do not carry over. The helpers below read
 * the variable when they are called, not when they are defined, and so get the current one.
 */
let host: Shop
beforeEach(() => {
  host = startShop()
})

/**
 * A second call within one test opens what the first one left stored, which is how the restart
 * cases work.
 */
const open = () => openWork(host)
/**
 * The record gives the number of videos by account: { A: 3, B: 1 } stands for A1, A2, A3 and B1.
 */
const openAndStart = (videos: Record<string, number>) => openAndPost(host, videos)

/**
 * Follows the order in which uploads began, retries included. A job without a schedule gives null,
 * so it still holds its place in the comparison.
 */
const times = () =>
  host.started.map(({ settings: { whenToPost } }) =>
    whenToPost.kind === 'schedule' ? new Date(whenToPost.dateISO) : null,
  )

// An account gets 20 videos a day here, so of 25 the first 20 go out on 5 March and A21 to A25 are
// planned for the 6th.
test('what an account may not post today goes out on the next days by itself, as it was asked', async () => {
  const { actions, get, done } = await open()
  await actions.addVideos('A', paths('A', 25))
  actions.setSettings('A', settings(at(18), { whoCanWatch: 'only_you' }))
  actions.setCaption('A', '{index}: {filename}')
  await actions.start()
  // Read before `done()`: the plan is already complete when `start()` returns and does not depend
  // on the uploads ending.
  expect(host.plan.map(({ day }) => day)).toEqual(Array(5).fill('2026-03-06'))
  await done()
  // Minutes run past 60 and roll over into hours: index 19 is 285 minutes after 18:00, which is
  // 22:45.
  const fromSix = (count: number, day: number) =>
    Array.from({ length: count }, (_, index) => at(18, index * 15, day))
  expect(times()).toEqual(fromSix(20, 5))

  // Changes the draft after the start. The five planned videos must still use 18:00 and
  // `only_you`, the choices that were stored with them, and not this later form.
  actions.setSettings('A', settings(at(20)))
  // Setting the clock fires no timers, so a timer set for midnight would still have its hours to
  // run. The new day has to be noticed from the clock within the minute that follows.
  vi.setSystemTime(at(0, 5, 6)) // the computer has slept
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  await done()
  expect(times().slice(20)).toEqual(fromSix(5, 6))
  // The index counts through the whole start and does not begin again on the second day: the last
  // caption says 25, not 5.
  expect(host.started.at(-1)).toMatchObject({
    caption: '25: A25.mp4',
    settings: { whoCanWatch: 'only_you' },
  })
  expect([host.plan, get().rows.length]).toEqual([[], 25])
})

test('a plan leaves the days to another project that the account is full on', async () => {
  const entry = {
    projectId: 'other',
    profileId: 'A',
    day: '2026-03-06',
    createdAt: 0,
    videoPath: '',
    videoName: '',
    caption: '',
    settings: settings(at(18)),
  }
  // Twenty entries of another project fill account A on 6 March. Of the 22 videos here 20 fit
  // today, and the other two must skip the full day and land on the 7th.
  host.plan = Array.from({ length: 20 }, (_, id) => ({ ...entry, id: `${id}` }))
  host.otherProjects = [{ id: 'other' }]
  const { get } = await openAndStart({ A: 22 })
  expect(get().plan.map(({ day }) => day)).toEqual(['2026-03-07', '2026-03-07'])
})

test('accounts take turns', async () => {
  const { done, news } = await openAndStart({ A: 3, B: 3 })
  await done()
  expect(host.started.map(nameOf)).toEqual(['A1', 'B1', 'A2', 'B2', 'A3', 'B3'])
  // One closing message covers both accounts, 3 + 3 = 6 videos.
  expect(news?.get()).toEqual({ text: expect.stringContaining('6'), hasFailed: false })
})

test('an account that TikTok limits waits alone, ever longer, until it may post again', async () => {
  // Pins the random share of the pauses near its upper end, so that rounding up to whole seconds
  // gives the same figures on each run.
  vi.spyOn(Math, 'random').mockReturnValue(0.999)
  const startedAt: number[] = []
  host.post = async ({ profileId }) => {
    if (profileId !== 'A') return
    startedAt.push(Date.now())
    // The start is recorded before this check, so attempts one to four fail and the fifth
    // succeeds. That leaves four pauses to measure.
    if (startedAt.length < 5) throw failure('TikTokRateLimited')
  }
  const work = await openAndStart({ A: 2, B: 2 })
  // The run is held only once B has nothing left to post: the limit on A stops neither B1 nor B2.
  // A2 carries no error because it was not tried.
  await until(() => expect(work.get().run.kind).toBe('held'))
  expect(rowsOf(work).sort()).toEqual([
    ...['A1 queued TikTokRateLimited', 'A2 queued', 'B1 completed', 'B2 completed'],
  ])
  await vi.advanceTimersByTimeAsync(10 * MINUTE_MS)
  // Subtracts from starts two to five the one before each, which gives 30, 60, 120 and 240
  // seconds: the pause doubles with each failure in a row.
  const pauses = startedAt.slice(1, 5).map((time, index) => time - (startedAt[index] ?? 0))
  expect(pauses.map((pause) => Math.ceil(pause / 1000))).toEqual([30, 60, 120, 240])
  expect(rowsOf(work).every((row) => row.endsWith('completed'))).toBe(true)
  // Four pauses in a row still tell the user only once.
  expect(host.notices).toEqual([expect.stringContaining('@shop_A')])
})

test('an account that is signed out keeps its videos in the queue until it is signed in', async () => {
  host.post = async ({ profileId }) => {
    if (profileId === 'A') throw failure('TikTokLoginExpired')
  }
  const work = await openAndStart({ A: 3, B: 2 })
  await until(() => expect(work.get().run).toEqual({ kind: 'held' }))
  // A1 alone meets the expired login. A2 and A3 are spared the attempt and stay queued without an
  // error.
  expect(rowsOf(work).sort()).toEqual([
    ...['A1 queued TikTokLoginExpired', 'A2 queued', 'A3 queued', 'B1 completed', 'B2 completed'],
  ])
  expect(host.notices).toEqual([expect.stringContaining('shop_A')])
  // The failed upload itself marks the account as expired, and setting it back to `ok` is what
  // releases the videos further down.
  expect(listProfiles().map(({ loginStatus }) => loginStatus)).toEqual(['expired', 'ok'])
  // `until` is null because no point in time ends this wait, only a new sign-in. The phase stays
  // `settling` while videos are still held.
  expect([work.phase.get(), work.get().waits]).toMatchObject([
    'settling',
    [{ profileId: 'A', code: 'TikTokLoginExpired', until: null }],
  ])

  // The upload has to work before the status changes, since the change sets the queue going and A1
  // would otherwise fail again.
  host.post = async () => {}
  updateProfile('A', { loginStatus: 'ok' })
  await work.done()
  expect(host.started.map(nameOf)).toEqual(['A1', 'B1', 'B2', 'A1', 'A2', 'A3'])
})

test('without a connection all wait, and go on as soon as it is back', async () => {
  host.post = async () => {
    if (host.isOnline) return
    throw failure('TikTokUploadFailed')
  }
  // Set before the start, so that the very first upload already fails for want of a connection.
  host.isOnline = false
  const work = await openAndStart({ A: 2, B: 1 })
  await until(() => expect(work.get().run.kind).toBe('held'))
  await vi.advanceTimersByTimeAsync(30_000)
  // One failure is enough to hold both accounts, so B1 is not tried, and a gap of half a minute is
  // too short to bother the user with.
  expect([host.started.length, host.notices]).toEqual([1, []])
  // The upload reported `TikTokUploadFailed`, but with no connection the wait becomes
  // `TikTokOffline`. A null `profileId` means that it holds for all accounts.
  expect(work.get().waits).toMatchObject([{ profileId: null, code: 'TikTokOffline' }])
  await vi.advanceTimersByTimeAsync(60 * MINUTE_MS)
  // Over an hour the tries stay below 12 and the notice is given once, so the attempts are spaced
  // out and not repeated at a steady short pace.
  expect([host.started.length < 12, host.notices.length]).toEqual([true, 1])

  host.started = []
  host.isOnline = true
  // Six seconds are enough to notice the connection, so going on does not depend on the long pause
  // that has built up by now.
  await vi.advanceTimersByTimeAsync(6000)
  await work.done()
  expect(host.started.map(nameOf).sort()).toEqual(['A1', 'A2', 'B1'])
})

test('a page that has changed costs two uploads, and the videos go out after the update', async () => {
  const failed = vi.fn().mockRejectedValue(failure('TikTokPageChanged'))
  host.post = failed
  const work = await openAndStart({ A: 20, B: 20, C: 20 })
  await until(() => expect(work.get().run.kind).toBe('held'))
  // The same failure on two different accounts is taken as a change of the page itself. The wait
  // then applies to all, and no third upload is spent on it.
  expect(host.started.map(nameOf)).toEqual(['A1', 'B1'])
  expect(work.get().waits).toMatchObject([{ profileId: null, code: 'TikTokPageChanged' }])
  work.stop()

  host.post = async () => {}
  host.started = []
  const updated = await open()
  await updated.done()
  expect(host.started).toHaveLength(40)
  // A1 and B1, which failed before, step behind those not yet tried, so the turns begin with A2
  // and B2.
  expect(host.started.slice(0, 4).map(nameOf)).toEqual(['A2', 'B2', 'A3', 'B3'])
})

test.each([
  { how: 'each morning', days: [6, 7, 8, 9, 10, 11, 12, 13, 14] },
  { how: 'nine days later', days: [14] },
])('what waits for an update goes out after it, with the project opened $how', async ({ days }) => {
  host.post = vi.fn().mockRejectedValue(failure('TikTokPageChanged'))
  let work = await openAndStart({ A: 50 })
  const isHeld = () => until(() => expect(work.get().run.kind).toBe('held'))
  // Each pass stands for a project that is closed while held and opened at nine on another day.
  for (const day of days) {
    await isHeld()
    work.stop()
    vi.setSystemTime(at(9, 0, day))
    work = await open()
  }
  await isHeld()
  // The first session needs two failed uploads to be sure, and each opening after it tries just
  // one: 2 + 9 = 11 or 2 + 1 = 3. The notice is not repeated on any of the days.
  expect([host.started.length, host.notices.length]).toEqual([2 + days.length, 1])
  expect(work.phase.get()).toBe('settling')
  // Videos held for an update stay queued even after nine days. An ordinary queue of that age goes
  // back to its draft, as a test further down shows.
  expect(work.get().rows.every(({ status }) => status === 'queued')).toBe(true)
  work.stop()

  host.post = async () => {}
  host.started = []
  work = await open()
  // 50 videos at 20 a day need three days, 20 + 20 + 10. Each pass lets the current day finish,
  // beginning with the 14th, and then moves to the next morning.
  for (const day of [15, 16, 17]) {
    await work.done()
    vi.setSystemTime(at(9, 0, day))
    await vi.advanceTimersByTimeAsync(MINUTE_MS)
  }
  expect(host.started).toHaveLength(50)
})

test('where all wait, the user asks once for another try, also with a single account', async () => {
  host.post = vi.fn().mockRejectedValue(failure('TikTokPageChanged'))
  const work = await openAndStart({ A: 3 })
  await until(() => expect(work.get().run.kind).toBe('held'))
  host.post = async () => {}
  // Null addresses the wait that holds for all, whose `profileId` is null too. One call releases
  // the three videos: two failed uploads and three good ones make five.
  work.actions.tryAgain(null)
  await work.done()
  expect(host.started).toHaveLength(5)
})

test.each([
  {
    name: 'one video',
    // A1 fails while A2 and A3 pass on the same account, so the fault is laid on the video and it
    // ends as failed.
    isFaulty: (name: string) => name === 'A1',
    ends: ['A1 failed VideoNotTaken'],
  },
  {
    name: 'one account',
    // A1 and A2 both fail while B passes, so the account is held and not the whole queue. A3 is
    // not tried at all.
    isFaulty: (name: string) => name.startsWith('A'),
    ends: ['A1 queued TikTokPageChanged', 'A2 queued TikTokPageChanged', 'A3 queued'],
  },
])('a part of the page that is missing for $name keeps nobody else', async ({ isFaulty, ends }) => {
  host.post = async (job) => {
    if (isFaulty(nameOf(job))) throw failure('TikTokPageChanged')
  }
  const work = await openAndStart({ A: 3, B: 3 })
  // Covers both endings: with one bad video the run finishes, with a bad account it is held.
  await until(() => expect(work.get().run.kind).not.toBe('posting'))
  const others = rowsOf(work).filter((row) => !row.endsWith('completed'))
  expect(others.sort()).toEqual(ends)
})

test('what an account waits for in one project is known in the next', async () => {
  host.post = () => Promise.reject(failure('TikTokPersonNeeded'))
  const before = await openAndStart({ A: 1 })
  await until(() => expect(before.get().run.kind).toBe('held'))
  before.stop()
  // Has to come before the next line, because it stores the project that was current until now.
  host.otherProjects = [host.project]
  host.project = { id: 'next', dir: '/next' }
  const work = await openAndStart({ A: 2 })
  await until(() => expect(work.get().run.kind).toBe('held'))
  // The wait belongs to the account and not to the project. The second project therefore tries
  // once quietly, gives no second notice, and is held after that single upload.
  expect(host.started.map(({ isQuiet }) => isQuiet)).toEqual([false, true])
  expect(host.notices).toHaveLength(1)
})

test('a video for which TikTok always wants a person keeps no other of its account', async () => {
  host.post = async (job) => {
    if (nameOf(job) === 'A1') throw failure('TikTokPersonNeeded')
  }
  const work = await openAndStart({ A: 3 })
  // Half an hour leaves room for the waits of the account. A1 remains queued, but the account goes
  // on with A2 and A3 instead of trying only A1.
  await vi.advanceTimersByTimeAsync(30 * MINUTE_MS)
  expect(rowsOf(work)).toEqual([
    ...['A1 queued TikTokPersonNeeded', 'A3 completed', 'A2 completed'],
  ])
})

test('a puzzle that nobody solves brings no window forward again, until the user asks', async () => {
  host.post = async () => {
    throw failure('TikTokPersonNeeded')
  }
  const work = await openAndStart({ A: 2 })
  await vi.advanceTimersByTimeAsync(6 * MINUTE_MS)
  // Six minutes have brought one quiet retry. A request by the user makes the next attempt a loud
  // one again, for that attempt only.
  work.actions.tryAgain('A')
  await until(() => expect(host.started.at(-1)?.isQuiet).toBe(false))
  await until(() => expect(work.get().run.kind).toBe('held'))
  expect(host.notices).toHaveLength(1)
  work.stop()
  await open()
  await until(() => expect(host.started).toHaveLength(4))
  // In order: the first try, the retry by itself, the one the user asked for, and the one after
  // opening again. Only the first and third may bring a window forward.
  expect(host.started.map(({ isQuiet }) => isQuiet)).toEqual([false, true, false, true])
})

test.each([
  { phase: 'post_clicked', row: 'A1 failed InterruptedAfterPost', again: [] },
  { phase: 'completed', row: 'A1 completed', again: [] },
  { phase: undefined, row: 'A1 completed', again: ['A1'] },
] as const)('a job that outlives its page and ends as $phase', async ({ phase, row, again }) => {
  // The upload never settles, so the page can be stopped while the host still works on the job.
  host.post = () => new Promise(() => {})
  const before = await openAndStart({ A: 1, B: 1 })
  await until(() => expect(host.started).toHaveLength(1))
  before.stop()
  host.post = async () => {}
  // Takes the job out and empties the record, so that later checks see only what is started after
  // the reopening.
  const [job] = host.started.splice(0)
  host.active = [job?.jobId ?? '']
  // The first question about the old jobs fails. This must not be read as "nothing is running", or
  // A1 could be uploaded twice.
  const answer = vi.fn().mockRejectedValueOnce(new Error('The disk is busy.'))
  // Reads `host` on each call, so the changes to `active` and `ledger` below show up in later
  // answers.
  answer.mockImplementation(() => ({ active: host.active, ledger: host.ledger }))
  host.answers['tiktok:upload_job_states'] = answer

  const work = await open()
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  // While the old upload may still be running, not even B1 begins.
  expect(host.started).toEqual([])
  // A ledger entry tells how far the job came. After `post_clicked` the video may be public, so it
  // fails and is not repeated; without an entry nothing was posted, and A1 goes out again.
  if (phase && job) host.ledger[job.jobId] = { phase, postUrl: null, updatedAt: 0 }
  host.active = []
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  expect(rowsOf(work).sort()).toEqual([row, 'B1 completed'])
  expect(host.started.map(nameOf)).toEqual([...again, 'B1'])
})

test.each([
  { isClicked: false, row: [], draft: ['A1', 'A2'] },
  { isClicked: true, row: ['A1 failed InterruptedAfterPost'], draft: ['A2'] },
])('cancelling all, with Post pressed: $isClicked', async ({ isClicked, row, draft }) => {
  let abort = () => {}
  host.post = ({ jobId }) =>
    new Promise((_, reject) => {
      // Once the click is noted, an abort can no longer prove that nothing was posted. A1 then
      // stays as a failed row, while without the click it returns to the draft with A2.
      if (isClicked) host.noteClick(jobId)
      abort = () => reject(failure('TikTokAborted'))
    })
  // Calls `abort` through a function, because the variable gets a new value whenever an upload
  // begins.
  host.answers['tiktok:upload_cancel'] = () => abort()
  const work = await openAndStart({ A: 2 })
  await until(() => expect(host.started).toHaveLength(1))
  work.actions.cancelAll()
  await work.done()
  await until(() => expect([rowsOf(work), inDraft(work, 'A')]).toEqual([row, draft]))
})

test('cancelling all means the videos of a planned day, too, that wait by now', async () => {
  host.post = vi.fn().mockRejectedValue(failure('TikTokPageChanged'))
  // 42 videos make 20 for today, 20 for the 6th and 2 for the 7th. After the change of day the
  // first 40 wait in the queue, and only these are cancelled.
  const work = await openAndStart({ A: 42 })
  vi.setSystemTime(at(9, 0, 6))
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  await until(() => expect(work.get().run.kind).toBe('held'))
  work.actions.cancelAll()
  await until(() => expect(inDraft(work, 'A')).toHaveLength(40))
  expect(rowsOf(work)).toEqual(['A41 scheduled', 'A42 scheduled'])
})

test('cancelling a day leaves what has begun since the user was asked', async () => {
  let finish = () => {}
  host.post = () =>
    new Promise((resolve) => {
      finish = resolve
    })
  const work = await openAndStart({ A: 2 })
  await until(() => expect(host.started).toHaveLength(1))
  // Both ids are passed, yet A1 is already uploading. It is left to finish, and only A2 returns to
  // the draft.
  work.actions.cancelVideos(work.get().rows.map(({ id }) => id))
  await until(() => expect(inDraft(work, 'A')).toEqual(['A2']))
  finish()
  await work.done()
  expect([rowsOf(work), inDraft(work, 'A')]).toEqual([['A1 completed'], ['A2']])
})

test('a full account goes on tomorrow, at the same times', async () => {
  host.post = async ({ videoPath }) => {
    if (videoPath.includes('A2')) throw failure('TikTokDailyLimitReached')
  }
  const work = await openAndStart({ A: 3, B: 1 })
  await work.done()
  expect(rowsOf(work)).toEqual(['B1 completed', 'A1 completed', 'A2 scheduled', 'A3 scheduled'])
  // A1 had 13:00, and A2 and A3 keep their own 13:15 and 13:30 on the next day. They do not move
  // up to 13:00, although that time is free there.
  expect(
    work
      .get()
      .rows.slice(2)
      .map(({ appearsAt }) => appearsAt),
  ).toEqual([at(13, 15, 6), at(13, 30, 6)].map((time) => time.toISOString()))
})

test.each(['tiktok:plan_add', 'tiktok:jobs_save'] as const)(
  'while the disk takes no %s, all stays in the draft',
  async (channel) => {
    const work = await open()
    host.answers[channel] = () => Promise.reject(failure('IoError', 'DISK_FULL'))
    // 21 is one more than a day takes, so the start has to write both the plan and the jobs, and
    // either write can be the one that fails.
    await work.actions.addVideos('A', paths('A', 21))
    await work.actions.start()
    expect(work.get().startProblem).toBe('DISK_FULL')
    expect(host.started).toEqual([])
    // Draft and plan are counted together. The sorted comparison fails if one of the 21 videos is
    // lost, and also if one is in both places.
    const places = [...(inDraft(work, 'A') ?? []), ...host.plan.map(nameOf)]
    expect(places.sort()).toEqual(
      paths('A', 21)
        .map((videoPath) => nameOf({ videoPath }))
        .sort(),
    )
  },
)

test('what is posted again keeps its settings, and appears behind the others', async () => {
  const work = await open()
  await work.actions.addVideos('A', paths('A', 2))
  work.actions.setSettings('A', settings(at(18), { whoCanWatch: 'only_you' }))
  let finish = () => {}
  host.post = () =>
    new Promise((resolve) => {
      finish = resolve
    })
  await work.actions.start()
  const [, second] = work.get().rows
  // A2 is cancelled while A1 still uploads. Its row stays as `cancelled`, and that row is what
  // `requeue` needs later.
  work.actions.cancelVideo(second?.id ?? '')
  host.post = async () => {}
  finish()
  await work.done()
  expect(rowsOf(work)).toEqual(['A1 completed', 'A2 cancelled'])

  await work.actions.addVideos('A', ['/films/A3.mp4'])
  work.actions.setSettings('A', settings(at(18)))
  await work.actions.start()
  work.actions.requeue(second?.id ?? '')
  await until(() => expect(host.started).toHaveLength(3))
  await work.done()
  // A3 takes 18:15, which A2 gave up, and A2 comes back behind it at 18:30. It keeps its job id
  // and `only_you`, although the form has changed since.
  expect(times()).toEqual([at(18), at(18, 15), at(18, 30)])
  expect(host.started.at(-1)).toMatchObject({
    jobId: second?.id,
    settings: { whoCanWatch: 'only_you' },
  })
})

test('a folder that is dropped once more adds only what was not posted', async () => {
  const work = await openAndStart({ A: 2 })
  await work.done()
  await work.actions.addVideos('A', paths('A', 3))
  expect(inDraft(work, 'A')).toEqual(['A3'])
  // `posted` counts what this same account has posted. A3 is new, and so it is the only one to
  // reach the draft.
  expect(work.get().notice).toMatchObject({ profileId: 'A', posted: 2, taken: 0 })
  await work.actions.addVideos('B', paths('A', 3))
  expect([inDraft(work, 'A'), inDraft(work, 'B')]).toEqual([[], ['A3']])
  // For B the two videos that A posted count as `taken`. A3 was only in A's draft, so it moves
  // over and leaves that draft empty.
  expect(work.get().notice).toMatchObject({ profileId: 'B', posted: 0, taken: 2 })
  await work.actions.addVideos('A', ['/films/A1.mp4'], { evenPosted: true })
  expect(inDraft(work, 'A')).toEqual(['A1'])
})

test('a corrected video is left out like the others, and posted where the user adds it alone', async () => {
  const before = await openAndStart({ A: 2 })
  await before.done()
  // A1 now answers with another key under the same path, as a file that was exported again would.
  // A2 keeps its key.
  host.answers['drive:source_key'] = ({ filePath }: { filePath: string }) =>
    `${host.project.id}${filePath}:${filePath.includes('A1') ? 2 : 1}:1`
  await before.actions.addVideos('A', paths('A', 2))
  expect(before.get().notice).toMatchObject({ posted: 2, postedBy: ['A'] })
  await before.actions.addVideos('B', paths('A', 2))
  // The corrected A1 is recognised by its path and counts as posted by A, while the unchanged A2
  // counts as taken. Neither enters B's draft until `evenPosted` asks for it.
  expect(before.get().notice).toMatchObject({ posted: 1, postedBy: ['A'], taken: 1 })
  expect([inDraft(before, 'A'), inDraft(before, 'B')]).toEqual([[], []])
  await before.actions.addVideos('B', ['/films/A1.mp4'], { evenPosted: true })
  await before.actions.start()
  await before.done()
  expect(host.started.map((job) => `${job.profileId} ${nameOf(job)}`)).toEqual([
    ...['A A1', 'A A2', 'B A1'],
  ])
})

test('a corrected video that was handed on before the queue was known is not posted again', async () => {
  const before = await openAndStart({ A: 1 })
  await before.done()
  before.stop()
  host.answers['drive:source_key'] = ({ filePath }: { filePath: string }) => `${filePath}:2:1`
  // No work is open here, so the video reaches the draft without being compared with the queue.
  // The start has to catch it, and it ends as `PostedAlready` without an upload.
  await handVideosOn(host.project.dir, paths('A', 1), 'A')
  const work = await open()
  await work.actions.start()
  expect([rowsOf(work), host.started.length]).toEqual([
    ['A1 failed PostedAlready', 'A1 completed'],
    1,
  ])
})

test('a corrected video can have the time of the one that was deleted on TikTok', async () => {
  const work = await open()
  const post = async () => {
    await work.actions.addVideos('A', paths('A', 1), { evenPosted: true })
    work.actions.setSettings('A', settings(at(18)))
    await work.actions.start()
    await work.done()
  }
  await post()
  await post()
  // The second version of the same path may use 18:00 again. A different video would have moved on
  // to 18:15, as A3 does in the test about posting again.
  expect(times()).toEqual([at(18), at(18)])
})

test('what the user did not find on TikTok is posted again as it was chosen', async () => {
  host.post = async ({ jobId }) => {
    // With the click noted, a closed browser leaves it open whether the video was posted. The row
    // therefore says `InterruptedAfterPost` and waits for the user to decide.
    host.noteClick(jobId)
    throw failure('TikTokBrowserClosed')
  }
  const work = await open()
  await work.actions.addVideos('A', paths('A', 1))
  work.actions.setCaption('A', 'Sale')
  await work.actions.start()
  await work.done()
  expect(rowsOf(work)).toEqual(['A1 failed InterruptedAfterPost'])
  host.post = async () => {}
  // Changes only the draft. The job posted again has to use its stored caption, so both uploads
  // say "Sale".
  work.actions.setCaption('A', 'Something else')
  work.actions.requeue(work.get().rows[0]?.id ?? '')
  await until(() => expect(rowsOf(work)).toEqual(['A1 completed']))
  expect(host.started.map(({ caption }) => caption)).toEqual(['Sale', 'Sale'])
})

test('what was put off goes back to its draft when its project opens, but for later days', async () => {
  host.post = () => new Promise(() => {})
  const before = await openAndStart({ A: 22 })
  await until(() => expect(host.started).toHaveLength(1))
  before.stop()
  // Set between closing and opening, since it is on opening that the mark is acted on. It is
  // cleared again afterwards, so that the next opening does not empty the queue once more.
  setPutOff(host.project.id, true)
  const tell = vi.spyOn(toast, 'info')
  const work = await open()
  await work.done()
  // The 20 videos for today return, A1 with them although its upload had begun. A21 and A22 belong
  // to a later day and stay planned.
  await until(() => expect(inDraft(work, 'A')).toHaveLength(20))
  expect([rowsOf(work), host.started.length]).toEqual([['A21 scheduled', 'A22 scheduled'], 1])
  expect(tell).toHaveBeenCalledOnce()
  await until(() => expect(isPutOff(host.project.id)).toBe(false))
})

test('a clock that was wrong for a while makes no account wait', async () => {
  host.post = vi.fn().mockRejectedValueOnce(failure('TikTokRateLimited'))
  vi.setSystemTime(at(12, 0, 9))
  const work = await openAndStart({ A: 1 })
  await until(() => expect(work.get().run.kind).toBe('held'))
  // The pause was reckoned from 9 March. With the clock back on the 5th, an end time taken at its
  // word would hold the account for four days, but the video goes out within the minute.
  vi.setSystemTime(at(12))
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  await work.done()
  expect(host.started).toHaveLength(2)
})

test('a video is listed on the day on which it appears, whatever was chosen for the day before', async () => {
  host.post = () => new Promise(() => {})
  const work = await open()
  await work.actions.addVideos('A', paths('A', 22))
  work.actions.setSettings('A', settings(at(20), { scheduleIntervalMinutes: 60 }))
  await work.actions.start()
  await until(() => expect(host.started).toHaveLength(1))
  const days = work.get().rows.map(({ day }) => Number(day.slice(-2)))
  // From 20:00 at one an hour, four videos fall on the 5th and the next 16 run past midnight into
  // the 6th. The two planned for the 6th follow, and the list stays in order of days.
  expect(days).toEqual([...Array(4).fill(5), ...Array(16).fill(6), 6, 6])
})

test('a queue of last week goes back to its draft, and what may have been posted is not posted again', async () => {
  host.post = () => new Promise(() => {})
  const before = await openAndStart({ A: 2 })
  await until(() => expect(host.started).toHaveLength(1))
  before.stop()
  vi.setSystemTime(at(12, 0, 13))
  const work = await open()
  // Eight days later it cannot be told whether the upload of A1 got through, so it is kept as
  // failed. A2 was not started and goes back to the draft.
  await until(() => expect(rowsOf(work)).toEqual(['A1 failed InterruptedAfterPost']))
  expect([inDraft(work, 'A'), host.started.length]).toEqual([['A2'], 1])
})

test('a video whose draft could not be saved is still there weeks later', async () => {
  const before = await openAndStart({ A: 1 })
  await before.done()
  before.stop()
  const [job] = host.jobs[host.project.id] ?? []
  if (!job) throw new Error('There is no job.')
  // `unsaved` marks a video that left the queue but did not reach the stored draft. The job is
  // then the only record of it, so it must survive 20 days and refill the draft on opening.
  const unsaved = { id: 'unsaved', status: 'failed', backInDraft: 'unsaved' } as const
  host.jobs[host.project.id] = [{ ...job, ...unsaved }]
  vi.setSystemTime(at(12, 0, 25))
  const work = await open()
  await until(() => expect(inDraft(work, 'A')).toEqual(['A1']))
})

test('a later batch waits until shortly before its time', async () => {
  const before = await openAndStart({ A: 1 })
  await before.done()
  before.stop()
  const [job] = host.jobs[host.project.id] ?? []
  if (!job) throw new Error('There is no job.')
  // Turns a copy of the posted job into one of a second batch: index 20 follows a first batch of 0
  // to 19. `evenPosted` is needed because the same file has already gone out.
  const later = {
    id: 'later',
    status: 'queued',
    videoIndex: 20,
    evenPosted: true,
    settings: settings(at(15)),
  } as const
  host.jobs[host.project.id] = [{ ...job, ...later }]
  const work = await open()
  const run = { kind: 'waiting', until: at(15).toISOString(), completedBatches: 1, totalBatches: 2 }
  await until(() => expect(work.get().run).toEqual(run))
  expect(host.notices).toEqual([expect.stringContaining('1/2')])
  // The upload falls between minute 149 and minute 151 of the wait. It begins ahead of 15:00,
  // since the video must be uploaded before it can appear then.
  await vi.advanceTimersByTimeAsync(149 * MINUTE_MS)
  expect(host.started).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(2 * MINUTE_MS)
  expect(host.started).toHaveLength(2)
  expect(host.notices).toHaveLength(1)
})

test('a video that takes longer than the time before it appears gets a later one', async () => {
  host.post = async () => {
    // Replaces itself on the first call, so just one upload fails. Meanwhile the clock passes
    // 13:00, the time for which the video was scheduled.
    host.post = async () => {}
    vi.setSystemTime(at(13, 10))
    throw failure('TikTokScheduleNotApplied')
  }
  const work = await openAndStart({ A: 1 })
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  await work.done()
  expect(rowsOf(work)).toEqual(['A1 completed'])
  // The second try does not repeat 13:00 but gets 14:50, far enough ahead for an upload that has
  // proved to be slow.
  expect(times()).toEqual([at(13), at(14, 50)])
})

test('what a crash leaves in two places stays in one', async () => {
  const before = await openAndStart({ A: 22 })
  await before.done()
  before.stop()
  const { jobs, plan, project, drafts } = host
  const [posted, failed] = jobs[project.id] ?? []
  const [later, latest] = plan
  if (!posted || !failed || !later || !latest) throw new Error('There is too little.')
  // Puts a finished video, a failed one and a planned one into the draft as well, as if a crash
  // had come between two writes.
  const inDrafts = [posted, failed, later].map(({ id, videoPath: path }) => ({ id, path }))
  const { drafts: stored, ...file } = JSON.parse(drafts.get('tiktok-compose') ?? '')
  stored.A.videos = inDrafts
  drafts.set('tiktok-compose', JSON.stringify({ ...file, drafts: stored }))
  const back = { status: 'failed', backInDraft: 'saved' } as const
  // Gives the finished job the key of another file. Adding B1 at the end then counts as posted,
  // which shows that keys are compared and not just paths.
  posted.sourceKey = `${project.id}/films/B1.mp4:1:1`
  // The last entry shares its id with the planned A22. On opening the plan wins over that job, the
  // finished job and the plan win over the draft, and only the failed video, marked as saved
  // there, stays in the draft.
  jobs[project.id] = [posted, { ...failed, ...back }, { ...failed, ...back, id: latest.id }]

  const work = await open()
  expect(inDraft(work, 'A')).toEqual([nameOf(failed)])
  const expected = [`${nameOf(posted)} completed`, `${nameOf(failed)} failed`]
  expect(rowsOf(work)).toEqual([...expected, 'A21 scheduled', 'A22 scheduled'])
  await work.actions.addVideos('A', ['/films/B1.mp4'])
  expect(work.get().notice).toMatchObject({ posted: 1 })
})

test('while the drive of the project is away, its videos wait', async () => {
  let isThere = false
  // The function reads `isThere` on each call, so the drive can come back in the middle of the
  // test.
  vi.spyOn(api.fs, 'exists').mockImplementation(async () => isThere)
  host.post = async () => {
    if (!isThere) throw failure('TikTokUploadFailed', 'FILE_GONE')
  }
  const work = await openAndStart({ A: 2 })
  await until(() => expect(host.started).toHaveLength(1))
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  // The upload says that its file is gone, but the whole project folder is missing. The videos
  // therefore wait for the folder and are not marked as failed.
  expect(work.get().waits).toMatchObject([{ code: 'ProjectAway', reason: 'PROJECT_GONE' }])

  isThere = true
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  await work.done()
  expect(rowsOf(work)).toEqual(['A2 completed', 'A1 completed'])
})

test('a post waits while the account is looked at', async () => {
  host.post = vi.fn().mockRejectedValueOnce(failure('TikTokProfileLocked'))
  const work = await openAndStart({ A: 1 })
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  // A locked profile passes by itself, so the post is tried a second time within the minute and
  // does not fail.
  expect([rowsOf(work), host.started.length]).toEqual([['A1 completed'], 2])
})

test('a voice made by AI is declared for its video alone, until the user switches that off', async () => {
  // All but A1 are reported as having an AI voice, so the declaration has to differ between videos
  // of one draft.
  host.answers.probe_media = ({ filePath }: { filePath: string }) => ({
    duration_secs: 10,
    width: 1080,
    height: 1920,
    has_ai_speech: !filePath.includes('A1'),
  })
  // Empties the record as it reads it, so each call shows only the uploads since the last one.
  const declared = () =>
    host.started.splice(0).map((job) => `${nameOf(job)} ${job.settings.aiGenerated}`)
  const before = await open()
  await before.actions.addVideos('A', paths('A', 2))
  // Switches the declaration off for A1 and A2, which are in the draft now. A3 is added after the
  // restart and is declared again: the choice is stored, but does not reach later videos.
  before.actions.setSettings('A', { aiGenerated: false })
  before.stop()

  const work = await open()
  await work.actions.addVideos('A', ['/films/A3.mp4'])
  host.post = () => Promise.reject(failure('TikTokUploadFailed', 'NOT_READABLE'))
  // The first pass fails and sends all three back to the draft, the second posts them from there.
  // The declarations have to be the same both times.
  for (const _ of ['failed', 'posted from the draft again']) {
    await work.actions.start()
    await work.done()
    expect(declared()).toEqual(['A1 false', 'A2 false', 'A3 true'])
    host.post = async () => {}
  }
  await work.actions.addVideos('A', ['/films/A4.mp4'])
  // Changes another setting only. This must not count as switching the declaration off, so A4 is
  // still declared.
  work.actions.setSettings('A', { whoCanWatch: 'friends' })
  await work.actions.start()
  await work.done()
  expect(declared()).toEqual(['A4 true'])
})

test.each([
  { how: 'after a failure', asInForm: false, posted: ['A only_you', 'A only_you', 'B everyone'] },
  { how: 'after "Cancel all"', asInForm: true, posted: ['B everyone', 'B everyone', 'B everyone'] },
])('what comes back $how keeps what was chosen, unless the form is to hold', async (given) => {
  const { how, asInForm, posted } = given
  const isCancelled = how.includes('Cancel')
  // The upload lasts a second, so that "Cancel all" meets it while it runs and it ends as aborted
  // afterwards.
  host.post = isCancelled
    ? () => new Promise((_, reject) => setTimeout(reject, 1000, failure('TikTokAborted')))
    : () => Promise.reject(failure('TikTokUploadFailed', 'NOT_READABLE'))
  const work = await open()
  await work.actions.addVideos('A', paths('A', 2))
  work.actions.setCaption('A', 'A')
  work.actions.setSettings('A', { whoCanWatch: 'only_you' })
  await work.actions.start()
  if (isCancelled) work.actions.cancelAll()
  await work.done()
  await until(() => expect(inDraft(work, 'A')).toEqual(['A1', 'A2']))
  // The form still holds what the two returned videos were started with, so there is nothing to
  // choose between.
  expect(work.get().disputed).toBe(0)

  work.actions.setCaption('A', 'B')
  work.actions.setSettings('A', { whoCanWatch: 'everyone' })
  await work.actions.addVideos('A', ['/films/A3.mp4'])
  // A1 and A2 now differ from the form. A3 is new and has no earlier choice, so it is not counted.
  expect(work.get().disputed).toBe(2)
  host.post = async () => {}
  host.started = []
  // Without `asInForm` the returned videos keep "A" and `only_you` and A3 takes the form. With it,
  // all three are posted as the form says.
  await work.actions.start({ asInForm })
  await work.done()
  expect(host.started.map(({ caption, settings }) => `${caption} ${settings.whoCanWatch}`)).toEqual(
    posted,
  )
})

test('new videos are counted on from those that have come back', async () => {
  host.post = async (job) => {
    if (nameOf(job) === 'A3') throw failure('TikTokUploadFailed', 'NOT_READABLE')
  }
  const work = await open()
  await work.actions.addVideos('A', paths('A', 3))
  work.actions.setCaption('A', 'Part {index}')
  await work.actions.start()
  await work.done()
  host.post = async () => {}
  await work.actions.addVideos('A', paths('B', 1))
  await work.actions.start()
  await work.done()
  // A3 came back and keeps its number 3, although it is now first in the draft. The new file
  // follows with 4 and does not start again at 1.
  expect(host.started.slice(3).map(({ caption }) => caption)).toEqual(['Part 3', 'Part 4'])
})

test('a video that two projects are to post goes out once, and the other one says where', async () => {
  const waiting = await open()
  await waiting.actions.addVideos('A', paths('A', 3))
  waiting.stop()
  const other = { id: 'other', dir: '/other', name: 'Shop 2' }
  const [first, second] = [host.project, other]
  host.otherProjects = [{ ...first, name: 'Shop 1' }, other]
  // A2 is planned by the other project, and A1 is posted by it below. The first project thus meets
  // both kinds of conflict, and only A3 is free.
  host.plan = [planned({ id: 'planned', projectId: 'other', path: '/films/A2.mp4' })]

  // Started directly, because `open` works on the current project of `host`. Waiting until it is
  // ready and stopping it at the end are therefore done here by hand.
  const work = await tiktokWork.start(second)
  onTestFinished(work.stop)
  await until(() => expect(work.state.get().isReady).toBe(true))
  await work.actions.addVideos('A', ['/films/A1.mp4'])
  await work.actions.start()
  await until(() => expect(work.state.get().busy).toBe(false))
  work.stop()

  const again = await open()
  // Opening does not remove the conflicts from the draft. They are found at the start, and the two
  // rows then name the account and the project that has the video.
  expect(inDraft(again, 'A')).toEqual(['A1', 'A2', 'A3'])
  await again.actions.start()
  await again.done()
  expect(host.started.map(nameOf)).toEqual(['A1', 'A3'])
  expect(again.get().rows.map((row) => [nameOf(row), row.errorCode, row.errorReason])).toEqual([
    ['A3', null, null],
    ['A1', 'PostedAlready', '@shop_A · Shop 2'],
    ['A2', 'WaitsElsewhere', '@shop_A · Shop 2'],
  ])
})

/**
 * Used in the test above its definition, which works because the tests run only after the whole
 * module has been evaluated. The day has to agree with the date in the settings.
 */
const planned = ({ path, ...own }: { id: string; projectId: string; path: string }) => ({
  ...own,
  profileId: 'A',
  day: '2026-03-06',
  createdAt: 0,
  videoPath: path,
  videoName: '',
  caption: '',
  settings: settings(at(18, 0, 6)),
})

test('the seller sees before a start when the videos appear, among those that are there', async () => {
  const work = await open()
  // Wraps the outlook in a derived atom, so the value is read the way a dependent would read it.
  const outlook = createAtom(() => work.outlook.get())
  const add = async (first: Date, interval: number, names: string[]) => {
    await work.actions.addVideos('A', names)
    work.actions.setSettings('A', settings(first, { scheduleIntervalMinutes: interval }))
  }
  await add(at(14, 5), 240, paths('A', 10))
  await work.actions.start()
  await work.done()
  await add(at(14, 5), 240, paths('B', 10))
  // The ten posted videos hold steps 0 to 9 of 240 minutes. The new ten take steps 10 to 19, from
  // 40 to 76 hours after 14:05, and `behind` counts the ten before them.
  const [from, to] = [10, 19].map((count) => at(14, 5).getTime() + count * 240 * MINUTE_MS)
  expect(outlook.get()).toEqual({ A: { count: 10, from, to, behind: 10 } })
  work.actions.clearVideos('A')
  // Not all new videos have to queue at the end: 14:20 lies between 14:05 and 18:05 with enough
  // room on both sides, so C1 gets just the time it asked for.
  await add(at(14, 20), 15, ['/films/C1.mp4'])
  await work.actions.start()
  await work.done()
  expect(times().at(-1)).toEqual(at(14, 20))
})

test('what appears next week still takes its time then', async () => {
  const before = await open()
  await before.actions.addVideos('A', paths('A', 10))
  before.actions.setSettings('A', settings(at(18), { scheduleIntervalMinutes: 1440 }))
  await before.actions.start()
  await before.done()
  before.stop()
  vi.setSystemTime(at(12, 0, 13))
  const work = await open()
  await work.actions.addVideos('A', paths('B', 1))
  work.actions.setSettings('A', settings(at(18, 0, 13), { scheduleIntervalMinutes: 1440 }))
  // Ten videos at one a day hold 18:00 from 5 to 14 March. On the 13th two of these times are
  // still to come, so the new video moves past both to the 15th, ten days after the first.
  expect(work.outlook.get().A?.from).toBe(at(18).getTime() + 10 * 1440 * MINUTE_MS)
})

test('what was made anew while it waits is known as such, also when it is posted', async () => {
  let remadeSize = 1
  const sizeOf = (path: string) => (path.includes('A22') ? remadeSize : 1)
  // Key and file details both take their size from `sizeOf`, so a single variable makes A22 look
  // like a new file to either check.
  host.answers['drive:source_key'] = ({ filePath }: { filePath: string }) =>
    `${filePath.replace(/.*\//, '')}:${sizeOf(filePath)}:1`
  const remade = ({ get }: Opened) =>
    get()
      .rows.filter(({ isRemade }) => isRemade)
      .map(nameOf)
  const before = await openAndStart({ A: 22 })
  await before.done()
  expect(remade(before)).toEqual([])
  before.stop()
  // Changed while the project is closed and A22 is planned for the next day. The difference has to
  // be found on opening, against what was stored at the start.
  remadeSize = 2
  vi.spyOn(api.fs, 'stat').mockImplementation(async (path) => ({
    size: sizeOf(path),
    mtime: 1,
    isDirectory: false,
  }))
  const work = await open()
  await until(() => expect(remade(work)).toEqual(['A22']))
  vi.setSystemTime(at(9, 0, 6))
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  await work.done()
  work.stop()
  const after = await open()
  // The mark outlasts the post and another opening. All 22 were uploaded, so a new file under a
  // planned video does not stop it.
  expect([remade(after), host.started.length]).toEqual([['A22'], 22])
})

test('a video waits while its file is being replaced, and lets the others go first', async () => {
  heldFiles.set(['/films/A1.mp4'])
  // The list of held files is kept outside `host`, so the test clears it itself and later tests do
  // not find A1 held.
  onTestFinished(() => heldFiles.set([]))
  const work = await openAndStart({ A: 3 })
  await until(() => expect(work.get().run).toEqual({ kind: 'held' }))
  expect(rowsOf(work).sort()).toEqual(['A1 queued', 'A2 completed', 'A3 completed'])
  // Releasing the file is enough to set A1 going. It comes after A2 and A3, which did not have to
  // wait for it.
  heldFiles.set([])
  await work.done()
  expect(host.started.map(nameOf)).toEqual(['A2', 'A3', 'A1'])
})

test('what still lacks its new file when the project closes is not posted as it was when it opens', async () => {
  const tell = vi.spyOn(toast, 'warning')
  // A2 belongs to today and A21 to tomorrow's plan, so both stores are covered. Of the 20 videos
  // for today 19 go out.
  heldFiles.set(['/films/A2.mp4', '/films/A21.mp4'])
  onTestFinished(() => heldFiles.set([]))
  const before = await openAndStart({ A: 21 })
  await until(() => expect(host.started).toHaveLength(19))
  await until(() => expect(host.held[host.project.id]).toHaveLength(2))
  before.stop()
  // Cleared only after the stop, so the closed work does not see the release. The next opening
  // knows of the two files from `host.held` alone, returns both to the draft with one warning, and
  // then empties that record.
  heldFiles.set([]) // the export ends later
  const work = await open()
  await until(() => expect(inDraft(work, 'A')).toEqual(['A2', 'A21']))
  await until(() => expect(host.held[host.project.id]).toEqual([]))
  expect([host.started.length, host.plan, tell.mock.calls.length]).toEqual([19, [], 1])
})

test('what begins to be replaced just before its post is not posted yet', async () => {
  host.answers['drive:source_key'] = ({ filePath }: { filePath: string }) => {
    // Before the start there are no jobs, and the key is answered as usual. Once they are saved,
    // asking for the key marks the file as held, which places the change right before the upload.
    if (host.jobs[host.project.id]?.length) heldFiles.set([filePath])
    return `${filePath}:1:1`
  }
  onTestFinished(() => heldFiles.set([]))
  const work = await openAndStart({ A: 1 })
  await until(() => expect(work.get().run).toEqual({ kind: 'held' }))
  expect([rowsOf(work), host.started]).toEqual([['A1 queued'], []])
})

test('a late video moves only what comes too near', async () => {
  const work = await open()
  host.isOnline = false
  host.post = () => Promise.reject(failure('TikTokUploadFailed'))
  await work.actions.addVideos('A', paths('A', 2))
  work.actions.setSettings('A', settings(at(13), { scheduleIntervalMinutes: 600 }))
  await work.actions.start()
  vi.setSystemTime(at(14))
  host.isOnline = true
  host.post = async () => {}
  // Drops the attempts made while offline, so that only the times used after the connection is
  // back are compared.
  host.started = []
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  await work.done()
  // A1 missed 13:00 and moves to 14:25. A2 is still hours away from that, so it keeps 23:00 and is
  // not pushed back by the same 85 minutes.
  expect(times()).toEqual([at(14, 25), at(23)])
})

test('what is cancelled for an account that was removed waits for another one', async () => {
  // A signed-out account posts nothing, so all three videos are still waiting when it is removed.
  updateProfile('B', { loginStatus: 'expired' })
  const work = await openAndStart({ B: 3 })
  const { actions, get } = work
  removeProfile('B')
  await actions.cancelVideos(get().rows.map(({ id }) => id))
  await until(() => expect(get().unassigned).toBe(3))
  upsertProfile(account('C'))
  // Shares the three videos between the two accounts that are there now: C gets B1 and B2, A gets
  // B3.
  actions.assign()
  expect([inDraft(work, 'C'), inDraft(work, 'A')]).toEqual([['B1', 'B2'], ['B3']])
})

test('videos that the first account got are shared out with what was chosen for them', async () => {
  for (const id of ['A', 'B']) removeProfile(id)
  const { actions, get } = await open()
  // With no account yet the videos are kept without an owner, and the first account to appear gets
  // them all without being asked.
  await actions.addVideos(null, paths('A', 3))
  upsertProfile(account('A'))
  await until(() => expect(get().drafts.A?.videos).toHaveLength(3))
  actions.setSettings('A', { whoCanWatch: 'only_you' })
  upsertProfile(account('B'))
  actions.shareOut('A')
  const drafts = Object.values(get().drafts)
  // Sorted, because it does not matter which account gets two of the three videos. The new account
  // takes over `only_you` together with its share.
  expect(drafts.map(({ videos }) => videos.length).sort()).toEqual([1, 2])
  expect(drafts.map(({ settings }) => settings.whoCanWatch)).toEqual(['only_you', 'only_you'])
})

test('an account is left out with the videos that it has, and not with later ones', async () => {
  const { actions, get } = await open()
  await actions.addVideos('A', paths('A', 1))
  actions.setLeftOut('A', true)
  expect(get().blocker).toBe('noVideos')
  // Emptying the draft ends the exclusion as well. Otherwise the two videos added next would be
  // left out unnoticed, and the start would stay blocked.
  actions.clearVideos('A')
  await actions.addVideos('A', paths('A', 2))
  expect(get().blocker).toBe(null)
})

test('what another shop has got goes back to its place', async () => {
  const work = await open()
  await work.actions.addVideos('A', paths('A', 4))
  // A3 is named before A2, and both come from the middle of A's draft. Undoing must restore their
  // old places, not append them at the end or keep this order.
  await work.actions.addVideos('B', ['/films/A3.mp4', '/films/A2.mp4'])
  work.actions.undoMove()
  expect([inDraft(work, 'A'), inDraft(work, 'B')]).toEqual([['A1', 'A2', 'A3', 'A4'], []])
})

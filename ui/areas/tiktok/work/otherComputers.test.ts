/*
 * Checks that computers sharing a project do not post the same video twice, and that their copies
 * of the drafts join without loss. The tests set what the stubbed host knows of other computers,
 * its stored drafts, its clock and its connection, then open the work and read the rows it ends
 * with. Time is moved by hand, so a mark or copy has to be in place before the step that should
 * notice it. Several tests stop the work and open it again on the same host, which keeps the
 * drafts and starts in between.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { StartedVideo } from '../../../../common/tiktok'
import { failure } from '../../../gallery/fakeTasks'
import {
  account,
  at,
  inDraft,
  MINUTE_MS,
  openAndPost,
  openWork,
  paths,
  rowsOf,
  type Shop,
  settings,
  startShop,
  until,
} from '../../../testing/tiktokWork'
import { listProfiles, removeProfile, upsertProfile } from './tiktokProfiles'

let host: Shop
beforeEach(() => {
  host = startShop()
})

/**
 * How long a start is held back where another computer may be at work. Tests stop ten or thirty
 * seconds short of it to see that nothing was posted.
 */
const LATE_MS = 2 * MINUTE_MS

/** As another computer tells of it. */
const started = (own: Partial<StartedVideo> = {}): StartedVideo => ({
  at: Date.now(),
  username: 'shop_A',
  stage: 'waiting',
  ...own,
})

const COMPOSE = 'tiktok-compose'
/**
 * Throws while nothing is stored, since JSON.parse refuses an empty string.
 */
const onDisk = () => JSON.parse(host.drafts.get(COMPOSE) ?? '')
/** A later copy from another computer takes the place of the drafts. */
const copyHere = (drafts: object) => void host.drafts.set(COMPOSE, JSON.stringify(drafts))

// The function gets the time of this computer's own start and gives the mark of the other one.
// With a start at 1000, a waiting mark at 999 wins and one at 1001 loses. The stage outranks the
// time: underWay wins even at 1001, and back loses even at 999.
test.each<[string, 'posts it' | 'leaves it', (start: number) => Partial<StartedVideo> | null]>([
  ['has not started it', 'posts it', () => null],
  ['has started it before', 'leaves it', (start) => ({ at: start - 1 })],
  ['has started it later', 'posts it', (start) => ({ at: start + 1 })],
  [
    'posts it already, by a clock that is ahead',
    'leaves it',
    (start) => ({ at: start + 1, stage: 'underWay' }),
  ],
  ['has taken it back', 'posts it', (start) => ({ at: start - 1, stage: 'back' })],
])('another computer %s, so this one %s, once both know', async (_which, what, theirs) => {
  // An empty list is enough for the other computer to count, so this one has to tell of its start
  // and wait.
  host.starts.there = {}
  const work = await openAndPost(host, { A: 1 })
  const id = work.get().rows[0]?.id ?? ''
  const start = host.starts.here?.[id]?.at ?? 0
  // Stops 90 seconds into the two minutes, so that the other mark arrives while there is still
  // time to heed it. The minute that follows passes the end of the wait.
  await vi.advanceTimersByTimeAsync(LATE_MS - MINUTE_MS / 2)
  const until = new Date(start + LATE_MS).toISOString()
  expect([host.started.length, work.get().run]).toEqual([0, { kind: 'telling', until }])
  const mark = theirs(start)
  if (mark) host.starts.there = { [id]: started(mark) }
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  await work.done()
  // Whoever gives way marks its own start as back, so that it no longer stands in the way of the
  // other computer.
  expect([rowsOf(work), host.starts.here?.[id]?.stage]).toEqual(
    what === 'posts it' ? [['A1 completed'], 'posted'] : [['A1 failed StartedElsewhere'], 'back'],
  )
})

test('after a sleep, an outage or with a wrong clock, others get the same time to know', async () => {
  host.starts.there = {}
  vi.setSystemTime(at(19))
  const work = await openAndPost(host, { A: 1 })
  // Lets 110 seconds pass, ten short of the full wait. Two such calls together exceed two minutes,
  // so they hold only if the wait begins anew after each disturbance.
  const mustWait = async () => {
    await vi.advanceTimersByTimeAsync(LATE_MS - 10_000)
    expect(host.started).toEqual([])
  }
  vi.setSystemTime(at(12)) // the clock was wrong
  await mustWait()
  vi.setSystemTime(at(15)) // the computer has slept
  await mustWait()
  // The half hour offline must not count as time to know, for the others could not be told in it.
  host.isOnline = false
  await vi.advanceTimersByTimeAsync(30 * MINUTE_MS)
  host.isOnline = true
  await mustWait()
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  await work.done()
  expect(rowsOf(work)).toEqual(['A1 completed'])
})

test('behind a proxy, TikTok need not answer without', async () => {
  upsertProfile({ ...account('A'), proxy: { server: 'proxy:1' } })
  host.starts.there = {}
  // Stays offline to the end. The video still goes out, because the account has a proxy and the
  // plain connection says nothing about that way.
  host.isOnline = false
  const work = await openAndPost(host, { A: 1 })
  await vi.advanceTimersByTimeAsync(LATE_MS + MINUTE_MS)
  expect(rowsOf(work)).toEqual(['A1 completed'])
})

test('while it can not be known what others have started, nothing is posted, and nothing given up', async () => {
  const work = await openWork(host)
  await work.actions.addVideos('A', paths('A', 1))
  // The host hands out this same object at each call, so changing isUnread below changes its next
  // answer.
  const others = { here: 'here', videos: {}, isShared: true, isUnread: true, earlier: {} }
  host.answers['tiktok:started_list'] = () => others
  await work.actions.start()
  await vi.advanceTimersByTimeAsync(LATE_MS + MINUTE_MS)
  // The row stays queued with a reason instead of failing, and so goes on by itself once the list
  // can be read.
  expect([rowsOf(work), host.started]).toEqual([['A1 queued ProjectAway'], []])
  others.isUnread = false
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  expect(rowsOf(work)).toEqual(['A1 completed'])
})

test('what another computer has started is not started here, whatever its id', async () => {
  const work = await openWork(host)
  await work.actions.addVideos('A', paths('A', 2))
  const [, second] = work.get().drafts.A?.videos ?? []
  // The first video is recognised by the key of its file, though its id is another one; the
  // second, below, by its id alone.
  host.earlier = { theirs: started({ key: `${host.project.id}/films/A1.mp4:1:999` }) } // a copy
  host.starts.there = { [second?.id ?? '']: started() }
  await work.actions.start()
  expect(work.get().rows).toMatchObject(
    Array(2).fill({ errorCode: 'StartedElsewhere', errorReason: '@shop_A' }),
  )
})

test('what another computer gives back can be started here', async () => {
  const before = await openWork(host)
  await before.actions.addVideos('A', paths('A', 1))
  // Taken before the start, while the video is still in the draft. Putting this copy back later
  // returns the video with the same id, which is what the mark is kept under.
  const drafts = onDisk()
  const id = drafts.drafts.A.videos[0].id
  host.starts.there = { [id]: started() }
  await before.actions.start()
  expect(rowsOf(before)).toEqual(['A1 failed StartedElsewhere'])
  before.stop()
  host.starts.there = { [id]: started({ stage: 'back' }) }
  copyHere(drafts)
  const work = await openWork(host)
  await work.actions.start()
  await vi.advanceTimersByTimeAsync(LATE_MS + MINUTE_MS)
  expect(rowsOf(work)).toEqual(['A1 completed'])
})

test('a project that has just come from elsewhere may have another computer, and other paths', async () => {
  const draft = {
    videos: [{ id: 'a', path: '/lan/shop/A1.mp4' }],
    caption: '',
    settings: settings(at(18)),
  }
  // The draft names the folder it had elsewhere. Its path has to be read relative to that, so
  // /lan/shop/A1.mp4 becomes A1.mp4 in the folder of the project here.
  copyHere({ version: 3, drafts: { A: draft }, selectedTab: null, dir: '/lan/shop' })
  // No other computer is listed in this test; that the project was taken up lately has to be
  // enough for the wait.
  host.answers.list_projects = () => [{ ...host.project, takenUpAt: at(12).getTime() }]
  const work = await openWork(host)
  await work.actions.start()
  await vi.advanceTimersByTimeAsync(LATE_MS - 10_000)
  expect(host.started).toEqual([])
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  expect(host.started).toMatchObject([{ videoPath: `${host.project.dir}/A1.mp4` }])
})

test('what is to be posted after all may have gone out from another computer', async () => {
  // The first post never ends, which keeps the second video waiting so that it can be cancelled.
  host.post = () => new Promise(() => {})
  const work = await openAndPost(host, { A: 2 })
  const [, second] = work.get().rows
  work.actions.cancelVideo(second?.id ?? '')
  // Set between cancelling and queueing again, so only a fresh look at what others started can
  // find it. The row then stays cancelled and a notice tells why.
  host.starts.there = { theirs: started({ key: `${host.project.id}/films/A2.mp4:1:1` }) }
  work.actions.requeue(second?.id ?? '')
  await until(() => expect(work.get().notice).toMatchObject({ posted: 1 }))
  expect(rowsOf(work)).toContain('A2 cancelled')
})

test('a queue goes on under another name of this computer, and from an earlier version', async () => {
  const before = await openAndPost(host, { A: 22 })
  await before.done()
  before.stop()
  const [first, second] = host.plan.map(({ id }) => id)
  const own = host.starts.here ?? {}
  // Replaces all starts, so nothing is listed under here any more. One video is known by another
  // name of the computer and one from the earlier list; neither may be mistaken for the start of
  // someone else.
  host.starts = { nameBefore: { [first ?? '']: own[first ?? ''] ?? started() } }
  host.earlier = { [second ?? '']: started() }
  vi.setSystemTime(at(9, 0, 6))
  const work = await openWork(host)
  await vi.advanceTimersByTimeAsync(10 * MINUTE_MS)
  expect(rowsOf(work).slice(0, 2).sort()).toEqual(['A21 completed', 'A22 completed'])
})

test('what was started with an earlier version can be started again when it comes back', async () => {
  const before = await openAndPost(host, { A: 21 })
  await before.done()
  before.stop()
  const [entry] = host.plan
  host.starts = {}
  // The mark lies a minute ahead of this clock. It must not keep the video from being started
  // again once it is back in the draft.
  host.earlier = { [entry?.id ?? '']: started({ at: Date.now() + MINUTE_MS }) } // by another clock
  vi.setSystemTime(at(12, 0, 20))
  const work = await openWork(host)
  await until(() => expect(inDraft(work, 'A')).toEqual(['A21']))
  await work.actions.start()
  await work.done()
  expect(rowsOf(work)).toContain('A21 completed')
})

test('an earlier version only takes out of the drafts what it posts', async () => {
  const draft = {
    videos: ['/films/A1.mp4', '/films/A2.mp4'],
    caption: '',
    settings: settings(at(18)),
  }
  copyHere({ version: 1, drafts: { A: draft }, selectedTab: null })
  const work = await openWork(host)
  // This copy arrives after the work has read both videos. It lacks A1, which therefore counts as
  // taken elsewhere, while A2 is still there and gets posted.
  copyHere({
    version: 1,
    drafts: { A: { ...draft, videos: ['/films/A2.mp4'] } },
    selectedTab: null,
  })
  await work.actions.start()
  await work.done()
  expect(rowsOf(work).sort()).toEqual(['A1 failed TakenElsewhere', 'A2 completed'])
})

test('what the application finds out by itself is no reason to save a draft', async () => {
  const draft = {
    videos: [{ id: 'a', path: '/films/A1.mp4' }],
    caption: '',
    settings: settings(at(9)),
  }
  const stored = { version: 1, drafts: { A: draft }, selectedTab: null }
  copyHere(stored)
  const work = await openWork(host)
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  // The state has gained a duration, and the time has moved from 9 to 13, yet the stored copy must
  // stay exactly as it was. Otherwise merely opening a project would look like a change to other
  // computers.
  expect(work.get().drafts.A).toMatchObject({
    videos: [{ durationSecs: 10 }],
    settings: { whenToPost: { dateISO: at(13).toISOString() } },
  })
  expect(onDisk()).toEqual(stored)
  // A change by the user is saved, which shows that the unchanged disk above was not just a save
  // that never works.
  work.actions.setCaption('A', 'Áo dài')
  await until(() => expect(onDisk().drafts.A.caption).toBe('Áo dài'))
})

test('what the only account was given stays with it when there is a second one', async () => {
  for (const { id } of listProfiles()) removeProfile(id)
  const before = await openWork(host)
  // Without an account the video is added under null, and moves to A as soon as that is the only
  // one.
  await before.actions.addVideos(null, ['/films/A1.mp4'])
  upsertProfile(account('A'))
  await until(() => expect(inDraft(before, 'A')).toEqual(['A1']))
  before.stop()
  upsertProfile(account('B'))
  expect(inDraft(await openWork(host), 'A')).toEqual(['A1'])
})

test('a copy from another computer that knows less takes back neither a new video nor a start', async () => {
  const work = await openWork(host)
  await work.actions.addVideos('A', ['/films/A1.mp4'])
  // This copy knows A1 as a draft, but neither its start nor A2. Joining must leave A1 out, keep
  // A2, and take over B1 and the newer caption.
  const theirs = onDisk()
  theirs.drafts.A.caption = 'theirs'
  theirs.drafts.A.changedAt = { caption: Date.now() }
  theirs.drafts.A.videos.push({ id: 'new', path: '/films/B1.mp4' })
  await work.actions.start()
  await work.actions.addVideos('A', ['/films/A2.mp4'])
  copyHere(theirs)
  await work.actions.addVideos('A', ['/films/A3.mp4'])
  await until(() => expect(inDraft(work, 'A')).toEqual(['A2', 'A3', 'B1']))
  // The same old copy once more, right before the start, must not bring back what has left the
  // draft since.
  copyHere(theirs)
  await work.actions.start()
  await work.done()
  expect(rowsOf(work).sort()).toEqual(['A1', 'A2', 'A3', 'B1'].map((name) => `${name} completed`))
  expect(onDisk().drafts.A).toMatchObject({ caption: 'theirs', videos: [] })
})

test('what is joined holds also where the disk refuses it once, and the project is closed', async () => {
  const work = await openWork(host)
  await work.actions.addVideos('A', ['/films/A1.mp4'])
  const theirs = onDisk()
  theirs.drafts.A.videos.push({ id: 'new', path: '/films/B1.mp4' })
  copyHere(theirs)
  const { invoke } = host.api
  let saves = 0
  host.api.invoke = async (channel, args) => {
    // Other channels do not raise the count, as it stands behind the check of the name. Just the
    // second save fails, and the one after it goes through.
    if (channel === 'draft:save' && ++saves === 2) throw failure('IoError', 'FILE_IN_USE')
    return invoke(channel, args)
  }
  work.actions.setCaption('A', 'ours')
  // Closes the project right after the change, so the save and its repetition have to outlive the
  // work.
  work.stop()
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  expect(onDisk().drafts.A.caption).toBe('ours')
  expect(onDisk().drafts.A.videos).toHaveLength(2)
})

test('drafts that can not be read are not replaced unasked', async () => {
  const work = await openWork(host)
  await work.actions.addVideos('A', ['/films/A1.mp4'])
  // JSON that was cut off. The raw text is compared below, since onDisk would throw on it.
  host.drafts.set(COMPOSE, '{"version":3,')
  work.actions.setCaption('A', 'ours')
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  expect(host.drafts.get(COMPOSE)).toBe('{"version":3,')
})

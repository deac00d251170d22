/*
 * Runs the download work against a stubbed host, in which a download stays open until the test
 * ends or fails it. Tests start the work, ask for videos, settle the open downloads one by one,
 * and compare the jobs in memory with those written to the draft. All of them use one project, so
 * the shared maps are emptied before each.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { TikTokVideo } from '../../../../common/downloader'
import { downloadFileName } from './downloadJobs'
import { downloadWork } from './downloadWork'

const drafts = new Map<string, string>()
/** The downloads under way, by their ids. */
const underWay = new Map<string, { end(): void; fail(error: object): void }>()
/**
 * What the host was told to cancel, in the order of the calls.
 */
const cancelled: object[] = []

beforeEach(() => {
  for (const kept of [drafts, underWay, localStorage]) kept.clear()
  cancelled.length = 0
  const answers: Record<string, (args: Record<string, string>) => unknown> = {
    'draft:load': ({ name = '' }) => drafts.get(name) ?? null,
    'draft:save': ({ name = '', text = '' }) => void drafts.set(name, text),
    'tiktok:download_start': ({ jobId = '' }) =>
      new Promise<void>((end, reject) => {
        // The fields of the given object are laid over a real Error, so a test sets the name and
        // reason that the work tells failures apart by.
        underWay.set(jobId, { end, fail: (error) => reject(Object.assign(new Error(), error)) })
      }).finally(() => underWay.delete(jobId)),
    'tiktok:site_answers': () => true,
    'tiktok:download_cancel'(job) {
      cancelled.push(job)
      // Does nothing for a job that has no download open, such as one left over from an earlier
      // start.
      underWay.get(job.jobId ?? '')?.fail({ name: 'TikTokDownloadAborted' })
    },
  }
  vi.stubGlobal('api', {
    invoke: async (channel: string, args: Record<string, string>) => answers[channel]?.(args),
    on: () => () => {},
    path: { join: (...parts: string[]) => parts.join('/') },
  })
})

const start = () => downloadWork.start({ id: 'p1', dir: '/shop' })

/**
 * All have the same title, so only the id keeps their file names apart.
 */
const videos = (...ids: string[]) =>
  ids.map((id) => ({ id, title: 'Áo', cover: '', playUrl: `/${id}` }) as TikTokVideo)

type Work = Awaited<ReturnType<typeof start>>
/**
 * One line for each job, the latest first. Without an error code it ends in a space, as in "2
 * queued ".
 */
const states = ({ jobs }: Work) =>
  jobs.get().map(({ videoId, status, errorCode }) => [videoId, status, errorCode ?? ''].join(' '))
const stored = () =>
  JSON.parse(drafts.get('tiktok-downloads') ?? '[]').map(
    (job: { videoId: string; status: string }) => `${job.videoId} ${job.status} `,
  )

/** Ends the download that is under way, as soon as there is one. */
async function endNext(failure?: object) {
  // Exactly one: two downloads at the same time would fail here.
  await expect.poll(() => underWay.size).toBe(1)
  const [next] = underWay.values()
  if (failure) next?.fail(failure)
  else next?.end()
  // Looks for this very entry and not for an empty map, since the next download may have begun
  // already.
  await expect.poll(() => [...underWay.values()].includes(next as never)).toBe(false)
}

test('videos come one after the other, whatever becomes of those before', async () => {
  const work = await start()
  work.actions.download(videos('1', '2', '3'), 'shop', '/shop/tiktok-downloads/shop')
  // The first is on its way before download returns, as the loop runs up to its first await at
  // once.
  expect(states(work)).toEqual(['3 queued ', '2 queued ', '1 downloading '])
  await endNext({ name: 'IoError', reason: 'DISK_FULL' })
  await endNext()
  work.actions.download(videos('4'), 'shop', '/shop/tiktok-downloads/shop')
  await endNext({ name: 'TikTokDownloadFailed', reason: 'linkEnded' })
  await endNext({ name: 'Error' })
  // A plain Error brings no reason, so video 4 gets the general code. Video 3 was still to come
  // when 4 was added, so all four belong to one run: 1 completed, 3 failed.
  const ended = ['4 failed TikTokDownloadFailed', '3 failed linkEnded', '2 completed ']
  await expect.poll(() => states(work)).toEqual([...ended, '1 failed DISK_FULL'])
  expect([work.phase.get(), work.run.get().length]).toEqual(['idle', 4])
  expect(work.news?.get()).toEqual({ text: expect.stringMatching(/1.*3/), hasFailed: true })
})

const OFFLINE = { name: 'TikTokDownloadFailed', reason: 'offline' }

test('a video whose server is away keeps no other waiting while TikTok can be reached', async () => {
  const work = await start()
  work.actions.download(videos('1', '2'), 'shop', '/shop')
  // Four tries end in a pause that the online event cuts short. At the fifth the site is asked,
  // the stub says that it answers, and the video fails for good.
  for (let tries = 1; tries < 5; tries++) {
    await endNext(OFFLINE)
    await expect.poll(work.isOffline.get).toBe(true)
    dispatchEvent(new Event('online'))
  }
  await endNext(OFFLINE)
  await expect.poll(() => states(work)).toEqual(['2 downloading ', '1 failed offline'])
})

test('without an internet connection all wait, and go on in the same order', async () => {
  const work = await start()
  work.actions.download(videos('1', '2', '3'), 'shop', '/shop')
  await endNext(OFFLINE)
  await expect.poll(work.isOffline.get).toBe(true)
  expect(states(work)).toEqual(['3 queued ', '2 queued ', '1 downloading '])
  dispatchEvent(new Event('online'))
  await endNext(OFFLINE)
  dispatchEvent(new Event('online'))
  // A reason other than offline settles the video at once, however few tries it has had.
  await endNext({ name: 'TikTokDownloadFailed', reason: 'linkEnded' })
  await expect
    .poll(() => states(work))
    .toEqual(['3 queued ', '2 downloading ', '1 failed linkEnded'])
  expect(work.isOffline.get()).toBe(false)

  await endNext(OFFLINE)
  await expect.poll(work.isOffline.get).toBe(true)
  // The second place is video 2, which is pausing. Cancelling it must end the pause, or video 3
  // would not begin.
  for (const job of work.jobs.get().slice(1, 2)) work.actions.cancel(job)
  await endNext(OFFLINE)
  await expect.poll(work.isOffline.get).toBe(true)
  work.actions.cancelAll()
  expect(states(work)).toEqual(['3 cancelled ', '2 cancelled ', '1 failed linkEnded'])
  // Nothing is awaited since cancelAll, so the old loop has not left its pause yet and has to pick
  // up video 4 itself.
  work.actions.download(videos('4'), 'shop', '/shop')
  await endNext()
  await expect.poll(work.phase.get).toBe('idle')
})

test('one that waits is taken back, and one on its way ends as cancelled', async () => {
  const work = await start()
  work.actions.download(videos('1', '2', '3'), 'shop', '/shop')
  // The latest comes first, so video 3 is skipped here. Video 2 still waits and vanishes from the
  // list, while video 1 is on its way and stays as cancelled.
  const [, second, first] = work.jobs.get()
  if (first && second) for (const job of [second, first]) work.actions.cancel(job)
  await expect.poll(() => states(work)).toEqual(['3 downloading ', '1 cancelled '])
  work.actions.clearHistory()
  expect(states(work)).toEqual(['3 downloading '])
})

test('leaving the project cancels what is still to come, and says so there', async () => {
  const work = await start()
  work.actions.download(videos('1', '2'), 'shop', '/shop')
  expect(work.phase.get()).toBe('busy')
  work.stop()
  await expect.poll(() => underWay.size).toBe(0)
  // The jobs are cancelled before saving is unsubscribed; the other way round, the draft would
  // still call them active.
  expect(stored()).toEqual(['2 cancelled ', '1 cancelled '])
})

test('what a killed application was downloading is cancelled, and its rest cleared away', async () => {
  const before = await start()
  before.actions.download(videos('1', '2'), 'shop', '/usb')
  const ids = before.jobs.get().map(({ id }) => id)
  // Nothing stops the first work, as in a kill, so the draft still holds one job queued and one
  // downloading.
  const after = await start()
  expect(states(after)).toEqual(['2 cancelled ', '1 cancelled '])
  const files = ['/usb/Áo-2.mp4', '/usb/Áo-1.mp4']
  expect(cancelled).toEqual(files.map((savePath, index) => ({ jobId: ids[index], savePath })))
})

test('the oldest are forgotten, but none of those just asked for', async () => {
  const old = Array.from({ length: 99 }, (_, index) => {
    return { id: `${index}`, videoId: `old ${index}`, savePath: '/1.mp4', status: 'completed' }
  })
  const damaged = { id: 'damaged' }
  // Where earlier versions kept them.
  localStorage.setItem('quorvane:tiktok-download-jobs:p1', JSON.stringify([damaged, ...old]))
  const work = await start()
  expect(states(work)).toHaveLength(99)
  work.actions.download(videos('1', '2'), 'shop', '/shop')
  // 2 new and 99 old make 101, one above the limit of 100, so "old 98" goes.
  expect(states(work).at(-1)).toBe('old 97 completed ')
  work.actions.download(videos(...Array.from({ length: 120 }, (_, index) => `${index}`)), '', '')
  // The 120 join the run of the 2 that are still active, and jobs of the run are kept beyond the
  // limit: 122 stay, and all the old ones go.
  expect(states(work)).toHaveLength(122)
  // Of those that are still to come, the next start learns only of the first.
  expect(stored()[0]).toBe('98 queued ')
  // Video 1 is at index 121, the first that is not queued. The draft begins 100 places before it,
  // at index 21, which is video 98.
  expect(stored().at(-1)).toBe('1 downloading ')
})

// In turn: signs that file names can't have, no title at all, leading dots and blanks, a cut at 60
// characters where each letter takes two, and an id that would otherwise lead out of the folder.
test.each([
  ['Sale 50%: áo / quần?', '1', 'Sale 50%_ áo _ quần_-1.mp4'],
  ['', '12', '12-12.mp4'],
  ['.\n. Hàng mới', '1', 'Hàng mới-1.mp4'],
  ['á'.normalize('NFD').repeat(70), '1', `${'á'.normalize('NFD').repeat(30)}-1.mp4`],
  ['a', '../../1', 'a-____1.mp4'],
])('the video "%s" with the id "%s" is called "%s"', (title, id, name) => {
  expect(downloadFileName({ title, id })).toBe(name)
})

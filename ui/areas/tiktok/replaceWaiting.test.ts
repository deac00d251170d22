/*
 * Tests how an export that would replace videos waiting for TikTok asks the user, and then holds,
 * releases or keeps the files. The stub host records each post that starts and leaves it open
 * until `endPost` is called, so a test decides what gets posted before the question is answered.
 * Answers are given through `replaceQuestion`, and the outcome is read from `heldFiles`, the notes
 * at the host, the drafts and the toasts.
 */
import { toast } from 'sonner'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { defaultPostSettings } from '../../../common/tiktok'
import { keepWorking, startWork, workIn } from '../../project/work'
import { stubTikTokHost } from '../../testing/tiktokHost'
import { sampleAccount } from './gallery/sampleAccount'
import { askBeforeReplacing, replaceFiles, replaceQuestion } from './replaceWaiting'
import { heldFiles } from './work/heldFiles'
import { upsertProfile } from './work/tiktokProfiles'
import { tiktokWork } from './work/tiktokWork'

const FILMS = ['/films/1.mp4', '/films/2.mp4']

let host: ReturnType<typeof stubTikTokHost>
/** Lets the post end that is under way. */
let endPost: () => void

/** Two videos are started, and the first of them is being posted. */
beforeEach(async () => {
  host = stubTikTokHost()
  // `endPost` belongs to the post that started last, so a test waits for the next entry in
  // `host.started` before it calls it again.
  host.post = () =>
    new Promise((resolve) => {
      endPost = resolve
    })
  upsertProfile(sampleAccount('shop', { id: 'A' }))
  onTestFinished(keepWorking(await startWork([tiktokWork], host.project), () => {}))
  await expect.poll(() => posts()?.state.get().isReady).toBe(true)
  await posts()?.actions.addVideos('A', FILMS)
  await posts()?.actions.start()
  // Posts run one after the other: the second video waits until the first has ended, and the tests
  // build on that.
  await expect.poll(() => host.started).toHaveLength(1)
})

const posts = () => workIn(host.project.dir, tiktokWork)
/**
 * Undefined while no question is open, so polling waits for one to come up.
 */
const asked = () => replaceQuestion.get()?.waiting.map(({ path }) => path)

test('what is posted while the user is asked stays, and they are told', async () => {
  const tell = vi.spyOn(toast, 'info')
  const replacing = askBeforeReplacing(host.project.dir, FILMS)
  // The first film is already being posted and too late to replace, so only the second is asked
  // about.
  await expect.poll(asked).toEqual(FILMS.slice(1))
  endPost()
  await expect.poll(() => host.started).toHaveLength(2)
  endPost()
  await expect.poll(() => posts()?.state.get().busy).toBe(false)
  replaceQuestion.get()?.answer('replace')
  const earlier = await replacing
  // The post of the first film has ended and nobody was asked about it, so it may be replaced. The
  // second was asked about and has been posted since, so it is kept in spite of the answer.
  expect(FILMS.map((path) => earlier?.isKept(path))).toEqual([false, true])
  expect(heldFiles.get()).toEqual(FILMS.slice(0, 1))
  expect(tell).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('2.mp4'), expect.anything())
  earlier?.release(FILMS)
  expect(heldFiles.get()).toEqual([])
})

test('two exports ask one after the other', async () => {
  const ask = () => askBeforeReplacing(host.project.dir, FILMS.slice(1))
  const replacing = [ask(), ask()]
  await expect.poll(asked).toEqual(FILMS.slice(1))
  replaceQuestion.get()?.answer('keepBoth')
  expect((await replacing[0])?.isKept('/films/2.mp4')).toBe(true)
  // The same files again, but from the second export, whose question comes up only when the first
  // is answered.
  await expect.poll(asked).toEqual(FILMS.slice(1))
  replaceQuestion.get()?.answer(null)
  expect(await replacing[1]).toBeNull()
  // Nothing is held after either answer: 'keepBoth' leaves the kept files out, and null ends the
  // export before any file is held.
  expect([replaceQuestion.get(), heldFiles.get()]).toEqual([null, []])
})

test('what was to be replaced and was not goes back to its draft, and is not posted as it was', async () => {
  const [released, left] = ['/films/2.mp4', '/films/3.mp4']
  await posts()?.actions.addVideos('A', [left])
  await posts()?.actions.start()
  const tell = vi.spyOn(toast, 'warning')
  const replacing = askBeforeReplacing(host.project.dir, [...FILMS, left])
  await expect.poll(asked).toEqual([released, left])
  replaceQuestion.get()?.answer('replace')
  const earlier = await replacing
  earlier?.release([released])
  // Takes back what was held and not released, which is 3.mp4 alone. 2.mp4 was released, and 1.mp4
  // was never held because its post was under way.
  earlier?.end()
  endPost()
  await expect.poll(() => host.started).toHaveLength(2)
  endPost()
  await expect.poll(() => posts()?.state.get().busy).toBe(false)
  expect(host.started.map(({ videoPath }) => videoPath)).toEqual(FILMS)
  const drafted = posts()
    ?.state.get()
    .drafts.A?.videos.map(({ path }) => path)
  expect(drafted).toEqual([left])
  const closable = expect.objectContaining({ closeButton: true })
  expect(tell).toHaveBeenCalledExactlyOnceWith(expect.any(String), closable)
})

test('another project learns when it opens which of its videos were to be replaced and were not', async () => {
  const [sent, ...elsewhere] = ['/films/9.mp4', '/films/3.mp4', '/films/4.mp4']
  const other = { projectId: 'other', profileId: 'A', day: '2126-03-06', createdAt: 0 }
  const said = { videoName: '', caption: '', settings: defaultPostSettings(new Date()) }
  host.plan = [sent, ...elsewhere].map((path) => ({ ...other, ...said, id: path, videoPath: path }))
  host.held.other = ['left before']
  host.active = [sent] // that project was closed meanwhile
  const replacing = askBeforeReplacing(host.project.dir, [sent, ...elsewhere])
  // 9.mp4 is left out because the host lists it as active; the rows of the open project know
  // nothing of it.
  await expect.poll(asked).toEqual(elsewhere)
  replaceQuestion.get()?.answer('replace')
  const earlier = await replacing
  expect([sent, ...elsewhere].map((path) => earlier?.isKept(path))).toEqual([true, false, false])
  // The ids are added to what was already noted for that project, which isn't open and can learn
  // of them only later.
  await expect.poll(() => host.held.other).toEqual(['left before', ...elsewhere])
  earlier?.release(elsewhere.slice(0, 1))
  earlier?.end()
  // The note for 3.mp4 is gone with its release. 4.mp4 stays noted after `end`, since no new file
  // was made for it.
  await expect.poll(() => host.held.other).toEqual(['left before', ...elsewhere.slice(1)])
})

test('what TikTok has and is yet to show can only be changed there, as the user is told', async () => {
  endPost()
  const stored = () => host.jobs[host.project.id]?.map(({ status }) => status)
  await expect.poll(stored).toContain('completed')
  // Called without asked videos, so a film whose post is completed is not kept and can be replaced
  // on disk.
  const earlier = replaceFiles(host.project.dir, FILMS.slice(0, 1))
  const tell = vi.spyOn(toast, 'warning')
  // Names both films, although only the first was held; the second is ignored when the replaced
  // ones are gathered.
  earlier.release(FILMS)
  earlier.end()
  // The message is sent in the background after `end`, hence the polling.
  await expect
    .poll(() => tell.mock.lastCall)
    .toEqual([expect.stringContaining('1.mp4'), expect.anything()])
})

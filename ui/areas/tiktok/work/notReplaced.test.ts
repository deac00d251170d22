/*
 * Puts three waiting videos up for replacement while the first is already being posted, then ends
 * the replacement with just one of them released. The released video must still go out, and the
 * other must return to the draft with a warning instead of being posted as it was. The stubbed
 * host holds each post open, so that the test decides when the queue moves on.
 */
import { toast } from 'sonner'
import { expect, onTestFinished, test, vi } from 'vitest'
import { keepWorking, startWork, workIn } from '../../../project/work'
import { stubTikTokHost } from '../../../testing/tiktokHost'
import { askBeforeReplacing, replaceQuestion } from '../replaceWaiting'
import { upsertProfile } from './tiktokProfiles'
import { tiktokWork } from './tiktokWork'

const FILMS = ['/films/1.mp4', '/films/2.mp4', '/films/3.mp4']

test('what was to be replaced and was not goes back to its draft, and is not posted as it was', async () => {
  const host = stubTikTokHost()
  // Holds the resolver of the latest post. Each new post overwrites it, so the second call has to
  // wait until two posts have started.
  let endPost = () => {}
  host.post = () =>
    new Promise((resolve) => {
      endPost = resolve
    })
  upsertProfile({
    id: 'A',
    label: 'A',
    username: 'shop',
    userDataDir: '/accounts/A',
    engine: 'chrome',
    createdAt: '',
    proxy: null,
    loginStatus: 'ok',
    avatarUrl: null,
    lastVerifiedAt: null,
  })
  onTestFinished(keepWorking(await startWork([tiktokWork], host.project), () => {}))
  const posts = workIn(host.project.dir, tiktokWork)
  await expect.poll(() => posts?.state.get().isReady).toBe(true)
  await posts?.actions.addVideos('A', FILMS)
  await posts?.actions.start()
  await expect.poll(() => host.started).toHaveLength(1)

  const tell = vi.spyOn(toast, 'warning')
  const replacing = askBeforeReplacing(host.project.dir, FILMS)
  await expect.poll(replaceQuestion.get).not.toBeNull()
  replaceQuestion.get()?.answer('replace')
  const earlier = await replacing
  // Releases /films/2.mp4 alone: /films/1.mp4 is under way by now, and /films/3.mp4 is left over
  // when the replacement ends.
  earlier?.release(FILMS.slice(1, 2))
  earlier?.end()
  endPost()
  await expect.poll(() => host.started).toHaveLength(2)
  endPost()
  await expect.poll(() => posts?.state.get().busy).toBe(false)
  expect(host.started.map(({ videoPath }) => videoPath)).toEqual(FILMS.slice(0, 2))
  const drafted = posts?.state.get().drafts.A?.videos.map(({ path }) => path)
  expect(drafted).toEqual(FILMS.slice(2))
  const closable = expect.objectContaining({ closeButton: true })
  expect(tell).toHaveBeenCalledExactlyOnceWith(expect.any(String), closable)
})

/*
 * Checks how a posted video is found again by the name, size and time in its key, and who counts
 * as its owner. The remembered videos live in the module, so they last from one test to the next.
 */
import { expect, test, vi } from 'vitest'
import type { UploadJob } from '../../../../common/tiktok'
import { knowPostedVideos, postingOf, rememberPostedVideo } from './postedVideos'

// Remembering a video also sends it to the host, which needs an api to call.
vi.stubGlobal('api', { invoke: async () => {} })

const post = (profileId: string, sourceKey: string) =>
  rememberPostedVideo({ sourceKey, profileId } as UploadJob, 'p1')

test.each([
  ['the file itself', 'Sale: 20%.mp4:5000:1700000001234', 'first'],
  ['a copy from a drive that keeps even seconds', 'Sale: 20%.mp4:5000:1700000000000', 'first'],
  ['a film that was made anew', 'Sale: 20%.mp4:5000:1700000061234', undefined],
  ['one of another size', 'Sale: 20%.mp4:5001:1700000001234', undefined],
  ['one of another name', '20%.mp4:5000:1700000001234', undefined],
  ['a file that is away', null, undefined],
])('who has posted %s', (_, sourceKey, profileId) => {
  post('first', 'Sale: 20%.mp4:5000:1700000001234')
  // Differs by 1234 ms, so it counts as the same file and the first owner stays. A difference of
  // 60000 ms makes another film.
  post('second', 'Sale: 20%.mp4:5000:1700000000000')
  expect(postingOf(sourceKey)?.profileId).toBe(profileId)
})

test('what an earlier version kept in the browser is known, and kept by the host from then on', async () => {
  localStorage.setItem('quorvane:tiktok-posted-videos', '{"a.mp4:1:1":"shop"}')
  // Answers null to the list as well, which makes the browser's copy the source.
  const invoke = vi.fn(async (_channel: string, _args?: object) => null)
  vi.stubGlobal('api', { invoke })
  await knowPostedVideos()
  expect(postingOf('a.mp4:1:1')).toMatchObject({ profileId: 'shop' })
  const posted = { 'a.mp4:1:1': { profileId: 'shop', projectId: null, postedAt: 0 } }
  expect(invoke).toHaveBeenLastCalledWith('tiktok:posted_add', { posted })
})

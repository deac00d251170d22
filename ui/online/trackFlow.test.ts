/*
 * Drives flows through the tracking functions on a fake clock and compares the names and props of
 * the events that reach the signed-in test service, in order. A case only makes calls and moves
 * the clock; the shared body at the end does the comparing.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { signIn } from '../testing/signIn'
import {
  abandonAllFlows,
  discardFlow,
  ensureFlowStarted,
  trackFlowCheckpoint,
  trackFlowEnd,
  trackFlowStart,
  trackSceneSplit,
} from './trackFlow'

let service: Awaited<ReturnType<typeof signIn>>
beforeEach(async () => {
  service = await signIn()
  vi.useFakeTimers()
  // Start times live in a map of the module, so an open flow would lend its start to the next
  // case.
  onTestFinished(() => {
    abandonAllFlows()
    vi.useRealTimers()
  })
})

test.each([
  [
    'one that ends',
    () => {
      trackFlowStart('video', { count: 3 })
      // 2600 ms are rounded to 3 seconds.
      vi.advanceTimersByTime(2600)
      trackFlowEnd('video', 'completed', { count: 2 })
      // The end before has removed the start time, so no seconds are told.
      trackFlowEnd('video', 'failed')
    },
    [
      ['video_started', { count: 3 }],
      ['video_completed', { seconds: 3, count: 2 }],
      ['video_failed', {}],
    ],
  ],
  [
    'one of many parts, taken up after a restart',
    () => {
      ensureFlowStarted('tiktok_upload')
      vi.advanceTimersByTime(5000)
      // Keeps the first start, hence 5 and then 10 seconds below.
      ensureFlowStarted('tiktok_upload')
      trackFlowCheckpoint('tiktok_upload', 'completed')
      vi.advanceTimersByTime(5000)
      trackFlowCheckpoint('tiktok_upload', 'abandoned', { via: 'cancel' })
      discardFlow('tiktok_upload')
      trackFlowCheckpoint('tiktok_upload', 'failed')
    },
    [
      ['tiktok_upload_completed', { seconds: 5 }],
      ['tiktok_upload_abandoned', { seconds: 10, via: 'cancel' }],
      ['tiktok_upload_failed', {}],
    ],
  ],
  [
    'the cutting of scenes, whose videos count one by one',
    () => {
      trackFlowStart('scene')
      vi.advanceTimersByTime(4000)
      // No clips, no event.
      trackSceneSplit(0)
      trackSceneSplit(7)
      trackFlowCheckpoint('scene', 'failed')
      trackFlowEnd('scene', 'completed')
    },
    [
      ['scene_started', undefined],
      ['scene_split_completed', { clips: 7, seconds: 4 }],
      ['scene_failed', { seconds: 4 }],
    ],
  ],
])('a flow is told from its start to its end: %s', async (_, run, events) => {
  run()
  // Lets the sending finish, which the tracking calls don't wait for.
  await vi.advanceTimersByTimeAsync(0)
  expect(service.state.telemetryEvents.map(({ event, props }) => [event, props])).toEqual(events)
})

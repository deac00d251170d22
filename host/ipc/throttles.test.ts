/*
 * Checks which progress reports get through the throttles and when a burst of resizes is answered.
 * Time is faked throughout: timesSent sets the clock to the time of each report and collects the
 * times of those passed on, while the resize test lets timers run.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AssetProgress } from '../../common/assets'
import type { EditorExportProgress } from '../../common/editor'
import type { FfmpegProgress } from '../../common/media'
import {
  afterLastResize,
  throttledDownloadProgress,
  throttledExportProgress,
  throttledTaskProgress,
} from './throttles'

// The throttles start with 0 as the time of their last report. On a clock that starts at 0 as
// well, even the first report of a task would come too soon.
beforeEach(() => vi.useFakeTimers({ now: 1_000_000 }))
afterEach(() => vi.useRealTimers())

/** Feeds each report at its time, in ms from now, and answers the times of those that got through. */
function timesSent<Report extends object>(
  throttle: (send: (report: Report) => void) => (report: Report) => void,
  reports: [at: number, report: Partial<Report>][],
) {
  const start = Date.now()
  const sent: number[] = []
  const report = throttle(() => sent.push(Date.now() - start))
  for (const [at, fields] of reports) {
    // Moves the clock without running timers, which is enough for throttles that only compare
    // times.
    vi.setSystemTime(start + at)
    report(fields as Report)
  }
  return sent
}

test('each task reports every finished file, and else at most every 250 ms', () => {
  const a = { task_id: 'a' }
  const reports: [number, Partial<FfmpegProgress>][] = [
    [0, a],
    [100, a],
    [150, { task_id: 'b' }],
    [200, a],
    [220, { ...a, file_path: '/clip.mp4' }],
    [300, a],
    [600, a],
  ]
  // Task b has its own clock, so 150 passes. The finished file at 220 passes and starts the wait
  // of a again: 300 is only 80 ms later and is dropped, 600 is 380 ms later.
  expect(timesSent(throttledTaskProgress, reports)).toEqual([0, 150, 220, 600])
})

test('an export always reports new stages and its end', () => {
  const cutting = 'cutting' as EditorExportProgress['stage']
  expect(
    timesSent(throttledExportProgress, [
      [0, { stage: 'encoding', percent: 10 }],
      [50, { stage: 'encoding', percent: 12 }],
      [60, { stage: cutting, percent: 12 }],
      [70, { stage: cutting, percent: 100 }],
    ]),
  ).toEqual([0, 60, 70])
})

test('a download always reports verifications and the end of each file', () => {
  const part = (received: number): Partial<AssetProgress> => ({
    phase: 'download',
    received,
    total: 100,
  })
  // At 40 the total is 0, which doesn't count as reached, and 10 ms after the verification is too
  // soon. 290 is 260 ms after it.
  expect(
    timesSent(throttledDownloadProgress<AssetProgress>, [
      [0, part(1)],
      [10, part(50)],
      [20, part(100)],
      [30, { phase: 'verify', received: 100, total: 100 }],
      [40, { phase: 'download', received: 5, total: 0 }],
      [290, part(2)],
    ]),
  ).toEqual([0, 20, 30, 290])
})

test('a burst of resizes counts once, 100 ms after its last', () => {
  const call = vi.fn()
  const resized = afterLastResize(call)
  for (let i = 0; i < 20; i++) {
    resized()
    // One millisecond short of the rest, so each further resize clears a timer that is about to
    // fire. After the loop the last one still lacks that millisecond.
    vi.advanceTimersByTime(99)
  }
  expect(call).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(call).toHaveBeenCalledOnce()
})

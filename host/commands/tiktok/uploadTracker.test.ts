/*
 * Drives a tracker by hand and reads what reaches the two telemetry functions, which are mocked.
 * The first test covers a success with its collected steps and notes, the second a failure with
 * its diagnostics.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { captureError, captureEvent } from '../../lib/telemetry/telemetry'
import { createUploadTracker } from './uploadTracker'

vi.mock('../../lib/telemetry/telemetry', () => ({ captureError: vi.fn(), captureEvent: vi.fn() }))
// Both tests share the mocks, and the second reads the first recorded call, so earlier calls have
// to go.
beforeEach(() => void vi.clearAllMocks())

test('reports the first outcome only, with the steps and notes up to then', () => {
  const tracker = createUploadTracker('job', { has_proxy: false, when_to_post: 'now' })
  // Only a repeat right after itself is dropped, so four calls leave three steps.
  for (const name of ['launching', 'uploading', 'uploading', 'launching']) tracker.step(name)
  tracker.note({ post_attempted: false })
  tracker.note({ post_attempted: true })

  tracker.success({ post_url: 'https://example.com/1' })
  tracker.failure(new Error('too late'))
  tracker.success()

  expect(captureError).not.toHaveBeenCalled()
  expect(vi.mocked(captureEvent).mock.calls).toEqual([
    [
      'tiktok_upload_succeeded',
      {
        has_proxy: false,
        when_to_post: 'now',
        post_attempted: true,
        job_id: 'job',
        step_names: ['launching', 'uploading', 'launching'],
        step_count: 3,
        post_url: 'https://example.com/1',
      },
    ],
  ])
})

test('a failure tells how far the page had come', () => {
  const tracker = createUploadTracker('job', {})
  tracker.setDiagnostics({ present: ['caption_field'], visibleRetry: true })
  tracker.failure(new Error('no answer'))

  // `toEqual` passes over keys that are undefined, here `upload_failed_text`, which the
  // diagnostics did not set.
  expect(vi.mocked(captureError).mock.calls[0]?.[2]).toEqual({
    job_id: 'job',
    step_names: [],
    step_count: 0,
    present_markers: ['caption_field'],
    visible_retry: true,
  })
})

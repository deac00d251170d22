import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { captureError, captureEvent } from '../../lib/telemetry/telemetry'
import { createUploadTracker } from './uploadTracker'

vi.mock('../../lib/telemetry/telemetry', () => ({ captureError: vi.fn(), captureEvent: vi.fn() }))
vi.spyOn(console, 'warn').mockReturnValue()
beforeEach(() => void vi.clearAllMocks())

const reportedFailure = () => vi.mocked(captureError).mock.calls[0]?.[2]

test('reports the first outcome only, with the steps and notes up to then', async () => {
  const tracker = createUploadTracker('job', { has_proxy: false, when_to_post: 'now' })
  for (const name of ['launching', 'uploading', 'uploading', 'launching']) tracker.step(name)
  tracker.note({ post_attempted: false })
  tracker.note({ post_attempted: true })

  tracker.success({ post_url: 'https://example.com/1' })
  await tracker.failure(new Error('too late'))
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

test.each([
  { size: 600_000, sent: { failure_screenshot: `data:image/jpeg;base64,${'A'.repeat(800_000)}` } },
  { size: 600_001, sent: { failure_screenshot_skipped_bytes: 600_001 } },
  { size: null, sent: {} },
])('a failure with a screenshot of $size bytes', async ({ size, sent }) => {
  const folder = await mkdtemp(join(tmpdir(), 'tracker-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const screenshotPath = join(folder, 'page.jpg')
  if (size !== null) await writeFile(screenshotPath, Buffer.alloc(size))

  const tracker = createUploadTracker('job', {})
  tracker.setDiagnostics({ screenshotPath, fullPage: true, url: 'https://example.com/upload' })
  await tracker.failure(new Error('no answer'))

  expect(reportedFailure()).toEqual({
    job_id: 'job',
    step_names: [],
    step_count: 0,
    failure_screenshot_full_page: true,
    last_url: 'https://example.com/upload',
    ...sent,
  })
})

import { readFile, stat } from 'node:fs/promises'
import { log } from '../../lib/log'
import { captureError, captureEvent, type TelemetryProps } from '../../lib/telemetry/telemetry'

/** What the upload page looked like when the upload failed. */
export interface UploadDiagnostics {
  screenshotPath?: string
  fullPage?: boolean
  url?: string
  bodyText?: string
  statusText?: string
  present?: string[]
  visibleRetry?: boolean
  uploadFailedText?: boolean
  clickable?: { tag?: string; text?: string; cls?: string }[]
}

export type UploadTracker = ReturnType<typeof createUploadTracker>

const LARGEST_SCREENSHOT_BYTES = 600_000

/** Follows one TikTok upload and reports its start and its end. No report ever fails. */
export function createUploadTracker(jobId: string, jobProps: TelemetryProps) {
  const steps: string[] = []
  let notes: TelemetryProps = {}
  let diagnostics: UploadDiagnostics = {}
  let finished = false

  const propsSoFar = () => ({
    ...jobProps,
    ...notes,
    job_id: jobId,
    step_names: [...steps],
    step_count: steps.length,
  })

  return {
    started: () => captureEvent('tiktok_upload_started', propsSoFar()),

    step(name: string) {
      if (steps.at(-1) !== name) steps.push(name)
    },

    note(props: TelemetryProps) {
      notes = { ...notes, ...props }
    },

    setDiagnostics(latest: UploadDiagnostics) {
      diagnostics = latest
    },

    success(extra: TelemetryProps = {}) {
      if (finished) return
      finished = true
      captureEvent('tiktok_upload_succeeded', { ...propsSoFar(), ...extra })
    },

    /** Resolves once the screenshot has been read; its file may go then. */
    async failure(error: unknown, extra: TelemetryProps = {}) {
      if (finished) return
      finished = true
      captureError('tiktok_upload_failed', error, {
        ...propsSoFar(),
        ...extra,
        ...(await screenshotProps(diagnostics.screenshotPath)),
        failure_screenshot_full_page: diagnostics.fullPage,
        last_url: diagnostics.url,
        body_text: diagnostics.bodyText,
        status_text: diagnostics.statusText,
        present_markers: diagnostics.present,
        visible_retry: diagnostics.visibleRetry,
        upload_failed_text: diagnostics.uploadFailedText,
        clickable_elements: diagnostics.clickable,
      })
    },
  }
}

async function screenshotProps(path?: string): Promise<TelemetryProps> {
  if (!path) return {}
  try {
    const { size } = await stat(path)
    if (size > LARGEST_SCREENSHOT_BYTES) {
      log.warn(`[posthog] failure screenshot too large (${size}B), shipping event without it`)
      return { failure_screenshot_skipped_bytes: size }
    }
    const image = await readFile(path, 'base64')
    return { failure_screenshot: `data:image/jpeg;base64,${image}` }
  } catch (error) {
    log.warn('[posthog] failure screenshot unreadable', error)
    return {}
  }
}

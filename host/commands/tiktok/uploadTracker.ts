import { captureError, captureEvent, type TelemetryProps } from '../../lib/telemetry/telemetry'

/** How far the upload page had come when the upload failed. Its picture and its texts are the user's. */
export interface UploadDiagnostics {
  present?: string[]
  visibleRetry?: boolean
  uploadFailedText?: boolean
}

export type UploadTracker = ReturnType<typeof createUploadTracker>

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

    failure(error: unknown, extra: TelemetryProps = {}) {
      if (finished) return
      finished = true
      captureError('tiktok_upload_failed', error, {
        ...propsSoFar(),
        ...extra,
        present_markers: diagnostics.present,
        visible_retry: diagnostics.visibleRetry,
        upload_failed_text: diagnostics.uploadFailedText,
      })
    },
  }
}

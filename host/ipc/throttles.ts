import type { EditorExportProgress } from '../../common/editor'
import type { HostEvents } from '../../common/events'
import type { FfmpegProgress } from '../../common/media'
import type { AppWindow } from '../shell/Shell'

type Send<Payload> = (payload: Payload) => void

const TASK_EVERY_MS = 250
const EXPORT_EVERY_MS = 200
const DOWNLOAD_EVERY_MS = 250
const RESIZE_REST_MS = 100

/** Every finished file arrives; between them, one report every 250 ms for each task. */
export function throttledTaskProgress(send: Send<FfmpegProgress>): Send<FfmpegProgress> {
  const lastSent = new Map<string, number>()
  return (progress) => {
    const now = Date.now()
    const isSoon = now - (lastSent.get(progress.task_id) ?? 0) < TASK_EVERY_MS
    if (isSoon && !progress.file_path) return
    lastSent.set(progress.task_id, now)
    send(progress)
  }
}

/** Every new stage and the end of an export arrive; between them, one report every 200 ms. */
export function throttledExportProgress(
  send: Send<EditorExportProgress>,
): Send<EditorExportProgress> {
  let lastSent = 0
  let lastStage: string | undefined
  return (progress) => {
    const now = Date.now()
    const matters = progress.percent >= 100 || progress.stage !== lastStage
    if (!matters && now - lastSent < EXPORT_EVERY_MS) return
    lastSent = now
    lastStage = progress.stage
    send(progress)
  }
}

interface Download {
  phase?: 'download' | 'verify'
  received: number
  total: number | null
}

/** The end of each file and its verification arrive; between them, one report every 250 ms. */
export function throttledDownloadProgress<Progress extends Download>(
  send: Send<Progress>,
): Send<Progress> {
  let lastSent = 0
  return (progress) => {
    const now = Date.now()
    const { phase, received, total } = progress
    const matters = phase === 'verify' || (total && received >= total)
    if (!matters && now - lastSent < DOWNLOAD_EVERY_MS) return
    lastSent = now
    send(progress)
  }
}

/** Calls once, when a burst of resizes has come to rest. */
export function afterLastResize(call: () => void) {
  let pending: NodeJS.Timeout | undefined
  return () => {
    clearTimeout(pending)
    pending = setTimeout(call, RESIZE_REST_MS)
  }
}

const THROTTLES: {
  [Event in keyof HostEvents]?: (send: Send<HostEvents[Event]>) => Send<HostEvents[Event]>
} = {
  'ffmpeg:progress': throttledTaskProgress,
  'editor:export_progress': throttledExportProgress,
  'assets:download_progress': throttledDownloadProgress,
  'stt:download_progress': throttledDownloadProgress,
  'models:progress': throttledDownloadProgress,
  'updater:download_progress': throttledDownloadProgress,
}

/** Gives for each event what sends it to the page, progress no more often than it can be seen. */
export const eventSender =
  (window: AppWindow) =>
  <Event extends keyof HostEvents>(event: Event): Send<HostEvents[Event]> => {
    const send: Send<HostEvents[Event]> = (payload) => window.send(event, payload)
    return THROTTLES[event]?.(send) ?? send
  }

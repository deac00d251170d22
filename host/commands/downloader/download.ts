import { dirname, join } from 'node:path'
import { Effect } from 'effect'
import type { DownloadProgress, DownloadRequest } from '../../../common/downloader'
import { toSafeFileName } from '../../../common/fileNames'
import { download, RefusedError } from '../../lib/download'
import {
  CancelledError,
  IoError,
  TikTokDownloadAborted,
  TikTokDownloadFailed,
} from '../../lib/errors'
import { makeFolder, moveFile, removeQuietly, replaceOpen } from '../../lib/files'
import { isIoFailure, tryIo } from '../../lib/tryIo'
import { whileAnswering } from '../../lib/whileAnswering'
import { asTask, TaskState } from '../../services/TaskState'

const PROGRESS_EVERY_MS = 200

type Tell = (progress: DownloadProgress) => void
type Place = Pick<DownloadRequest, 'jobId' | 'savePath'>

/** In a project, whatever has such a name and was left by a crash goes when the project opens. */
const partialOf = ({ jobId, savePath }: Place) =>
  join(dirname(savePath), `.${toSafeFileName(jobId)}.mp4`)

/** Fetches a video, which takes its place only once it is whole: until then, an earlier one stays. */
export const downloadVideo = (request: DownloadRequest, tell: Tell) => {
  const { jobId, savePath } = request
  const partial = partialOf(request)
  const work = Effect.gen(function* () {
    yield* tryIo(() => makeFolder(dirname(savePath)))
    const bytes = yield* fetchInto(partial, request, tell)
    yield* tryIo(() => moveFile(partial, savePath, replaceOpen)).pipe(Effect.uninterruptible)
    tell({ jobId, status: 'completed', downloaded: bytes, total: bytes, errorCode: null })
    return { jobId, savePath }
  }).pipe(Effect.ensuring(removeQuietly(partial)))

  const none = { jobId, downloaded: 0, total: null }
  return asTask(jobId, [savePath], ({ untilCancelled }) =>
    untilCancelled(whileAnswering(dirname(savePath), work)),
  ).pipe(
    Effect.mapError((error) =>
      error instanceof CancelledError ? new TikTokDownloadAborted({ message: 'aborted' }) : error,
    ),
    Effect.tapError(({ name }) =>
      Effect.sync(() => {
        const status = name === 'TikTokDownloadAborted' ? 'cancelled' : 'failed'
        tell({ ...none, status, errorCode: name })
      }),
    ),
  )
}

/** Answers how many bytes the video has. */
const fetchInto = Effect.fnUntraced(function* (
  file: string,
  { jobId, url }: DownloadRequest,
  tell: Tell,
) {
  let toldAt = 0
  const onBytes = (downloaded: number, total: number | null) => {
    const now = Date.now()
    if (now - toldAt < PROGRESS_EVERY_MS) return
    toldAt = now
    tell({ jobId, status: 'downloading', downloaded, total, errorCode: null })
  }
  const { bytes } = yield* download({ url }, file, onBytes).pipe(Effect.mapError(failureOf))
  if (bytes > 0) return bytes
  return yield* new TikTokDownloadFailed({ message: 'Download response had no body' })
})

function failureOf({ message, cause }: Error) {
  if (isIoFailure(cause)) return new IoError({ cause })
  if (cause instanceof RefusedError) {
    const refusal = `Download failed (${message}): ${cause.said}`
    return new TikTokDownloadFailed({ message: refusal, reason: 'linkEnded' })
  }
  return new TikTokDownloadFailed({ message, cause, reason: 'offline' })
}

/** Without effect for a video that isn't on its way, but for what a killed host had received of it. */
export const cancelDownload = ({ jobId, savePath }: { jobId: string; savePath?: string }) =>
  Effect.gen(function* () {
    const isRunning = yield* TaskState.useSync((tasks) => tasks.cancelTask(jobId))
    if (!isRunning && savePath) yield* removeQuietly(partialOf({ jobId, savePath }))
  })

import { dirname, join } from 'node:path'
import { Effect } from 'effect'
import type { DownloadProgress, DownloadRequest } from '../../../common/downloader'
import { toSafeFileName } from '../../../common/fileNames'
import { download, RefusedError, WrongLengthError } from '../../lib/download'
import {
  CancelledError,
  IoError,
  problemOf,
  TikTokDownloadAborted,
  TikTokDownloadFailed,
} from '../../lib/errors'
import { makeFolder, moveFile, removeQuietly, replaceOpen } from '../../lib/files'
import { having } from '../../lib/media/readThrough'
import { isIoFailure, tryIo } from '../../lib/tryIo'
import { whileAnswering } from '../../lib/whileAnswering'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { asTask, TaskState } from '../../services/TaskState'

const PROGRESS_EVERY_MS = 200

/** TikTok's longest videos play for an hour, and take less. */
const LARGEST_VIDEO_BYTES = 2 ** 31

type Tell = (progress: DownloadProgress) => void
type Place = Pick<DownloadRequest, 'jobId' | 'savePath'>

/** In a project, whatever has such a name and was left by a crash goes when the project opens. */
const partialOf = ({ jobId, savePath }: Place) =>
  join(dirname(savePath), `.${toSafeFileName(jobId)}.mp4`)

/** Fetches a video, which takes its place only once it is whole: until then, an earlier one stays. */
export const downloadVideo = (
  request: DownloadRequest,
  tell: Tell,
  mostBytes = LARGEST_VIDEO_BYTES,
) => {
  const { jobId, savePath } = request
  const partial = partialOf(request)
  const work = Effect.gen(function* () {
    yield* tryIo(() => makeFolder(dirname(savePath)))
    const bytes = yield* fetchInto(partial, request, tell, mostBytes)
    yield* beVideo(partial)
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
  mostBytes: number,
) {
  let toldAt = 0
  const onBytes = (downloaded: number, total: number | null) => {
    const now = Date.now()
    if (now - toldAt < PROGRESS_EVERY_MS) return
    toldAt = now
    tell({ jobId, status: 'downloading', downloaded, total, errorCode: null })
  }
  const { bytes } = yield* download({ url, mostBytes }, file, onBytes).pipe(
    Effect.mapError(failureOf),
  )
  if (bytes > 0) return bytes
  const message = 'Download response had no body'
  return yield* new TikTokDownloadFailed({ message, reason: 'incomplete' })
})

/** A site may answer with a page in the place of a video, or with the part of it that it has itself. */
const beVideo = (file: string) =>
  FfmpegRunner.use((runner) => runner.inspect(file)).pipe(
    having('video'),
    Effect.mapError((error) => {
      if (!['DAMAGED', 'NO_PICTURE'].includes(problemOf(error) ?? '')) return error
      const { message } = error
      return new TikTokDownloadFailed({ message, cause: error, reason: 'incomplete' })
    }),
  )

function failureOf({ message, cause }: Error) {
  if (isIoFailure(cause)) return new IoError({ cause })
  if (cause instanceof RefusedError) {
    const refusal = `Download failed (${message}): ${cause.said}`
    return new TikTokDownloadFailed({ message: refusal, reason: 'linkEnded' })
  }
  const lost = willPass(cause) ? 'offline' : undefined
  const reason = cause instanceof WrongLengthError ? 'incomplete' : lost
  return new TikTokDownloadFailed({ message, cause, reason })
}

/**
 * The page waits for the connection, which doesn't help where the address is none, or where this computer doesn't
 * trust the site, as with a virus scanner that reads along.
 */
function willPass(error: unknown) {
  const reason = error instanceof Error ? error.cause : null // where `fetch` keeps it
  const code = reason instanceof Error && 'code' in reason ? String(reason.code) : ''
  return !/ERR_INVALID_URL|CERT|SIGNATURE/.test(code)
}

/** Without effect for a video that isn't on its way, but for what a killed host had received of it. */
export const cancelDownload = ({ jobId, savePath }: { jobId: string; savePath?: string }) =>
  Effect.gen(function* () {
    const isRunning = yield* TaskState.useSync((tasks) => tasks.cancelTask(jobId))
    if (!isRunning && savePath) yield* removeQuietly(partialOf({ jobId, savePath }))
  })

import { Data } from 'effect'
import type { FailureName, HostFailures } from '../../common/errors'
import type { FileProblem } from '../../common/media'
import { isInUse } from './files'

/** A failure that the page knows by its name, and by its `reason` where it has one. */
const failure = <Name extends FailureName>(name: Name) => Data.TaggedError(name)

export class FfmpegError extends failure('FfmpegError')<{
  message: string
  problem?: FileProblem
  /** The one of many that it is about. */
  file?: string
  /** A filter is missing, or can't cope with the source. */
  isOfFilter?: boolean
}> {
  get reason() {
    return problemOf(this)
  }
}

/** How the system words them in the errors of FFmpeg, which reads the user's files. */
const SYSTEM_PROBLEMS: [RegExp, FileProblem][] = [
  [/no space left on device|quota exceeded/i, 'DISK_FULL'],
  [/no such file or directory/i, 'FILE_GONE'],
  [/permission denied|not permitted/i, 'NOT_READABLE'],
  [/read-only file system|not a directory/i, 'NOT_WRITABLE'],
  [/input\/output error|i\/o error/i, 'NO_ANSWER'],
  [/invalid data found/i, 'DAMAGED'],
]

/** The usual trouble that an error tells of. */
export const problemOf = ({ message, problem }: { message: string; problem?: FileProblem }) =>
  problem ?? SYSTEM_PROBLEMS.find(([words]) => words.test(message))?.[1]

/** By the system's code. What the host itself does with files is to write them. */
const PROBLEMS: Record<string, FileProblem> = {
  ENOSPC: 'DISK_FULL',
  EDQUOT: 'DISK_FULL',
  ENOENT: 'PROJECT_GONE',
  ENOTDIR: 'PROJECT_GONE',
  EIO: 'NO_ANSWER',
  ENODEV: 'NO_ANSWER',
  ENXIO: 'NO_ANSWER',
}

/** The message is the system's reason and the file that it is about. */
export class IoError extends failure('IoError')<{ cause: unknown }> {
  override get message(): string {
    if (!(this.cause instanceof Error)) return String(this.cause)
    const { message, code, path, dest }: SystemError = this.cause
    if (this.problem === 'FILE_IN_USE') return `another program has this file open: ${dest ?? path}`
    const [, reason] = /^E[A-Z0-9]+: (.+?), \w+/.exec(message) ?? []
    if (!reason) return message
    const file = code === 'ENOENT' ? path : (dest ?? path) // what is copied is missing, not the copy
    return file ? `${reason}: ${file}` : reason // a full disk is noticed without the name
  }

  /** The system's own word, such as "ENOSPC". */
  get code() {
    return this.cause instanceof Error ? (this.cause as SystemError).code : undefined
  }

  /** Errors of the system begin with a code. Others have one only if they say so. */
  get problem(): FileProblem | undefined {
    const { cause } = this
    if (cause instanceof NoBrowserError) return cause.problem
    const [, code] = (cause instanceof Error && /^(E[A-Z0-9]+): /.exec(cause.message)) || []
    if (!code) return undefined
    return isInUse(cause as SystemError) ? 'FILE_IN_USE' : (PROBLEMS[code] ?? 'NOT_WRITABLE')
  }

  get reason() {
    return this.problem
  }
}

type SystemError = NodeJS.ErrnoException & { dest?: string }

export class NoBrowserError extends Error {
  readonly problem = 'NO_BROWSER'
  override message = 'No Chromium-family browser was found.'
}

export class SilentFolderError extends failure('SilentFolderError')<{ folder: string }> {
  readonly problem = 'NO_ANSWER'

  override get message() {
    return `${this.folder} doesn't answer. Is its drive connected?`
  }
}

export class ChangedElsewhereError extends failure('ChangedElsewhereError')<{
  reason: HostFailures['ChangedElsewhereError']
}> {
  override message = `another computer has changed the draft "${this.reason}"`
}

export class CancelledError extends failure('CancelledError') {}

export class InvalidInputError extends failure('InvalidInputError')<{
  message: string
  reason?: HostFailures['InvalidInputError']
  problem?: FileProblem
}> {}

export class OnnxError extends failure('OnnxError')<{
  message: string
  cause?: unknown
  reason?: HostFailures['OnnxError']
}> {}

export class AssetDownloadFailed extends failure('AssetDownloadFailed')<{
  message: string
  cause?: unknown
  reason?: HostFailures['AssetDownloadFailed']
}> {}

/** Wraps a failure of work with a model, and keeps its reason. */
export const onnxError =
  (message: string) => (cause: Error & { reason?: HostFailures['OnnxError'] }) =>
    new OnnxError({ message, cause, reason: cause.reason })

/** A download fails with it too. */
export class DriveUploadError extends failure('DriveUploadError')<{
  message: string
  cause?: unknown
  reason?: HostFailures['DriveUploadError']
}> {}

export class VoiceUploadError extends failure('VoiceUploadError')<{ message: string }> {}

export class VoiceDownloadError extends failure('VoiceDownloadError')<{
  message: string
  reason?: HostFailures['VoiceDownloadError']
}> {}

export class TikTokDownloadFailed extends failure('TikTokDownloadFailed')<{
  message: string
  cause?: unknown
  reason?: HostFailures['TikTokDownloadFailed']
}> {}

export class TikTokDownloadAborted extends failure('TikTokDownloadAborted')<{
  message: string
}> {}

const LONGEST_CAUSE_CHAIN = 8

/** The first `OnnxError` along an error's causes. */
export function findOnnxError(thrown: unknown): OnnxError | null {
  let value = thrown
  for (let visited = 0; visited < LONGEST_CAUSE_CHAIN; visited++) {
    if (value instanceof OnnxError) return value
    if (!(value instanceof Error)) return null
    value = value.cause
  }
  return null
}

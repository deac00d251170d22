import { Data } from 'effect'
import type { FailureName, HostFailures } from '../../common/errors'
import type { FileProblem } from '../../common/media'
import { isInUse } from './files'

/** A failure that the page knows by its name, and by its `reason` where it has one. */
const failure = <Name extends FailureName>(name: Name) => Data.TaggedError(name)

export class FfmpegError extends failure('FfmpegError')<{
  message: string
  problem?: FileProblem
  /** A filter is missing, or can't cope with the source. */
  isOfFilter?: boolean
}> {}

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

  get code() {
    return this.cause instanceof Error ? (this.cause as SystemError).code : undefined
  }

  get problem(): FileProblem | undefined {
    return this.cause instanceof Error && isInUse(this.cause) ? 'FILE_IN_USE' : undefined
  }

  get reason(): HostFailures['IoError'] | undefined {
    return this.problem ?? (this.cause as SystemError | undefined)?.code
  }

  /** The system refused something. Its errors begin with a code, such as "ENOSPC". */
  get isRefusal() {
    return this.cause instanceof Error && /^E[A-Z0-9]+: /.test(this.cause.message)
  }
}

type SystemError = NodeJS.ErrnoException & { dest?: string }

export class SilentFolderError extends failure('SilentFolderError')<{ folder: string }> {
  override get message() {
    return `${this.folder} doesn't answer. Is its drive connected?`
  }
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

/** A download fails with it too. */
export class DriveUploadError extends failure('DriveUploadError')<{
  message: string
  cause?: unknown
  reason?: HostFailures['DriveUploadError']
}> {}

export class NotBuiltError extends failure('NotBuiltError')<{ message: string }> {}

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

import { Data } from 'effect'

/** `ffmpeg` or `ffprobe` is missing, or a run of it failed. */
export class FfmpegError extends Data.TaggedError('FfmpegError')<{ message: string }> {}

/** A file-system operation failed. The message is the system's reason and the file that it is about. */
export class IoError extends Data.TaggedError('IoError')<{ cause: unknown }> {
  override get message(): string {
    if (!(this.cause instanceof Error)) return String(this.cause)
    const { message, path, dest = path }: SystemError = this.cause
    const [, reason] = /^E[A-Z0-9]+: (.+?), \w+/.exec(message) ?? []
    if (!reason) return message
    return dest ? `${reason}: ${dest}` : reason // a full disk is noticed without the name
  }
}

type SystemError = NodeJS.ErrnoException & { dest?: string }

/** A task was aborted through its cancellation signal. */
export class CancelledError extends Data.TaggedError('CancelledError') {}

/** Arguments were refused: a name, an id, a folder, a path. */
export class InvalidInputError extends Data.TaggedError('InvalidInputError')<{
  message: string
}> {}

export type OnnxLoadFailure = 'vcredist_missing' | 'binary_corrupt' | 'binary_missing' | 'unknown'

/** Loading or running an inference model failed. */
export class OnnxError extends Data.TaggedError('OnnxError')<{
  message: string
  cause?: unknown
  loadFailure?: OnnxLoadFailure
}> {}

/** Stands before the kind of load failure in a rejection's message; the page searches for it. */
export const ONNX_LOAD_FAILURE_MARKER = 'ONNX_LOAD_FAILURE:'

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

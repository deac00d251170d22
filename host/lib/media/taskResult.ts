import { Cause, Exit } from 'effect'
import type { FileProblem, TaskResult } from '../../../common/media'
import { CancelledError } from '../errors'
import { log } from '../log'

export interface TypedError {
  _tag: string
  message: string
  problem?: FileProblem
}

/** A typed error as results and log lines show it. */
const errorText = ({ _tag, message }: TypedError) => (message === '' ? _tag : `${_tag}: ${message}`)

/** A fault that is no typed error tells the user nothing. */
export function failureText({ reasons }: Cause.Cause<TypedError>) {
  const [reason, ...others] = reasons
  return reason?._tag === 'Fail' && others.length === 0 ? errorText(reason.error) : 'Unknown error'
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
export const problemOf = ({ message, problem }: Omit<TypedError, '_tag'>) =>
  problem ?? SYSTEM_PROBLEMS.find(([words]) => words.test(message))?.[1]

/** Results tell the user what went wrong; the log keeps the whole cause. */
export function logFailure(taskId: string, cause: Cause.Cause<TypedError>) {
  const error = Cause.squash(cause)
  if (!(error instanceof CancelledError)) log.error(`[task] ${taskId} failed`, error)
}

export function describeFailure(cause: Cause.Cause<TypedError>) {
  const [reason] = cause.reasons
  const problem = reason?._tag === 'Fail' ? problemOf(reason.error) : undefined
  return { error: failureText(cause), problem }
}

/** The answer of a command that writes one file, from how its work ended. */
export function intoTaskResult(
  taskId: string,
  outputPath: string,
  exit: Exit.Exit<unknown, TypedError>,
): TaskResult {
  if (Exit.isFailure(exit)) logFailure(taskId, exit.cause)
  const result = { task_id: taskId, output_path: outputPath }
  if (Exit.isSuccess(exit)) return { ...result, success: true, error: null }
  return { ...result, success: false, ...describeFailure(exit.cause) }
}

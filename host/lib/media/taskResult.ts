import { Cause, Exit } from 'effect'
import type { FileProblem, TaskResult } from '../../../common/media'
import { CancelledError, problemOf } from '../errors'
import { log } from '../log'

export interface TypedError {
  _tag: string
  message: string
  problem?: FileProblem
  file?: string
}

/** A typed error as results and log lines show it. */
const errorText = ({ _tag, message }: TypedError) => (message === '' ? _tag : `${_tag}: ${message}`)

/** A fault that is no typed error tells the user nothing. */
export function failureText({ reasons }: Cause.Cause<TypedError>) {
  const [reason, ...others] = reasons
  return reason?._tag === 'Fail' && others.length === 0 ? errorText(reason.error) : 'Unknown error'
}

/** Results tell the user what went wrong; the log keeps the whole cause. */
export function logFailure(taskId: string, cause: Cause.Cause<TypedError>) {
  const error = Cause.squash(cause)
  if (!(error instanceof CancelledError)) log.error(`[task] ${taskId} failed`, error)
}

export function describeFailure(cause: Cause.Cause<TypedError>) {
  const [reason] = cause.reasons
  const error = reason?._tag === 'Fail' ? reason.error : undefined
  return { error: failureText(cause), problem: error && problemOf(error), file: error?.file }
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

import { type Cause, Exit } from 'effect'
import type { TaskResult } from '../../common/media'
import { IoError } from './errors'

export interface TypedError {
  _tag: string
  message: string
}

/** A typed error as results and log lines show it: its tag, and its message when it has its own. */
export const errorText = (error: TypedError) =>
  error.message === '' || error instanceof IoError ? error._tag : `${error._tag}: ${error.message}`

/** A fault that is no typed error tells the user nothing. */
export function failureText({ reasons }: Cause.Cause<TypedError>) {
  const [reason, ...others] = reasons
  return reason?._tag === 'Fail' && others.length === 0 ? errorText(reason.error) : 'Unknown error'
}

/** The answer of a command that writes one file, from how its work ended. */
export const intoTaskResult = (
  taskId: string,
  outputPath: string,
  exit: Exit.Exit<unknown, TypedError>,
): TaskResult => ({
  task_id: taskId,
  output_path: outputPath,
  success: Exit.isSuccess(exit),
  error: Exit.isSuccess(exit) ? null : failureText(exit.cause),
})

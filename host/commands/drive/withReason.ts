/*
 * Gives a failed transfer's error a reason, judged by its class, by whether the network failed, or
 * by its system code. An error without a known reason is thrown on as it came.
 */
import type { TransferProblem } from '../../../common/drive'
import { WrongLengthError } from '../../lib/download'
import { DriveUploadError, SilentFolderError } from '../../lib/errors'
import { isTransientNetworkError } from '../../lib/networkError'

const SYSTEM_PROBLEMS: Record<string, TransferProblem | undefined> = {
  ENOSPC: 'diskFull',
  EDQUOT: 'diskFull',
  ENOENT: 'fileGone',
  EACCES: 'notReadable',
  EPERM: 'notReadable',
  EBUSY: 'notReadable',
}

function problemOf(error: unknown): TransferProblem | undefined {
  if (error instanceof SilentFolderError) return 'fileGone'
  if (error instanceof WrongLengthError) return 'incomplete'
  if (isTransientNetworkError(error)) return 'offline'
  return error instanceof Error && 'code' in error ? SYSTEM_PROBLEMS[String(error.code)] : undefined
}

/** Adds to a failed transfer what the page tells the user of it. */
export function withReason(error: unknown): never {
  const reason = problemOf(error)
  // A `DriveUploadError` passes unchanged, so a reason it already has, such as 'changed', is kept.
  // A plain ENOENT becomes 'fileGone', with the first error as its cause.
  if (!reason || !(error instanceof Error) || error instanceof DriveUploadError) throw error
  throw new DriveUploadError({ message: error.message, cause: error, reason })
}

/*
 * Has a part of a sound file written through the IPC client. An answer without success and a
 * rejected call both end in the log and as false, so callers need no catch.
 */
import type { TrimAudioInput } from '../../../../../common/media'
import { invokeTrimAudio } from '../../../../client/ipcClient'
import { describeError, logError } from '../../../../client/logging'

/** Answers whether the part of the sound was written. */
export async function trimAudio(input: TrimAudioInput): Promise<boolean> {
  try {
    const { success, error } = await invokeTrimAudio(crypto.randomUUID(), input)
    if (!success) logError(`[voice] cutting a recording failed: ${error}`)
    return success
  } catch (error) {
    logError(`[voice] cutting a recording failed: ${describeError(error)}`)
    return false
  }
}

import { Effect } from 'effect'
import { logError } from './client/logging'

/** Starts work that nobody waits for; a failure only leaves a line in the log. */
export function runEffect(effect: Effect.Effect<unknown, unknown>): void {
  Effect.runPromise(effect).catch((failure) => logError(String(failure)))
}

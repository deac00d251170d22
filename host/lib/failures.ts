import { Cause, Effect } from 'effect'
import { IoError } from './errors'
import { log } from './log'

/** Work on files as an effect; whatever it throws becomes an `IoError`. */
export const tryIo = <A>(work: () => Promise<A>) =>
  Effect.tryPromise({ try: work, catch: (cause) => new IoError({ cause }) })

/** Answers with `fallback` where the caller goes on without the result; the log says why. */
export const orFallback = <B>(command: string, fallback: B) =>
  Effect.catchCause((cause) => {
    log.warn(`[${command}] failed`, Cause.squash(cause))
    return Effect.succeed(fallback)
  })

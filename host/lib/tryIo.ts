import { Cause, Effect, Schedule } from 'effect'
import { IoError } from './errors'
import { log } from './log'

/** The system's own errors have a number; a file with damaged JSON is as good as unreadable. */
export const isIoFailure = (thrown: unknown) =>
  thrown instanceof SyntaxError || (thrown instanceof Error && 'errno' in thrown)

/** Work on files as an effect; what the system refuses becomes an `IoError`, a mistake of ours stays one. */
export const tryIo = <A>(work: (interrupted: AbortSignal) => Promise<A>) =>
  Effect.tryPromise({ try: work, catch: (thrown) => thrown }).pipe(
    Effect.catch((thrown) => {
      if (thrown instanceof IoError) return Effect.fail(thrown) // of a part of the work that was an effect
      return isIoFailure(thrown) ? Effect.fail(new IoError({ cause: thrown })) : Effect.die(thrown)
    }),
  )

/** Reads a file again that a virus scanner or a backup has for some seconds. */
export const whileInUse = <A, E, R>(read: Effect.Effect<A, E, R>) =>
  Effect.retry(read, {
    while: (error) => error instanceof IoError && error.problem !== 'PROJECT_GONE',
    schedule: Schedule.exponential('100 millis'),
    times: 6,
  })

/** Answers with `fallback` where the caller goes on without the result; the log says why. */
export const orFallback = <B>(command: string, fallback: B) =>
  Effect.catchCause((cause) => {
    log.warn(`[${command}] failed`, Cause.squash(cause))
    return Effect.succeed(fallback)
  })

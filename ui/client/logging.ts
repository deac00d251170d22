import { kindOfFailure } from '../../common/errors'
import type { RendererErrorReport } from '../../common/telemetry'
import { invokeTelemetryError } from './ipcClient'

// The host copies the page's console into the application log, with its levels.
export const logInfo = (text: string): void => console.info(text)
export const logWarn = (text: string): void => console.warn(text)
export const logError = (text: string): void => console.error(text)

export const describeError = (error: unknown): string =>
  error instanceof Error ? error.message : String(error)

/** For work that nobody waits for: a failure only leaves a line in the log. */
export function inBackground(work: Promise<unknown>): void {
  work.catch((failure) => logError(String(failure)))
}

/** Hands an error worth counting to the host. Nobody waits for it, and it never fails. */
export function reportError(
  context: string,
  error: unknown,
  props: RendererErrorReport['props'] = {},
) {
  const kind = kindOfFailure(error)
  const described =
    error instanceof Error
      ? { name: error.name, message: error.message, ...(error.stack && { stack: error.stack }) }
      : { name: 'NonError', message: describeError(error) }
  const more = kind === described.name ? {} : { kind }
  invokeTelemetryError({ context, ...described, ...more, props }).catch(() => {})
}

/** The state-machine action for an invoked actor's `onError`. */
export const reportActorError =
  (tag: string) =>
  ({ event }: { event: { error: unknown } }): void =>
    logAndReport(tag, event.error)

export function reportStatusError(tag: string, result: { status: string; error?: string }): void {
  if (result.status === 'error') logAndReport(tag, new Error(result.error ?? 'unknown'))
}

function logAndReport(tag: string, error: unknown): void {
  logError(`[${tag}] ${describeError(error)}`)
  reportError(tag, error)
}

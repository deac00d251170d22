/*
 * Registers window listeners that log and report uncaught errors and unhandled promise rejections.
 */
import { describeError, logError, reportError } from '../../client/logging'

/** What nobody has caught is at least written down and reported. */
export function installGlobalErrorHooks(): void {
  addEventListener('error', ({ message, filename, lineno, colno, error }) => {
    const source = `${filename}:${lineno}:${colno}`
    logError(`[uncaught] ${message} at ${source} ${describeError(error)}`)
    // Browsers can leave `error` null, as for errors in cross-origin scripts; the message is then
    // reported instead.
    reportError('renderer_uncaught_error', error ?? message, { source })
  })
  addEventListener('unhandledrejection', ({ reason }) => {
    logError(`[unhandled-rejection] ${describeError(reason)}`)
    reportError('renderer_unhandled_rejection', reason)
  })
}

const TRANSIENT = new RegExp(
  [
    'net::ERR_(NETWORK_CHANGED|INTERNET_DISCONNECTED|CONNECTION_|NAME_NOT_RESOLVED|TIMED_OUT|ADDRESS_UNREACHABLE)',
    'ENOTFOUND|ECONNRESET|ECONNREFUSED|ECONNABORTED|ETIMEDOUT|EAI_AGAIN|EPIPE',
    'socket hang up',
  ].join('|'),
  'i',
)

/** Whether the failure is one of the connection, which may be gone at the next try. */
export function isTransientNetworkError(error: unknown): boolean {
  // `fetch` only says "fetch failed" and keeps the reason in the cause.
  const reasons = error instanceof Error ? [error, error.cause] : [error]
  return reasons.some((reason) => TRANSIENT.test(textOf(reason)))
}

/** A connection tried on several addresses has its reason in the code alone. */
function textOf(reason: unknown) {
  if (!(reason instanceof Error)) return String(reason)
  return `${reason.message} ${'code' in reason ? reason.code : ''}`
}

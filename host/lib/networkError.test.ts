/*
 * Checks which failures count as passing ones of the connection, by message, cause or code.
 */
import { expect, test } from 'vitest'
import { isTransientNetworkError } from './networkError'

/**
 * Its message is empty, so only the code can tell the reason.
 */
const unreachable = Object.assign(new AggregateError([]), { code: 'ECONNREFUSED' })

test.each([
  [new Error('page said net::err_connection_reset'), true],
  [new Error('net::ERR_CERT_DATE_INVALID'), false],
  [new Error('read ECONNRESET'), true],
  ['Socket hang up', true],
  [new TypeError('fetch failed', { cause: unreachable }), true],
  [new Error('the server answered 500'), false],
  [undefined, false],
])('%s: %s', (error, transient) => {
  expect(isTransientNetworkError(error)).toBe(transient)
})

/*
 * Checks that the search along the causes of an error gives back the very `OnnxError` that was
 * thrown, and that it gives up after eight errors.
 */
import { Effect } from 'effect'
import { expect, test } from 'vitest'
import { findOnnxError, OnnxError } from './errors'

/** `error` wrapped in so many ordinary errors. */
const wrapped = (error: unknown, times: number): unknown =>
  times === 0 ? error : new Error('outer', { cause: wrapped(error, times - 1) })

test('finds a model failure behind a runtime rejection and behind ordinary errors', async () => {
  const missing = new OnnxError({ message: 'no runtime', reason: 'vcredist_missing' })
  const rejection = await Effect.runPromise(Effect.fail(missing)).catch((error) => error)

  expect(findOnnxError(rejection)).toBe(missing)
  // Seven wrappers make the model failure the eighth error visited, the last one that is looked
  // at; with eight wrappers it is the ninth.
  expect(findOnnxError(wrapped(missing, 7))).toBe(missing)
  expect(findOnnxError(wrapped(missing, 8))).toBeNull()
  expect(findOnnxError('thrown text')).toBeNull()
})

/*
 * Pins the stored form of a source key, written and read back.
 */
import { expect, test } from 'vitest'
import { makeSourceKey, readSourceKey } from './files'

test('a file is known by the key that was stored of it', () => {
  // The name has a colon itself, so the key must be split from its end.
  const stored = 'Sale: 20%.mp4:5000:1700000001234'
  const version = { name: 'Sale: 20%.mp4', size: 5000 }
  expect(makeSourceKey({ ...version, mtime: 1_700_000_001_234.9 })).toBe(stored)
  expect(readSourceKey(stored)).toEqual({ ...version, mtime: 1_700_000_001_234 })
})

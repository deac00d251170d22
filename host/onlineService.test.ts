/*
 * Checks the normal form of the online service's address, and which texts are refused.
 */
import { expect, test } from 'vitest'
import { serviceAddress } from './onlineService'

test.each([
  ['https://service.example.com/', 'https://service.example.com'],
  ['HTTP://127.0.0.1:8080//', 'http://127.0.0.1:8080'],
  ['https://example.com/quorvane/?a=1#b', 'https://example.com/quorvane'],
])('paths can be added to what becomes of %s', (text, address) => {
  expect(serviceAddress(text)).toBe(address)
})

// `localhost:8080` does parse, with `localhost:` as its protocol, so the protocol check refuses
// it.
test.each(['', 'service', 'localhost:8080', 'ftp://example.com'])(
  'says what is wrong with "%s"',
  (text) => {
    expect(() => serviceAddress(text)).toThrow(`not "${text}"`)
  },
)

/*
 * Checks which typed texts and pasted links give a code and which give null.
 */
import { expect, test } from 'vitest'
import { parseReferralCode } from './parseReferralCode'

// The link with the long path proves that the limit of 40 applies to the code alone; "href=" must
// not pass for "ref=".
test.each([
  [' Ten-Ban ', 'ten-ban'],
  [`https://shop.example.com/${'a'.repeat(50)}?utm=x&ref=Ten-Ban&x=1`, 'ten-ban'],
  ['https://shop.example.com/?ref=ten-ban#top', 'ten-ban'],
  ['https://shop.example.com/?href=ten-ban', null],
  ['https://shop.example.com/?ref=', null],
  ['ten ban', null],
  ['a'.repeat(41), null],
  [' ', null],
])('%j names the code %j', (text, code) => {
  expect(parseReferralCode(text)).toBe(code)
})

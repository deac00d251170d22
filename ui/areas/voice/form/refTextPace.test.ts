/*
 * Pins both limits of refTextPace at five seconds: 120 characters pass and 125 are too long, 20
 * pass and 19 are too short.
 */
import { expect, test } from 'vitest'
import { refTextPace } from './refTextPace'

test.each([
  ['', 5, 'ok'],
  ['x'.repeat(120), 5, 'ok'],
  [`  ${'x'.repeat(120)}  `, 5, 'ok'],
  ['x'.repeat(125), 5, 'long'],
  ['x'.repeat(20), 5, 'ok'],
  ['x'.repeat(19), 5, 'short'],
  ['x'.repeat(125), 0, 'ok'], // nobody knows the length yet
])('a text of "%s" in %d s is %s', (text, seconds, pace) => {
  expect(refTextPace(text, seconds)).toBe(pace)
})

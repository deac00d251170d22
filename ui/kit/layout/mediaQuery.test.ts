/*
 * Pins the query for each kind of input: names, conditions, and strings handed back unchanged. The
 * upper bounds lie one pixel below their breakpoint, as 799 for md.
 */
import { expect, test } from 'vitest'
import { toMediaQuery } from './mediaQuery'

test.each([
  ['md', '(min-width: 800px)'],
  ['max-md', '(max-width: 799px)'],
  ['sm:max-lg', '(min-width: 640px) and (max-width: 1023px)'],
  ['md:hover', '(min-width: 800px)'],
  ['hover', 'hover'],
  ['', ''],
  ['(pointer: fine)', '(pointer: fine)'],
  [{ min: 640, pointer: 'coarse' } as const, '(min-width: 640px) and (pointer: coarse)'],
  [{ max: 'xl' } as const, '(max-width: 1279px)'],
  [{}, '(min-width: 0px)'],
])('%j is %s', (input, query) => expect(toMediaQuery(input)).toBe(query))

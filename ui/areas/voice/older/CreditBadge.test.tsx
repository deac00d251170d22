/*
 * Checks that the visible number and the one for screen readers agree, for an unknown, zero,
 * grouped and unlimited balance.
 */
import { expect, test } from 'vitest'
import { i18n } from '../../../i18n/i18n'
import { render } from '../../../testing/render'
import { CreditBadge } from './CreditBadge'

await i18n.changeLanguage('en')

test.each([
  [null, '-'],
  [0, '0'],
  [1500, '1.500'],
  [1_000_000_000, '∞'],
])('a balance of %s is "%s"', async (balance, text) => {
  const badge = await render(<CreditBadge balance={balance} />)
  expect(badge.querySelector('[role=status]')?.textContent).toBe(text)
  expect(badge.querySelector('[aria-hidden]')?.textContent).toBe(text)
})

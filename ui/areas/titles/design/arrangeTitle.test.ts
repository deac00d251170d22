/*
 * Checks that arranging layers stored with few fields changes none of the given ones, though
 * `fitText` can shrink letters and narrow a text with a background.
 */
import { expect, test } from 'vitest'
import { mergeFreeformConfig } from '../../../../common/titles/freeformConfig'
import { arrangeTitle } from './arrangeTitle'

test('the texts of an earlier version keep their letters, and the width of their colour', () => {
  const layers = [
    { id: 'title', y: 0.6, width: 0.3, fontSize: 110, text: '#vayhoanhi' },
    { id: 'shop', y: 0.2, width: 0.9, background: '#e11d48', text: 'Shop Lan\n199k' },
  ]
  expect(arrangeTitle(mergeFreeformConfig({ layers })).layers).toMatchObject(layers)
})

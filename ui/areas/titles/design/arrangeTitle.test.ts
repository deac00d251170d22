import { expect, test } from 'vitest'
import { layerTiming, mergeFreeformConfig } from '../../../../common/titles/freeformConfig'
import { arrangeTitle } from './arrangeTitle'
import { hasCustomText, withoutSamples } from './layerTexts'

test('a design of an earlier version is seen as its user has left it', () => {
  const layers = [
    { id: 'torn-box', kind: 'box', y: 0.7, duration: 2 },
    { id: 'torn-title', y: 0.6, width: 0.3, fontSize: 110, text: '#vayhoanhi' },
    { id: 'shop', y: 0.2, width: 0.9, background: '#e11d48', text: 'Shop Lan\n199k' },
  ]
  const saved = mergeFreeformConfig({ layers: layers.map((one) => ({ ...one, written: true })) })
  expect(hasCustomText(saved)).toBe(true)
  const seen = arrangeTitle(withoutSamples(saved))
  expect(seen.layers).toMatchObject(layers)
  expect(seen.layers.map((layer) => layerTiming(seen, layer).to)).toEqual([2, 5, 5])
})

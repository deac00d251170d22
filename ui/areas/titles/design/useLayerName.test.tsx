import { expect, test } from 'vitest'
import { i18n } from '../../../i18n/i18n'
import { render } from '../../../testing/render'
import { DEFAULT_FREEFORM_CONFIG, TITLE_PRESETS } from './presets'
import { useLayerName } from './useLayerName'

const LAYERS = [DEFAULT_FREEFORM_CONFIG, ...TITLE_PRESETS.map(({ config }) => config)].flatMap(
  ({ layers }) => layers,
)
const Names = ({ layers }: { layers: typeof LAYERS }) => layers.map(useLayerName()).join()

test('the layers of finished designs have names in English too, and those of the user stay', async () => {
  await i18n.changeLanguage('en')
  expect((await render(<Names layers={LAYERS} />)).textContent).toMatch(/^[ -~]+$/)
  const own = LAYERS.slice(0, 1).map((layer) => ({ ...layer, name: 'Tim' }))
  expect((await render(<Names layers={own} />)).textContent).toBe('Tim')
})

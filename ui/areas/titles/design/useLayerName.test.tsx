/*
 * Checks on an English page that no Vietnamese letters are left in the given names and sample
 * titles, and that a name of the user's own isn't translated.
 */
import { expect, test } from 'vitest'
import { i18n } from '../../../i18n/i18n'
import { render } from '../../../testing/render'
import { FINISHED_LAYERS } from './presets'
import { useLayerName } from './useLayerName'
import { useSampleText } from './useSampleText'

const Names = ({ layers }: { layers: typeof FINISHED_LAYERS }) => layers.map(useLayerName()).join()

const Samples = ({ layers }: { layers: typeof FINISHED_LAYERS }) =>
  layers
    .map(({ text }) => text)
    .map(useSampleText())
    .join()

test('the layers of finished designs have names in English too, and those of the user stay', async () => {
  await i18n.changeLanguage('en')
  expect((await render(<Names layers={FINISHED_LAYERS} />)).textContent).toMatch(/^[ -~]+$/)
  const samples = FINISHED_LAYERS.filter(({ kind, role }) => kind === 'text' && role === 'title')
  expect((await render(<Samples layers={samples} />)).textContent).toMatch(/^[ -~\n😍]+$/u)
  // `Tim` has a translation, but as the name of the heart. On the first layer it matches no given
  // pair of id and name, so it must stay.
  const own = FINISHED_LAYERS.slice(0, 1).map((layer) => ({ ...layer, name: 'Tim' }))
  expect((await render(<Names layers={own} />)).textContent).toBe('Tim')
})

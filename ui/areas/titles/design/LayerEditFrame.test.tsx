import { expect, test } from 'vitest'
import { render } from '../../../testing/render'
import { LayerEditFrame, type LayerEditHandles } from './LayerEditFrame'

const nothing = () => {}
const SELECTED: LayerEditHandles = {
  ...{ selected: true, multi: false, handleMoveDown: nothing, handleResizeDown: nothing },
  ...{ handleMove: nothing, handleUp: nothing },
}
const HEIGHT = { handleHeightDown: nothing }
const CROP = { handleCropDown: nothing }
const SCALE = { handleScaleDown: nothing }
const CORNERS = ['top-left', 'top-right', 'bottom-left', 'bottom-right']

test.each([
  ['a text', {}, ['right']],
  ['a box', HEIGHT, ['bottom', 'right']],
  ['an image', { ...CROP, ...SCALE }, ['left', 'right', 'top', 'bottom', ...CORNERS]],
  ['a round image', SCALE, ['right', ...CORNERS]],
  ['one of several', { ...HEIGHT, multi: true }, []],
  ['what is not selected', { selected: false }, []],
])('%s has these handles', async (_, given, expected) => {
  const layer = await render(<LayerEditFrame width={360} {...SELECTED} {...given} />)
  const handles = layer.querySelectorAll<HTMLElement>('[data-slot=layer-handle]')
  expect([...handles].map(({ dataset }) => dataset.handle)).toEqual(expected)
})

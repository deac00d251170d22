/*
 * Renders the frame of a selected layer and reads from `data-grip` which handles it offers for
 * each kind of layer.
 */
import { expect, test } from 'vitest'
import { type FreeformLayer, mergeFreeformLayer } from '../../../../common/titles/freeformConfig'
import { render } from '../../../testing/render'
import { LayerEditFrame } from './LayerEditFrame'

const EDGES = ['left', 'right', 'top', 'bottom']
const CORNERS = ['top-left', 'top-right', 'bottom-left', 'bottom-right']

// The order counts as well, since `toEqual` compares the lists item by item: edges come before
// corners. The last box gets no grips only because `isOnly` is false.
test.each<[string, Partial<FreeformLayer>, isOnly: boolean, grips: string[]]>([
  ['a text', { kind: 'text' }, true, ['right']],
  ['a box', { kind: 'box' }, true, ['right', 'bottom']],
  ['an image', { kind: 'image' }, true, [...EDGES, ...CORNERS]],
  ['a round image', { kind: 'image', round: true }, true, CORNERS],
  ['one of several', { kind: 'box' }, false, []],
])('%s is changed by these', async (_, given, isOnly, expected) => {
  const layer = mergeFreeformLayer(given, 0)
  const frame = await render(<LayerEditFrame layer={layer} width={360} isOnly={isOnly} />)
  const grips = [...frame.querySelectorAll<HTMLElement>('[data-grip]')]
  expect(grips.map(({ dataset }) => dataset.grip)).toEqual(expected)
})

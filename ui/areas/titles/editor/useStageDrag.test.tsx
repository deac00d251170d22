/*
 * Presses and releases one layer of a stage on which all are selected, without moving the pointer.
 * The hook must then narrow the selection to that layer and tell of one click and no change.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '../../../testing/render'
import { DEFAULT_FREEFORM_CONFIG } from '../design/presets'
import { useStageDrag } from './useStageDrag'

const { layers } = DEFAULT_FREEFORM_CONFIG
const told = { onSelect: vi.fn(), onChange: vi.fn(), onClick: vi.fn() }

function Stage() {
  const size = { width: 270, height: 480 }
  const selected = layers.map(({ id }) => id)
  const { handlers } = useStageDrag({ layers, reachable: layers, size, selected, ...told })
  return (
    <div {...handlers}>
      {layers.map(({ id }) => (
        <p key={id} data-layer={id} />
      ))}
    </div>
  )
}

test('a click on one of several selected layers is meant for this one', async () => {
  const stage = await render(<Stage />)
  const layer = stage.querySelector('[data-layer=sub]') as HTMLElement
  // An event made by hand belongs to no active pointer, so the real method could throw.
  layer.setPointerCapture = () => {}
  for (const type of ['pointerdown', 'lostpointercapture']) {
    await act(async () => layer.dispatchEvent(new PointerEvent(type, { bubbles: true })))
  }
  // The press itself has already reported the whole selection, so only the last call counts.
  expect(told.onSelect).toHaveBeenLastCalledWith(['sub'])
  expect(told.onClick).toHaveBeenCalledExactlyOnceWith('sub')
  expect(told.onChange).not.toHaveBeenCalled()
})

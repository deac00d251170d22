/*
 * Counts which texts reach the drawing function behind `rememberPictures`, with pictures that are
 * nothing but a number of bytes, so that what is remembered shows in what is not drawn.
 */
import { expect, test, vi } from 'vitest'
import { type Capture, rememberPictures } from './rememberPictures'

const { signal } = new AbortController()
const overlay = { state: 'layer-0', width: 8, height: 8, template: 'freeform' }

/** Draws a picture of so many bytes for each text. */
function remember(sizes: Record<string, number>) {
  const draw = vi.fn<Capture>(async ({ cfg }) => {
    const png = new Uint8Array(sizes[cfg] ?? 0)
    return { png, blank: png.length === 0, x: 0, y: 0, width: 8, height: 8 }
  })
  const capture = rememberPictures(draw)
  return async (...texts: string[]) => {
    // Forgets the calls but not the pictures, so a later round builds on the earlier ones.
    draw.mockClear()
    for (const cfg of texts) await capture({ ...overlay, cfg }, signal)
    return draw.mock.calls.map(([{ cfg }]) => cfg)
  }
}

test('only what differs is drawn anew, and what came out empty', async () => {
  const drawn = remember({ box: 10, one: 10, two: 10 })
  expect(await drawn('box', 'one', 'empty')).toEqual(['box', 'one', 'empty'])
  expect(await drawn('box', 'two', 'empty')).toEqual(['two', 'empty'])
})

test('the latest pictures are kept, as far as there is room', async () => {
  const drawn = remember({ box: 30e6, one: 30e6, two: 30e6 })
  // Two pictures take 60 of the 64 million bytes. The third makes it 90, so `one`, the oldest,
  // goes.
  expect(await drawn('one', 'box', 'two', 'box', 'two')).toEqual(['one', 'box', 'two'])
  expect(await drawn('box', 'one', 'box')).toEqual(['one'])
})

/*
 * Checks the geometry of dragging layers on the stage: cropping images by an edge, scaling them by
 * a corner, resizing texts and boxes, and moving several layers at once. Drags are given in pixels
 * of the stage, while the layers hold shares of it, so expected values are pixels divided by the
 * stage's width or height. For turned layers, the places of the edges are worked out here
 * separately and compared before and after a drag.
 */
import { expect, test } from 'vitest'
import { type FreeformLayer, mergeFreeformLayer } from '../../../../common/titles/freeformConfig'
import {
  type Corner,
  cropLayerEdge,
  dragGrip,
  type Edge,
  type Grip,
  imageLayerSize,
  moveLayers,
  scaleLayerCorner,
} from './layerShape'

/**
 * Width and height differ, so that a mix-up of the two shows: 100 pixels are 0.1 across but 0.05
 * down.
 */
const STAGE = { width: 1000, height: 2000 }
const NATURAL = { width: 800, height: 400 }

/** 500 pixels wide and 250 high, in the middle of the stage. */
const image = (changes: Partial<FreeformLayer> = {}) =>
  mergeFreeformLayer({ kind: 'image', width: 0.5, y: 0.5, ...changes }, 0)

const OPPOSITE = { left: 'right', right: 'left', top: 'bottom', bottom: 'top' } as const

/** Where the middle of an edge lies on the stage. */
function edgeOf(layer: FreeformLayer, edge: Edge) {
  const { visibleW, visibleH } = imageLayerSize(layer, STAGE, NATURAL)
  const out = { left: [-1, 0], right: [1, 0], top: [0, -1], bottom: [0, 1] }[edge]
  const [x = 0, y = 0] = [((out[0] ?? 0) * visibleW) / 2, ((out[1] ?? 0) * visibleH) / 2]
  // The offset from the layer's middle is turned by its rotation and only then added to the
  // middle, in pixels.
  const angle = (layer.rotation * Math.PI) / 180
  // Rounding to thousandths hides floating-point noise, and adding 0 turns -0 into 0, which
  // toEqual tells apart.
  return [
    layer.x * STAGE.width + Math.cos(angle) * x - Math.sin(angle) * y,
    layer.y * STAGE.height + Math.sin(angle) * x + Math.cos(angle) * y,
  ].map((place) => Math.round(place * 1000) / 1000 + 0)
}

test.each(
  (['left', 'right', 'top', 'bottom'] as const).flatMap((edge) =>
    [0, 30, 90, -120].map((rotation) => ({ edge, rotation })),
  ),
)(
  'the $edge edge follows the pointer, and the opposite one stays: turned by $rotation°',
  (given) => {
    const { edge, rotation } = given
    // Crops of 0.2 on all sides leave room both ways: the whole image is 500 / 0.6 = 833 pixels
    // wide, so 50 pixels at the left move that crop to 0.14 or 0.26.
    const layer = image({ rotation, cropLeft: 0.2, cropRight: 0.2, cropTop: 0.2, cropBottom: 0.2 })
    const [fromX = 0, fromY = 0] = edgeOf(layer, edge)
    const [oppositeX = 0, oppositeY = 0] = edgeOf(layer, OPPOSITE[edge])
    for (const share of [-0.1, 0.1]) {
      // The drag runs along the line between the two opposite edges, as a crop ignores movement
      // along the edge itself. A positive share pulls outwards, a negative one cuts.
      const drag = { dx: (fromX - oppositeX) * share, dy: (fromY - oppositeY) * share }
      const cropped = cropLayerEdge(layer, edge, drag, STAGE, NATURAL)
      expect(edgeOf(cropped, OPPOSITE[edge])).toEqual([oppositeX, oppositeY])
      const [x = 0, y = 0] = edgeOf(cropped, edge)
      expect([x, y]).toEqual([
        expect.closeTo(fromX + drag.dx, 2),
        expect.closeTo(fromY + drag.dy, 2),
      ])
    }
  },
)

// In the first case, 100 of 500 pixels are cut: the crop is 0.2, the width 0.4, and the middle
// moves by 50 pixels to 0.55. In the last, only 100 pixels are left up to the full width, so the
// middle moves by 50 and not by 250.
test.each([
  ['cuts as far as it goes', {}, 100, { cropLeft: 0.2, width: 0.4, x: 0.55 }],
  ['leaves something', { cropRight: 0.5 }, 5000, { cropLeft: 0.45 }],
  ['shows no more than there is', { cropLeft: 0.1 }, -5000, { cropLeft: 0 }],
  // The image would have to shrink, and its other edge to move.
  ['gets no wider than the frame', { cropLeft: 0.5, width: 0.9 }, -500, { width: 1, x: 0.45 }],
])('dragging the left edge of an image %s', (_, changes, dx, expected) => {
  const cropped = cropLayerEdge(image(changes), 'left', { dx, dy: 0 }, STAGE, NATURAL)
  for (const [key, value] of Object.entries(expected)) {
    expect([key, cropped[key as 'x']]).toEqual([key, expect.closeTo(value, 5)])
  }
})

// In the first case, the drag lies on the image's diagonal of 559 pixels and is a tenth of it; as
// the middle stays, the width grows by twice that, from 0.5 to 0.6. A round image goes by the
// horizontal way alone, so the 999 counts for nothing.
test.each<[Corner, Partial<FreeformLayer>, [dx: number, dy: number], width: number]>([
  ['bottom-right', {}, [50, 25], 0.6],
  ['top-left', {}, [50, 25], 0.4],
  ['top-right', { rotation: 90 }, [25, 50], 0.6],
  ['bottom-left', { round: true }, [-50, 999], 0.6],
  ['bottom-right', {}, [-900, -900], 0.005],
])('an image gets another size by its corner: %s %j', (corner, changes, [dx, dy], width) => {
  const scaled = scaleLayerCorner(image(changes), corner, { dx, dy }, STAGE, NATURAL)
  expect(scaled).toEqual({ ...image(changes), width: expect.closeTo(width, 5) })
})

// Without a size of its own, the image's height would be a division by zero, so the layer has to
// come back as it was.
test('an image that has not loaded yet is not cropped', () => {
  const nothing = { width: 0, height: 0 }
  expect(cropLayerEdge(image(), 'left', { dx: 9, dy: 9 }, STAGE, nothing)).toEqual(image())
})

// The lowest layer is at 0.9, so both go down by 0.1 instead of 0.45 and stay 0.2 apart. The layer
// that is not named keeps its place.
test('layers that move together keep their form at the edge of the frame', () => {
  const layers = [0.5, 0.7, 0.9].map((y, index) => ({ ...image({ y }), id: `${index}` }))
  const moved = moveLayers(layers, ['1', '2'], { dx: -100, dy: 900 }, STAGE)
  expect(moved.map(({ x, y }) => [x, y].map((place) => Math.round(place * 100) / 100))).toEqual([
    [0.5, 0.5],
    [0.4, 0.8],
    [0.4, 1],
  ])
})

// A layer that keeps its middle grows by twice the drag, 100 pixels making 0.5 into 0.7. A text at
// the left grows by the drag alone, and its middle moves by half of that, along its own turned
// side: 50 of 2000 pixels down give 0.525.
test.each<
  [string, Partial<FreeformLayer>, grip: Grip, drag: [number, number], Partial<FreeformLayer>]
>([
  ['in its middle', {}, 'right', [100, 0], { width: 0.7, x: 0.5 }],
  ['at its left', { align: 'left' }, 'right', [100, 0], { width: 0.6, x: 0.55 }],
  [
    'at its left, turned',
    { align: 'left', rotation: 90 },
    'right',
    [0, 100],
    { width: 0.6, y: 0.525 },
  ],
  ['and is a box', { kind: 'box', height: 0.1 }, 'bottom', [50, 50], { width: 0.5, height: 0.15 }],
])('a text stays %s when it gets another size', (_, changes, grip, [dx, dy], expected) => {
  const layer = mergeFreeformLayer({ kind: 'text', width: 0.5, y: 0.5, ...changes }, 0)
  const dragged = dragGrip(layer, grip, { dx, dy }, STAGE, NATURAL)
  for (const [key, value] of Object.entries(expected)) {
    expect([key, dragged[key as 'x']]).toEqual([key, expect.closeTo(value as number, 5)])
  }
})

/*
 * Checks what is drawn of a layer at single moments: on its way in, at rest, on its way out and
 * outside its time. A helper builds a title with one layer, has the defaults merged in and asks
 * for the frame at a second of the video, which is not counted from the start of the title.
 */
import { expect, test } from 'vitest'
import { FREEFORM_EFFECTS } from '../../../../common/titles/effects'
import { mergeFreeformConfig } from '../../../../common/titles/freeformConfig'
import { freeformFrameAt } from './layerMotion'

const REST = { opacity: 1, dx: 0, dy: 0, scale: 1, reveal: 1 }

/** How the only layer of a title is drawn that shows from the first second on. */
const frameAt = (sec: number, layer: object, holdSec = 4) => {
  const config = mergeFreeformConfig({ startSec: 1, holdSec, layers: [layer] })
  return config.layers.map((merged) => freeformFrameAt(config, merged, sec))[0]
}

// The way in takes half a second, so at 1.5 s it has just ended, and the way out is still far off.
test.each(FREEFORM_EFFECTS)('a layer arrives at its place: %s', (effect) => {
  expect(frameAt(1.5, { effectIn: effect, effectOut: effect })).toEqual({ visible: true, ...REST })
})

test.each([
  ['fade', { opacity: 0.2 }],
  ['slide-left', { opacity: 0.2, dx: -0.1792 }],
  ['slide-right', { opacity: 0.2, dx: 0.1792 }],
  ['slide-up', { opacity: 0.2, dy: 0.1792 }],
  ['slide-down', { opacity: 0.2, dy: -0.1792 }],
  ['zoom', { opacity: 0.2, scale: 0.7952 }],
  ['pop', { opacity: 0.4, scale: 0.794 }],
  ['reveal', { reveal: 0.488 }],
])('after a fifth of its way a layer is there: %s', (effectIn, expected) => {
  // Whatever the effect does not name must be at rest, so a slide that also changed the scale
  // would fail.
  const wanted = Object.entries({ ...REST, ...expected })
  expect(frameAt(1.1, { effectIn })).toMatchObject(
    Object.fromEntries(wanted.map(([key, value]) => [key, expect.closeTo(value, 3)])),
  )
})

test.each([
  ['before its time', 0.99, { visible: false }],
  ['when it begins', 1, { visible: true, opacity: 0 }],
  ['in its place', 2, { visible: true, ...REST }],
  ['on its way out', 4.9, { opacity: expect.closeTo(0.2, 5), scale: 1 }],
  ['when it has gone', 5, { visible: false }],
])('a layer that pops up and fades away, %s', (_, sec, expected) => {
  expect(frameAt(sec, { effectIn: 'pop', effectOut: 'fade' })).toMatchObject(expected)
})

// The layer lasts 0.6 s, so its way in shrinks from 0.5 s to 0.3 s, and 0.15 s after the start it
// is half done.
test('in a short title, half of the time is for the way in', () => {
  expect(frameAt(1.15, { effectIn: 'fade' }, 0.6)).toMatchObject({
    opacity: expect.closeTo(0.5, 5),
  })
})

import { expect, test } from 'vitest'
import { FREEFORM_EFFECTS, mergeFreeformConfig } from '../../../../common/titles/freeformConfig'
import { effectCurve, freeformFrameAt } from './layerMotion'

const REST = { opacity: 1, dx: 0, dy: 0, scale: 1, reveal: 1 }

test.each(FREEFORM_EFFECTS)('a layer arrives at its place: %s', (effect) => {
  const { opacity, dx, dy, scale, reveal } = effectCurve(effect, 1)
  expect([opacity, Math.abs(dx), Math.abs(dy), scale, reveal]).toEqual(Object.values(REST))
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
] as const)('after a fifth of its way a layer is there: %s', (effect, expected) => {
  const movement = effectCurve(effect, 0.2)
  const wanted = { ...REST, ...expected }
  for (const key of Object.keys(REST) as (keyof typeof REST)[]) {
    expect([key, movement[key]]).toEqual([key, expect.closeTo(wanted[key], 3)])
  }
})

const frameAt = (sec: number, layer: object, holdSec = 4) => {
  const config = mergeFreeformConfig({ startSec: 1, holdSec, layers: [layer] })
  return config.layers.map((merged) => freeformFrameAt(config, merged, sec))[0]
}

test.each([
  ['before its time', 0.99, { visible: false }],
  ['when it begins', 1, { visible: true, opacity: 0 }],
  ['in its place', 2, { visible: true, ...REST }],
  ['on its way out', 4.9, { opacity: expect.closeTo(0.2, 5), scale: 1 }],
  ['when it has gone', 5, { visible: false }],
])('a layer that pops up and fades away, %s', (_, sec, expected) => {
  expect(frameAt(sec, { effectIn: 'pop', effectOut: 'fade' })).toMatchObject(expected)
})

test('in a short title, half of the time is for the way in', () => {
  expect(frameAt(1.15, { effectIn: 'fade' }, 0.6)).toMatchObject({
    opacity: expect.closeTo(0.5, 5),
  })
})

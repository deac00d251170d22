/*
 * Checks zoom and position of the view for steps of various sizes in one pane.
 */
import { expect, test } from 'vitest'
import { firstView } from './InitialViewport'

/**
 * At 0.8, a width of 1250 takes 1000 of these 1096, and a height of 625 takes 500 of 564.
 */
const pane = { width: 1096, height: 564 }

test.each([
  ['as it is where it fits', { width: 400, height: 300 }, null, 1],
  ['smaller where it is too wide', { width: 1250, height: 300 }, null, 0.8],
  ['smaller where it is too high', { width: 400, height: 625 }, null, 0.8],
  ['in part where it would be too small', { width: 2000, height: 2000 }, null, 0.7],
  ['at the locked zoom, fitting or not', { width: 2000, height: 2000 }, 0.75, 0.75],
])('the first step is shown %s', (_, size, locked, zoom) => {
  const view = firstView({ x: -20, y: -220, ...size }, pane, locked)
  expect(view.zoom).toBe(zoom)
  // Where the step's top left corner lands.
  expect([view.x - 20 * zoom, view.y - 220 * zoom]).toEqual([48, 16])
})

/*
 * Checks which of two rectangles `viewportOf` picks for a pane, and that the chosen one's top left
 * corner lands at 44, 60 whatever the zoom.
 */
import { expect, test } from 'vitest'
import { viewportOf } from './canvasView'

/**
 * Holds `workplace` at zoom 1: 44 + 1000 = 1044 is within 1060, and 60 + 600 = 660 within 700.
 */
const pane = { width: 1060, height: 700 }
const workplace = { x: 1080, y: 80, width: 1000, height: 600 }
const results = { x: 1560, y: 180, width: 480, height: 512 }

// A locked zoom scales the rectangle but not the margins: at 0.75, `workplace` takes 44 + 750 =
// 794 by 60 + 450 = 510, which 800 by 520 still holds.
test.each([
  ['all that belongs together', pane, null, workplace, 1],
  ['what is due, where there is no room for all', { width: 1000, height: 560 }, null, results, 1],
  ['what is due, where there is room for nothing', { width: 400, height: 300 }, null, results, 1],
  ['all of it at the zoom that the user keeps', { width: 800, height: 520 }, 0.75, workplace, 0.75],
])('the view shows %s', (_, size, locked, { x, y }, zoom) => {
  const view = viewportOf([workplace, results], size, locked)
  expect(view.zoom).toBe(zoom)
  // Where the top left corner lands.
  expect([view.x + x * zoom, view.y + y * zoom]).toEqual([44, 60])
})

/*
 * Checks the whole edge that `makeWorkflowEdge` builds, with line and arrow head in the same
 * colour.
 */
import { expect, test } from 'vitest'
import { makeWorkflowEdge } from './workflowEdge'

// Fading keeps 45% of each channel and adds 55% of the background's. For the red 3b, which is 59,
// that is 26.55 + 140.25 = 166.8 by day, so a7, and 26.55 + 5.5 = 32.05 by night, so 20.
test.each([
  ['in full colour', 'dark', true, '#3b82f6'],
  ['faded by day', 'light', false, '#a7c7fb'],
  ['faded by night', 'dark', false, '#204074'],
])('an arrow is %s', (_, theme, active, stroke) => {
  // `fade` reads the theme from this class when it is called, so it has to be set before the edge
  // is made.
  document.documentElement.className = theme
  expect(makeWorkflowEdge('videos', 'edit', '#3b82f6', active)).toEqual({
    id: 'videos-edit',
    source: 'videos',
    target: 'edit',
    animated: false,
    markerEnd: { type: 'arrowclosed', width: 18, height: 18, color: stroke },
    style: { stroke, strokeWidth: 1.5 },
  })
})

/*
 * Checks how clips are dragged: which of the selected ones move, how far, onto which lane, and to
 * which time an edge snaps.
 */
import { expect, test } from 'vitest'
import { sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { movableClipIds, moveClips } from './moveClips'
import { snapEdges } from './snapping'
import { addTrack, toggleTrackFlag } from './tracks'

const clips = [
  sampleClip('a', 1, 2),
  sampleClip('b', 4, 2),
  sampleClip('c', 8, 2, { trackId: 'a1', assetId: 'song' }),
]
const withLanes = addTrack(sampleDocument(clips, { selectedClipIds: ['a', 'b', 'c'] }), 'visual')
const document = toggleTrackFlag(withLanes, 'a1', 'locked')
const newLane = document.tracks[0]?.id

test('what is selected moves together, but for what is locked, and stops together at the beginning', () => {
  const ids = movableClipIds(document)
  expect(ids).toEqual(['a', 'b'])
  // Clip "a" has just 1 s before it, so -2 becomes -1 for both and their distance of 3 s stays.
  // Clip "b" alone is named for the new lane.
  const moved = moveClips(document, ids, -2, { clipId: 'b', trackId: newLane })
  expect(moved.clips.map(({ startSec, trackId }) => [startSec, trackId])).toEqual([
    [0, 'v1'],
    [3, newLane],
    [8, 'a1'],
  ])
})

test.each([
  ['of sound', 'a1'],
  ['that is gone', 'gone'],
])('a film stays on its lane when it is dragged over one %s', (_, trackId) => {
  const [moved] = moveClips(document, ['a'], 0, { clipId: 'a', trackId }).clips
  expect(moved?.trackId).toBe('v1')
})

// In the second case both edges are 0.25 s from a time; the start wins although the time near the
// end is listed first. In the last one, 1 s exceeds the reach of 0.5.
test.each([
  ['the nearest time', [5.1], [4.9, 5, 5.15], 5.15],
  ['what its start is near to, before what its end is as near to', [3.75, 6.25], [6, 4], 4],
  ['nothing that is out of reach', [2], [1, 3], null],
])('a clip snaps to %s', (_, edges, times, guide) => {
  expect(snapEdges(edges, times, 0.5).guide).toBe(guide)
})

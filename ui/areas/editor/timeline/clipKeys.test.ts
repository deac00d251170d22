/*
 * Checks where the arrow keys, Tab and Shift lead among three films in a row and a sound below.
 * The clips are listed out of order, so a result that relied on the list instead of the start
 * times would fail.
 */
import { expect, test } from 'vitest'
import { deleteClips } from '../document/clipList'
import { splitClip } from '../document/cutClips'
import { type EditorDocument, findClip, select } from '../document/editorDocument'
import { rippleDelete } from '../document/filmRow'
import { sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { clipForTab, clipTowards, selectOnTo } from './clipKeys'

/** Three films that follow each other, though they were not added so, and a sound below them. */
const DOCUMENT = sampleDocument([
  sampleClip('C', 8, 4),
  sampleClip('A', 0, 4),
  sampleClip('B', 4, 4),
  sampleClip('sound', 5, 2, { trackId: 'a1' }),
])
/**
 * Gives the document's own object, which matters because the lane is searched by identity.
 */
const clip = (id: string, document = DOCUMENT) => findClip(document, id) ?? sampleClip(id, 0, 0)

// The way up from the sound is judged by its middle, 5 + 2 / 2 = 6. B lasts from 4 to 8 and is on
// then, while A and C are each 2 seconds away.
test.each([
  ['A', 'ArrowRight', 'B'],
  ['C', 'ArrowLeft', 'B'],
  ['C', 'ArrowRight', undefined],
  ['C', 'Home', 'A'],
  ['A', 'End', 'C'],
  ['C', 'ArrowDown', 'sound'],
  ['sound', 'ArrowUp', 'B'],
  ['A', 'ArrowUp', undefined],
])('from %s, %s leads to %s', (from, key, to) => {
  expect(clipTowards(DOCUMENT, clip(from), key)?.id).toBe(to)
})

test('whoever goes on with Shift selects all on the way, and leaves them out on the way back', () => {
  const toEnd = selectOnTo(select(DOCUMENT, ['A']), clip('A'), clip('C'))
  expect(toEnd.selectedClipIds).toEqual(['A', 'B', 'C'])
  const back = selectOnTo(toEnd, clip('C'), clip('B'))
  expect(back.selectedClipIds).toEqual(['A', 'B'])
})

/**
 * Cuts C at 9, which leaves 1 second of it, and then `rest`.
 */
const cutC = (all: EditorDocument) => splitClip(all, clip('C'), 9, ['C', 'rest'])

test.each<[string, (document: EditorDocument) => EditorDocument, string | undefined]>([
  ['is deleted', (all) => deleteClips(all, ['B']), 'C'],
  ['is deleted with its gap', (all) => rippleDelete(all, ['B']), 'C'],
  ['is deleted before short ones', (all) => rippleDelete(cutC(all), ['B']), 'C'],
  ['is deleted with the rest of its lane', (all) => deleteClips(all, ['A', 'B', 'C']), 'sound'],
  ['is deleted with all others', (all) => ({ ...all, clips: [] }), undefined],
  ['is not selected any more', (all) => select(all, []), 'B'],
])('when the clip that the keyboard is on %s, it goes on from there', (_, change, next) => {
  // B is taken from the unchanged document, so its start of 4 is known even after it is deleted. C
  // at 8 is the next in its lane; once that lane is empty, the sound at 5 is.
  expect(clipForTab(change(select(DOCUMENT, ['B'])), clip('B'))?.id).toBe(next)
})

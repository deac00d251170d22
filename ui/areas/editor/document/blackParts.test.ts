/*
 * Checks where a video counts as black and when closing the gaps between films is worth it. Each
 * case builds a document from short clip helpers, compares its black parts, closes the gaps and
 * compares what is left once the music is cut to the pictures. The last test repeats this with the
 * film lane hidden or locked.
 */
import { expect, test } from 'vitest'
import type { EditorClip } from '../../../../common/editor'
import { SAMPLE_ASSETS, sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { textSpec } from '../presets/texts'
import { blackParts, closeBlackGaps } from './blackParts'
import type { EditorDocument } from './editorDocument'
import { makeOverlayClip } from './overlays'
import { endMusic } from './sounds'
import { createTrack, toggleTrackFlag } from './tracks'

const FRAME = 1 / 30
const VOICE = { id: 'voice', name: 'a.wav', kind: 'audio', filePath: '/shop/voices/a.wav' } as const
const assets = [...SAMPLE_ASSETS, { ...VOICE, durationSec: 60, width: 0, height: 0 }]

/** With a lane above the films. */
const documentOf = (...clips: EditorClip[]): EditorDocument => {
  // Photos, texts and shapes go on the added lane, so they can overlap the films without sharing
  // their row.
  const { tracks, ...document } = sampleDocument(clips, { assets })
  return { ...document, tracks: [{ ...createTrack('visual', 2), id: 'top' }, ...tracks] }
}
const film = (from: number, to: number) => sampleClip(`film ${from}`, from, to - from)
const photo = (from: number, to: number) =>
  sampleClip(`photo ${from}`, from, to - from, { trackId: 'top', assetId: 'photo' })
const sound = (assetId: string, to: number) =>
  sampleClip(assetId, 0, to, { trackId: 'a1', assetId })
const above = (from: number, to: number) => ({
  trackId: 'top',
  startSec: from,
  durationSec: to - from,
})
const text = (from: number, to: number) =>
  makeOverlayClip({ ...above(from, to), text: textSpec('Sale', 96, 900) })
/**
 * The width is always that of the full picture, so the height alone decides: 1920 hides the black,
 * 400 leaves it visible around the shape.
 */
const box = (from: number, to: number, heightPx: number) => {
  const shape = { kind: 'rectangle', widthPx: 1080, heightPx, cornerRadius: 0 } as const
  const look = { fill: '#ff0000', stroke: null, strokeWidth: 0 }
  return makeOverlayClip({ ...above(from, to), shape: { ...shape, ...look } })
}

/** As in "5-8". */
const partsOf = (document: EditorDocument) =>
  blackParts(document).map(({ startSec, endSec }) =>
    [startSec, endSec].map((sec) => Math.round(sec * 100) / 100).join('-'),
  )

const CLOSED = 'the gaps are closed'
const LEFT = 'nothing is closed'

// Each row gives the clips, the black parts, whether gaps are closed, and the parts left after
// that. In the first, the song outlasts the film by 0.4 seconds, less than the half second that
// counts at the end. With the voice, closing 3-4 would move the second film to 3-7 and leave 7-8
// black instead, so nothing is gained. With the photo, one film gap is not black, and that keeps
// the other from being closed too.
test.each<[string, EditorClip[], string[], string, string[]]>([
  [
    'at the beginning, and for a single frame',
    [film(1, 4), film(4 + FRAME, 9), sound('song', 9.4)],
    ['0-1', '4-4.03'],
    CLOSED,
    [],
  ],
  ['behind the last film, with a text', [film(0, 5), text(4, 8)], ['5-8'], LEFT, ['5-8']],
  [
    'while a song is heard, but not with the last text',
    [film(0, 3), film(4, 8), text(6, 8), sound('song', 180)],
    ['3-4', '8-180'],
    CLOSED,
    [],
  ],
  [
    'as long as a voice is heard, wherever the films are',
    [film(0, 3), film(4, 8), sound('voice', 8)],
    ['3-4'],
    LEFT,
    ['3-4'],
  ],
  [
    'in one gap, while a photo fills the other',
    [film(0, 3), photo(3, 5), film(5, 8), film(9, 12)],
    ['8-9'],
    LEFT,
    ['8-9'],
  ],
  ['nowhere beneath a photo', [film(0, 3), film(5, 8), photo(0, 8)], [], LEFT, []],
  [
    'around a shape, but not where that fills the picture',
    [film(0, 3), box(3, 5, 1920), box(5, 8, 400)],
    ['5-8'],
    LEFT,
    ['5-8'],
  ],
  [
    'by choice beneath texts alone',
    [text(1, 3), text(4, 8), sound('song', 20)],
    ['8-20'],
    LEFT,
    [],
  ],
  ['by choice where there is only a song', [sound('song', 20)], [], LEFT, []],
])('a video is black %s', (_, clips, parts, outcome, left) => {
  const document = documentOf(...clips)
  expect(partsOf(document)).toEqual(parts)
  const closed = closeBlackGaps(document)
  // When nothing is closed the very same object comes back, so identity tells the two outcomes
  // apart.
  expect(closed === document ? LEFT : CLOSED).toBe(outcome)
  // Closing gaps doesn't shorten a song. Its black end, such as 8-180, only goes when the music is
  // ended with the pictures.
  expect(partsOf(endMusic(closed))).toEqual(left)
})

test('films are seen nowhere on a hidden lane, and stay where they are on a locked one', () => {
  const document = documentOf(film(0, 3), film(5, 8), text(0, 2))
  // The hidden films still count as films of the document, so the text isn't taken to be on black
  // by choice, and the whole length is black.
  expect(partsOf(toggleTrackFlag(document, 'v1', 'hidden'))).toEqual(['0-8'])
  for (const flag of ['hidden', 'locked'] as const) {
    const other = toggleTrackFlag(document, 'v1', flag)
    // There is a gap at 3-5 to close, yet the document must come back untouched.
    expect(closeBlackGaps(other)).toBe(other)
  }
})

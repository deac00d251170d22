import { expect, test } from 'vitest'
import { sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { isHeard, shownClips, shownIn, videoEndSec } from './shownClips'
import { createTrack } from './tracks'

const spansOf = (document: Parameters<typeof shownClips>[0]) =>
  shownClips(document).map(({ clip, spans }) => [
    clip.id,
    ...spans.map(({ startSec, endSec }) => [startSec, endSec]),
  ])

test('of clips that overlap on a lane, the one that began last is seen', () => {
  const document = sampleDocument([
    sampleClip('short', 3, 2),
    sampleClip('long', 0, 10),
    sampleClip('never', 6, 1),
    sampleClip('same start', 6, 2),
  ])
  expect(spansOf(document)).toEqual([
    ['long', [0, 3], [5, 6], [8, 10]],
    ['short', [3, 5]],
    ['same start', [6, 8]],
  ])
})

test('the first lane lies on top, and a hidden one is not seen', () => {
  const tracks = ['top', 'hidden', 'low'].map((id) => ({
    ...createTrack('visual', 1),
    id,
    hidden: id === 'hidden',
  }))
  const clips = tracks.map(({ id }) => sampleClip(`on ${id}`, 0, 1, { trackId: id }))
  const document = sampleDocument(clips, { tracks })
  expect(shownIn(document, 0).map(({ id }) => id)).toEqual(['on low', 'on top'])
  expect(shownIn(document, 30)).toEqual([])
})

test('the video ends with the last clip that is seen or heard', () => {
  const [visual, sound] = sampleDocument([]).tracks
  if (!visual || !sound) throw new Error('The sample has lost its lanes.')
  const document = sampleDocument(
    [
      sampleClip('hidden', 0, 5),
      sampleClip('silent', 0, 9, { silent: true }),
      sampleClip('frozen', 0, 8, { freeze: { sourceSec: 1 } }),
      sampleClip('muted', 0, 7, { trackId: 'a1', assetId: 'song' }),
    ],
    {
      tracks: [
        { ...visual, hidden: true },
        { ...sound, muted: true },
      ],
    },
  )
  const heard = document.clips.filter((clip) => isHeard(document, clip)).map(({ id }) => id)
  expect(heard).toEqual(['hidden'])
  expect(videoEndSec(document)).toBe(5)
  expect(videoEndSec(sampleDocument([]))).toBe(0)
})

/*
 * Checks which clips are seen and heard at which times, once overlaps, the order of lanes, and
 * hidden or muted lanes are taken into account. It also checks the still copies that stand beneath
 * a clip while it comes or goes, and where the video ends as a result. Times are given in seconds
 * and frames, with 30 frames to a second.
 */
import { expect, test } from 'vitest'
import { NUMBERS } from '../../../../common/arithmetic'
import type { EditorClip } from '../../../../common/editor'
import { framesOf, pictureSecAt } from '../../../../common/editor/frames'
import { motionAt } from '../../../../common/editor/motions'
import { sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { textSpec } from '../presets/texts'
import { heardClips, heardIn, shownClips, shownIn, videoEndSec } from './shownClips'
import { createTrack } from './tracks'

const spansOf = (document: Parameters<typeof shownClips>[0]) =>
  shownClips(document).map(({ clip, spans }) => [
    clip.id,
    ...spans.map(({ startSec, endSec }) => [startSec, endSec]),
  ])

test('of clips that overlap on a lane, the one that began last is seen', () => {
  // "never" and "same start" both begin at 6, and the one later in the list wins, so "never" has
  // no span at all. "long" shows again wherever nothing covers it.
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

const FADE = { kind: 'fade', durationSec: 0.5 } as const
const POP = { kind: 'pop', durationSec: 0.5 } as const

/** What stands still beneath others, and between which frames. */
const heldIn = (...clips: EditorClip[]) =>
  shownClips(sampleDocument(clips))
    .filter(({ isHeld }) => isHeld)
    .map(({ clip }) => {
      const { first, end } = framesOf(clip)
      // A still's id is that of its clip, a space and its first frame, so the part before the
      // space tells whose it is.
      return [clip.id.split(' ')[0], first, end]
    })

test('while a film comes or goes, its neighbour stands still beneath it', () => {
  const before = sampleClip('before', 0, 1)
  const coming = sampleClip('coming', 1, 1, { transition: FADE })
  // The fade takes 0.5 s from second 1, which is frames 30 to 45, though "before" itself ends at
  // 30.
  expect(heldIn(before, coming)).toEqual([['before', 30, 45]])
  expect(heldIn(before, { ...coming, startSec: 1.1 })).toEqual([]) // they don't touch
  // A transition can't outlast its clip: 0.3 s leaves 9 frames.
  expect(heldIn(before, { ...coming, durationSec: 0.3 })).toEqual([['before', 30, 39]])
  expect(heldIn({ ...before, durationSec: 5 }, coming)).toEqual([['before', 30, 45]])
  expect(heldIn({ ...before, fadeOutSec: 0.4 }, coming)).toEqual([]) // it is gone by then
  const text = { text: textSpec('Sale', 96, 900), assetId: '' }
  expect(heldIn({ ...before, ...text }, { ...coming, ...text })).toEqual([])

  const going = { ...before, exit: POP }
  // Here it is the later film that stands still, ahead of its own start, under the 15 frames in
  // which the first one goes.
  expect(heldIn(going, { ...coming, transition: undefined })).toEqual([['coming', 15, 30]])
  // When both are animated, the exit gets no still beneath it; just the entrance does.
  expect(heldIn(going, coming)).toEqual([['before', 30, 45]])
})

test('what stands still looks as it did last', () => {
  const motion = { kind: 'zoomIn', intensity: 1 } as const
  // The film before is held from second 2, where it ends and the next one fades in.
  const [still] = shownClips(
    sampleDocument([
      sampleClip('before', 0, 2, { motion, exit: POP, inSec: 3, speed: 2 }),
      sampleClip('coming', 2, 1, { fadeInSec: 0.5, assetId: 'photo' }),
    ]),
  ).filter(({ isHeld, clip }) => isHeld && clip.startSec === 2)
  if (!still) throw new Error('Nothing stands still.')
  const frame = { width: 1080, height: 1920 }
  // Asked for 0.2 s into the still, the motion answers with the state in which it was stopped.
  expect(motionAt(NUMBERS, still.clip, 0.2, frame).scale).toBe(1.3)
  expect(still.clip.transform.scale).toBeCloseTo(0.55)
  // Frame 65 is past the film's end at 60, so its last frame, 59, must show. The middle of that is
  // at 59.5 / 30 s, and speed 2 makes it 59.5 / 15 s of the source.
  expect(pictureSecAt(still.clip, 65)).toBeCloseTo(3 + 59.5 / 15)
})

test('of films that overlap on a lane only the seen one is heard, but all sounds are', () => {
  const song = { trackId: 'a1', assetId: 'song' }
  const document = sampleDocument([
    sampleClip('film', 0, 4),
    sampleClip('over it', 1, 1),
    sampleClip('music', 0, 4, song),
    sampleClip('voice', 1, 1, song),
  ])
  // "over it" splits the film into 0 to 1 and 2 to 4 s, while the two sounds overlap on their lane
  // without cutting each other.
  const spans = heardClips(document).map(({ clip, spans }) => [clip.id, spans.length])
  expect(spans).toEqual([
    ['film', 2],
    ['over it', 1],
    ['music', 1],
    ['voice', 1],
  ])
  expect(heardIn(document, 45).map(({ id }) => id)).toEqual(['over it', 'music', 'voice'])
})

test('the first lane lies on top, and a hidden one is not seen', () => {
  const tracks = ['top', 'hidden', 'low'].map((id) => ({
    ...createTrack('visual', 1),
    id,
    hidden: id === 'hidden',
  }))
  const clips = tracks.map(({ id }) => sampleClip(`on ${id}`, 0, 1, { trackId: id }))
  const document = sampleDocument(clips, { tracks })
  // The lowest clip comes first in the result, the reverse of the order of the lanes.
  expect(shownIn(document, 0).map(({ id }) => id)).toEqual(['on low', 'on top'])
  // Frame 30 is second 1, where the clips end, and the end no longer belongs to them.
  expect(shownIn(document, 30)).toEqual([])
})

test('the video ends with the last clip that is seen or heard', () => {
  const [visual, sound] = sampleDocument([]).tracks
  if (!visual || !sound) throw new Error('The sample has lost its lanes.')
  const document = sampleDocument(
    [
      sampleClip('hidden', 0, 5),
      sampleClip('silent', 5, 4, { silent: true }),
      sampleClip('frozen', 9, 8, { freeze: { sourceSec: 1 } }),
      sampleClip('muted', 0, 7, { trackId: 'a1', assetId: 'song' }),
    ],
    {
      tracks: [
        { ...visual, hidden: true },
        { ...sound, muted: true },
      ],
    },
  )
  // Hiding a lane doesn't silence it, so "hidden" still counts up to 5 s. The others are neither
  // seen nor heard and don't lengthen the video, though one reaches 17 s.
  const heard = heardClips(document).map(({ clip }) => clip.id)
  expect(heard).toEqual(['hidden'])
  expect(videoEndSec(document)).toBe(5)
  expect(videoEndSec(sampleDocument([]))).toBe(0)
})

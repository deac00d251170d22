/*
 * Checks cutting, trimming, freezing and speeding up of clips, above all that the time on the
 * timeline and the seconds taken from the file stay in step. Most cases start from one clip that
 * plays at double speed, forwards or backwards, because a mix-up of speed or direction shows at
 * once in its numbers. A photo stands for files without a length of their own, whose in and out
 * times a trim leaves alone.
 */
import { expect, test } from 'vitest'
import type { EditorClip } from '../../../../common/editor'
import { SAMPLE_ASSETS, sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { endOf, sourceTimeAt } from './clipTimes'
import {
  clipToSplit,
  cutToFile,
  freezeAt,
  rippleOnLane,
  splitAtPlayhead,
  trimClipEdge,
  trimToPlayhead,
  withSpeed,
} from './cutClips'
import { type EditorDocument, findClip, select } from './editorDocument'
import { createTrack, toggleTrackFlag } from './tracks'

/** Twice as fast, from the second to the 22nd second of the film. */
const fast = sampleClip('fast', 10, 10, { inSec: 2, outSec: 22, speed: 2 })
/**
 * Backwards it shows second 22 of the film at time 10 and second 2 at time 20, so dragging its
 * start changes `outSec`, not `inSec`.
 */
const reversed = { ...fast, reverse: true }
const photo = sampleClip('photo', 10, 10, { assetId: 'photo', inSec: 0, outSec: 5 })

const onlyClip = ({ clips }: EditorDocument) => clips[0] as EditorClip
const times = ({ startSec, durationSec, inSec, outSec }: EditorClip) => [
  startSec,
  durationSec,
  inSec,
  outSec,
]

test.each([
  ['a clip', fast],
  ['a reversed clip', reversed],
])('%s shows the same after every cut', (_, clip) => {
  const document = sampleDocument([clip])
  const pieces = [
    ...splitAtPlayhead(document, 13).clips,
    onlyClip(trimToPlayhead(document, 'fast', 'start', 13)),
    onlyClip(trimToPlayhead(document, 'fast', 'end', 13)),
    trimClipEdge(document, clip, 'start', 9.5),
    trimClipEdge(document, clip, 'end', 25),
  ]
  expect(pieces.map(({ startSec, durationSec }) => [startSec, durationSec])).toEqual([
    [10, 3],
    [13, 7],
    [13, 7],
    [10, 3],
    [9.5, 10.5],
    // Backwards, the film is over after its first second.
    clip.reverse ? [10, 11] : [10, 15],
  ])
  for (const piece of pieces) {
    for (const sec of [piece.startSec, endOf(piece)]) {
      // The shown second changes evenly with time, so a match at both ends means a match in
      // between. For a piece that was made longer, the formula simply runs on past the ends of the
      // old clip.
      expect(sourceTimeAt(piece, sec)).toBeCloseTo(sourceTimeAt(clip, sec))
    }
    expect(piece.outSec - piece.inSec).toBeCloseTo(piece.durationSec * piece.speed)
  }
})

test('a clip that is cut fades and flies only at its own ends', () => {
  const pop = { kind: 'pop', durationSec: 0.5 } as const
  const clip = { ...fast, fadeInSec: 5, fadeOutSec: 1, transition: pop, exit: pop }
  const { clips, selectedClipIds } = splitAtPlayhead(sampleDocument([clip]), 13)
  // The head is three seconds long, which caps its fade of 5. The tail keeps its fade of 1, as it
  // lasts seven seconds.
  expect(clips).toMatchObject([
    { fadeInSec: 3, fadeOutSec: 0, transition: pop, exit: undefined },
    { fadeInSec: 0, fadeOutSec: 1, transition: undefined, exit: pop },
  ])
  expect(selectedClipIds).toEqual([clips[1]?.id])
})

test('the words of a text light up when they are spoken, also after a cut', () => {
  const words = [{ text: 'one', startSec: 4, endSec: 5 }]
  const text = sampleClip('text', 0, 8, { assetId: '', karaoke: { words, color: '#ffe14d' } })
  const after = onlyClip(trimToPlayhead(sampleDocument([text]), 'text', 'start', 3))
  // Words are timed from the start of their text, so taking away three seconds at the front moves
  // them from 4 to 1.
  expect(after.karaoke?.words).toEqual([{ text: 'one', startSec: 1, endSec: 2 }])
})

test.each([
  [10.3, 'fast'], // too near to the start of both
  [10.31, 'head'],
  [19.7, 'fast'],
])('a cut at %f leaves no piece that is too short', (sec, first) => {
  const { clips } = splitAtPlayhead(sampleDocument([fast]), sec)
  // Both pieces get new ids, so a first clip that is still called 'fast' means that nothing was
  // cut. The limits themselves, 10.3 and 19.7, are excluded.
  expect(clips[0]?.id === 'fast').toBe(first === 'fast')
})

test('the primary clip is cut, or else the film, what lies above it, or a sound', () => {
  const lanes = ['small', 'films', 'back', 'sound'].map((id) => ({
    ...createTrack(id === 'sound' ? 'audio' : 'visual', 1),
    id,
  }))
  const on = (trackId: string, from: number, to: number, assetId = 'photo') =>
    sampleClip(`${trackId} ${from}`, from, to - from, { trackId, assetId })
  const clips = [
    ...[on('sound', 0, 20, 'song'), on('back', 0, 10), on('small', 4, 9)],
    ...[on('films', 0, 5), on('films', 5, 9)],
  ]
  const document = sampleDocument(clips, { tracks: lanes })
  const cutAt = (sec: number, ...ids: string[]) => clipToSplit(select(document, ids), sec)?.id
  // At 5 the second film has only just begun and can't be split, so the clip above it is taken. At
  // 9.5 the upper lanes are empty, and at 15 just the sound is left.
  expect([3, 5, 9.5, 15].map((sec) => cutAt(sec))).toEqual([
    ...['films 0', 'small 4', 'back 0', 'sound 0'],
  ])
  // A selected clip goes first only if it can be split at this time: the small one starts at 4, so
  // at 3 the film is cut.
  expect([cutAt(3, 'sound 0'), cutAt(3, 'small 4')]).toEqual(['sound 0', 'films 0'])
  const locked = toggleTrackFlag(select(document, ['films 0']), 'films', 'locked')
  expect(clipToSplit(locked, 3)?.id).toBe('back 0')
})

// Expected are start, length, in and out. At double speed, the two unused seconds before the clip
// give one second on the timeline, so its start gets to 9. At the other end, (3600 - 22) / 2 adds
// 1789 seconds to the length of 10.
test.each<[string, EditorClip, 'start' | 'end', number, number[]]>([
  ['the beginning of its film', fast, 'start', 0, [9, 11, 0, 22]],
  ['the end of its film', fast, 'end', 9000, [10, 1799, 2, 3600]],
  ['the end of its film, backwards', reversed, 'start', 0, [0, 20, 2, 42]],
  ['the shortest length', fast, 'end', 0, [10, 0.3, 2, 2.6]],
  ['an hour for a photo', photo, 'end', 9000, [10, 3600, 0, 5]],
  ['the beginning of the timeline', photo, 'start', -5, [0, 20, 0, 5]],
])('an end can be dragged as far as %s', (_, clip, side, sec, expected) => {
  const trimmed = times(trimClipEdge(sampleDocument([clip]), clip, side, sec))
  for (const [index, time] of expected.entries()) expect(trimmed[index]).toBeCloseTo(time)
})

test.each<[number, EditorClip, number[] | undefined]>([
  [21.95, fast, [10, 10, 2, 22]], // another copy of the same film
  [12, fast, [10, 5, 2, 12]],
  [12, reversed, [15, 5, 2, 12]],
  [2.5, fast, undefined],
  [1, photo, [10, 10, 0, 5]],
])(
  'of a file that is only %f seconds long, a clip keeps what there is',
  (durationSec, clip, expected) => {
    const assets = SAMPLE_ASSETS.map((asset) => ({ ...asset, durationSec }))
    const { clips } = cutToFile(sampleDocument([clip], { assets }), clip.assetId)
    // With 12 seconds of film, ten are missing, which is five at double speed; backwards they go
    // from the start. With 2.5 seconds, a quarter of a second would remain, less than the shortest
    // length, so the clip goes and the result is undefined.
    expect(clips[0] && times(clips[0])).toEqual(expected)
  },
)

test('what follows a removed clip moves up, and all else stays', () => {
  const document = sampleDocument([
    ...[sampleClip('gone', 4, 2), sampleClip('inside', 5, 1), sampleClip('next', 6, 1)],
    ...[sampleClip('later', 7, 1), sampleClip('sound', 6, 1, { trackId: 'a1' })],
  ])
  const { clips } = rippleOnLane(document, 'gone')
  const starts = clips.map(({ id, startSec }) => `${id} ${startSec}`)
  // The removed clip ends at 6 and lasted two seconds. What begins at 6 or later on its lane moves
  // up by two; the clip at 5 began before that end and stays.
  expect(starts).toEqual(['inside 5', 'next 4', 'later 5', 'sound 6'])
})

test.each([
  [fast, 12, 6],
  [reversed, 12, 18],
  [fast, 0, 2],
])('a clip stands still at the picture that is seen', (clip, sec, sourceSec) => {
  const frozen = findClip(freezeAt(sampleDocument([clip]), 'fast', sec), 'fast')
  // Time 12 is four seconds of film into the clip: 2 + 4 forwards, 22 - 4 backwards. Time 0 lies
  // before the clip and is held at its `inSec`.
  expect(frozen).toMatchObject({ freeze: { sourceSec }, reverse: undefined })
})

test('another speed shows the same of the film', () => {
  // Twenty seconds of film at a quarter of the speed take 80.
  expect(times(withSpeed(fast, 0.25))).toEqual([10, 80, 2, 22])
})

/*
 * Runs lists of raw commands through the sanitizer and then over a small sample document, and
 * compares the resulting clips, lanes and counts. Unless a test passes its own document, that is a
 * film on the timeline from second 2 to 12 and a song from 0 to 20, with the playhead at second 1.
 * The tests cover aliases, voices and locked lanes, changes to one clip, new overlays, and the
 * order of the lanes.
 */
import { expect, test } from 'vitest'
import type { EditorClip } from '../../../../../common/editor'
import type { EditorDocument } from '../../document/editorDocument'
import { toggleTrackFlag } from '../../document/tracks'
import { sampleClip, sampleDocument } from '../../gallery/sampleDocument'
import { sanitizeAiCommands } from './aiCommands'
import { applyAiCommands } from './applyAiCommands'

const song = sampleClip('song', 0, 20, { trackId: 'a1', assetId: 'song' })
const film = sampleClip('film', 2, 10, { inSec: 5, outSec: 15 })

const apply = (
  commands: object[],
  document = sampleDocument([film, song]),
  spokenClipIds: string[] = [],
) => applyAiCommands(document, sanitizeAiCommands(commands), { playheadSec: 1, spokenClipIds })

const clipOf = ({ clips }: EditorDocument, id: string) => clips.find((clip) => clip.id === id)

test('an alias stands for the new clip, and only from then on', () => {
  const { document, applied, skipped } = apply([
    { op: 'delete', clipId: 'tail' },
    { op: 'split', clipId: 'film', atSec: 2.2 },
    { op: 'split', clipId: 'film', atSec: 6, as: 'tail' },
    { op: 'speed', clipId: 'tail', rate: 2 },
    { op: 'duplicate', clipId: 'tail', as: 'copy' },
    { op: 'detachAudio', clipId: 'copy', as: 'sound' },
    { op: 'detachAudio', clipId: 'copy' },
    { op: 'volume', clipId: 'sound', level: 0.5 },
  ])
  // Skipped are the delete, as no clip is called tail yet, the split at 2.2, which would leave a
  // first part of 0.2 seconds, and the second detaching of the same sound.
  expect([applied.length, skipped]).toEqual([5, 3])
  const times = document.clips.map(({ startSec, durationSec, inSec, outSec, volume }) => ({
    at: [startSec, durationSec],
    source: [inSec, outSec],
    volume,
  }))
  // The split at 6 leaves 4 and 6 seconds; double speed makes the 6 into 3, so the copy behind it
  // begins at 9. Only the detached sound gets the lower volume.
  expect(times).toEqual([
    { at: [2, 4], source: [5, 9], volume: 1 },
    { at: [6, 3], source: [9, 15], volume: 1 },
    { at: [0, 20], source: [0, 20], volume: 1 },
    { at: [9, 3], source: [9, 15], volume: 1 },
    { at: [9, 3], source: [9, 15], volume: 0.5 },
  ])
  expect(clipOf(document, 'film')?.durationSec).toBe(4)
})

test('a voice is never cut, music is, and nothing on a locked lane is changed', () => {
  const onSong = (...ops: object[]) => ops.map((op) => ({ clipId: 'song', ...op }))
  const refused = onSong(
    { op: 'trim', durationSec: 3 },
    { op: 'split', atSec: 5 },
    { op: 'delete' },
    { op: 'speed', rate: 2 },
    { op: 'color', preset: 'warm' },
  )
  const allowed = onSong(
    { op: 'move', startSec: 1 },
    { op: 'fade', outSec: 99 },
    { op: 'audioFx', duck: true },
  )
  // The first three are refused because the song is spoken, speed and colour because it is a
  // sound. The fade of 99 seconds is cut to the 20 that the clip lasts.
  const { document, applied } = apply([...refused, ...allowed], undefined, ['song'])
  expect(applied.map(({ op }) => op)).toEqual(['move', 'fade', 'audioFx'])
  expect(clipOf(document, 'song')).toMatchObject({ startSec: 1, fadeOutSec: 20 })
  const copied = [
    { clipId: 'song', op: 'duplicate', as: 'copy' },
    { clipId: 'copy', op: 'delete' },
  ]
  // The copy of a voice is a voice too, so it can't be deleted.
  expect(apply(copied, undefined, ['song']).skipped).toBe(1)
  // Once it is no voice, the trim to 3 seconds puts second 5 outside the song, so the split fails;
  // after the delete, no song is left for the last two.
  expect(apply(refused).applied.map(({ op }) => op)).toEqual(['trim', 'delete'])
  const locked = toggleTrackFlag(document, 'a1', 'locked')
  // A1 is locked and V9 names no lane, so neither gap command can be followed.
  const all = [...allowed, { op: 'closeGaps', track: 'A1' }, { op: 'closeGaps', track: 'V9' }]
  expect(apply(all, locked)).toEqual({ document: locked, applied: [], skipped: 5 })
})

// Each row holds the end of the test's name, the command, the fields expected and, if need be,
// fields that the film starts with. In the freeze row, 10 seconds at double speed end at second 25
// of the file, and second 100 is clamped to that end.
test.each<[string, object, Partial<EditorClip>, Partial<EditorClip>?]>([
  [
    'as long as its file goes',
    { op: 'trim', inSec: 3598, durationSec: 9 },
    { durationSec: expect.closeTo(2) },
  ],
  [
    'at its usual place',
    { op: 'trim', durationSec: 4 },
    { startSec: 2, inSec: 5, outSec: 9, fadeInSec: 4 },
    { fadeInSec: 6 },
  ],
  [
    'from its end, as it is seen',
    { op: 'trim', durationSec: 4 },
    { inSec: 11, outSec: 15 },
    { reverse: true },
  ],
  [
    'by the picture that is seen there',
    { op: 'freeze', atSec: 100 },
    { freeze: { sourceSec: 25 }, reverse: undefined },
    { speed: 2, outSec: 25, freeze: { sourceSec: 6 } },
  ],
  [
    'whole, when nothing is cut off any more',
    { op: 'crop', left: 0, top: 0 },
    { crop: undefined },
    { crop: { x: 0.2, y: 0.1, width: 0.8, height: 0.9 } },
  ],
  [
    'small in a corner',
    { op: 'pip', corner: 'topRight' },
    { transform: expect.objectContaining({ scale: 0.32, x: expect.closeTo(311.2) }) },
  ],
])('a clip is changed %s', (_, command, expected, own) => {
  const document = sampleDocument([{ ...film, ...own }])
  const { clips } = apply([{ clipId: 'film', ...command }], document).document
  expect(clips[0]).toMatchObject(expected)
})

test('texts at the same time get lanes of their own, and the labels stay those that were told', () => {
  const text = { op: 'addText', content: 'Sale', as: 't1', style: { sizePx: 999, box: '#000000' } }
  const { document } = apply([
    text,
    { op: 'addEmoji', emoji: '🔥', atSec: 1, durationSec: 2, offsetY: -100 },
    { op: 'addShape', kind: 'arrow', atSec: 1, style: { radius: 5, rotation: 90 } },
    { op: 'setText', clipId: 't1', style: { box: null, offsetY: 7 } },
    { op: 'move', clipId: 'film', startSec: 30 },
    { op: 'duplicate', clipId: 'film' },
    { op: 'closeGaps', track: 'V1' },
  ])
  // Only v1 and a1 are compared by id; the three new lanes above them show as their kind.
  expect(document.tracks.map(({ id, kind }) => (/^[va]1$/.test(id) ? id : kind))).toEqual([
    ...['visual', 'visual', 'visual', 'v1', 'a1'],
  ])
  const added = document.clips.slice(2)
  expect(added).toMatchObject([
    {
      startSec: 1,
      durationSec: 4,
      transform: { y: 7 },
      text: { content: 'Sale', fontSize: 260, background: null },
    },
    { startSec: 1, durationSec: 2, text: { fontSize: 200 }, transform: { y: -100 } },
    { shape: { kind: 'arrow', cornerRadius: 5 }, transform: { rotation: 90 } },
    { startSec: 40 },
  ])
  expect(new Set(added.slice(0, 3).map(({ trackId }) => trackId)).size).toBe(3)
  expect(clipOf(document, 'film')?.startSec).toBe(30) // only V1 as it was has been packed
})

test('a clip goes over all others or below them, and a sound is never seen', () => {
  const alone = sampleDocument([film])
  const front = { op: 'layer', clipId: 'film', to: 'front' }
  expect(apply([front], alone).skipped).toBe(1)
  const [other, heard] = [sampleClip('other', 3, 2), { ...film, id: 'heard', trackId: 'a1' }]
  const both = sampleDocument([film, other, heard])
  // With the sound lane on top, the film still has to get a new lane above it: it shares v1 with
  // the other clip, so being on the foremost visual lane isn't enough.
  const { document, skipped } = apply(
    [front, { op: 'layer', clipId: 'other', to: 'back' }, { ...front, clipId: 'heard' }],
    { ...both, tracks: both.tracks.toReversed() },
  )
  expect(skipped).toBe(2) // the other one is the lowest already, once it is alone there
  expect(document.tracks.map(({ id }) => id)).toEqual([
    clipOf(document, 'film')?.trackId,
    'a1',
    'v1',
  ])
})

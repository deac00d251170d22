/*
 * Checks placing, pasting, deleting and packing of clips on lanes. Most tests build a small
 * document, run one editing function on it and compare the lanes as strings from top to bottom, so
 * one expectation covers the order of lanes, their names and the start of each clip. The editing
 * functions return a document instead of changing the one passed in, which lets a test use the
 * same start for several cases. Where nothing may change, `toBe` demands the very same object
 * back.
 */
import { expect, test } from 'vitest'
import type { EditorClip } from '../../../../common/editor'
import { sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { addAssetClip, addAssetClips, detachAudio, removeAsset } from './assetClips'
import { copiesOf, deleteClips, pasteClips, selectAllClips } from './clipList'
import { activeClipOnLane } from './clipTimes'
import type { EditorDocument } from './editorDocument'
import { duplicateClips, rippleDelete } from './filmRow'
import { addText } from './overlays'
import { addTrack, closeGapsOnTrack, createTrack, toggleTrackFlag } from './tracks'

/** What lies on each lane from when on, from top to bottom. */
const lanes = ({ tracks, clips }: EditorDocument) =>
  tracks.map(({ id, name }) => {
    // Clips keep the order of the document's list and are not sorted by time, so the strings also
    // show where a new clip was inserted.
    const own = clips.filter(({ trackId }) => trackId === id)
    return [name, ...own.map((clip) => `${clip.assetId || 'text'} ${clip.startSec}`)].join(', ')
  })

const one = sampleClip('one', 2, 3)
const two = sampleClip('two', 10, 3)

test('a file comes after all others of its lane, or where it is dropped', () => {
  const empty = sampleDocument([])
  const filled = ['film', 'film', 'photo', 'song'].reduce((all, id) => addAssetClip(all, id), empty)
  // The film lasts 3600 seconds, so the second one starts at 3600 and the photo at 7200. The song
  // counts on its own lane and starts at 0.
  expect(lanes(filled)).toEqual([
    'Dòng hình 1, film 0, film 3600, photo 7200',
    'Dòng tiếng 1, song 0',
  ])
  // Sound has no place among pictures, and a locked lane takes nothing in.
  const locked = toggleTrackFlag(empty, 'a1', 'locked')
  const dropped = addAssetClip(locked, 'song', { trackId: 'v1', sec: 7 })
  // The lane it was dropped on holds pictures and the one for sound is locked, so a new lane
  // appears. The time of the drop, 7, is kept.
  expect(lanes(dropped)).toEqual(['Dòng tiếng 2, song 7', 'Dòng hình 1', 'Dòng tiếng 1'])
})

test('of files that are dropped together, the pictures follow each other, and each can be dragged at once', () => {
  const place = { trackId: 'v1', sec: 3 }
  const dropped = addAssetClips(sampleDocument([]), ['photo', 'song', 'photo', 'film'], place)
  // A photo takes five seconds, hence 0, 5 and 10. The song between the photos leaves no gap in
  // their row, and the drop at 3 doesn't shift the row in this empty document.
  expect(lanes(dropped)).toEqual(['Dòng hình 1, photo 0, photo 5, film 10', 'Dòng tiếng 1, song 0'])
  expect(dropped.selectedClipIds).toHaveLength(1) // others would come along

  const text = addText(sampleDocument([]), 0)
  const below = addAssetClips(text, ['film', 'song'], { trackId: undefined, sec: 4 })
  // The text has taken the first picture lane, so the film gets a new one beneath it. `slice(1)`
  // skips the lane of the text.
  expect(lanes(below).slice(1)).toEqual(['Dòng hình 2, film 0', 'Dòng tiếng 1, song 0'])
})

test('texts lie above films, whichever comes first', () => {
  const texts = addText(addText(sampleDocument([]), 0), 2)
  const withFilms = addAssetClip(addAssetClip(texts, 'photo'), 'photo')
  const films = 'Dòng hình 3, photo 0, photo 5'
  const above = ['Dòng hình 2, text 2', 'Dòng hình 1, text 0']
  // The texts overlap, so each has its own lane, the later one on top. The photos share a third
  // lane beneath both, although it was made last.
  expect(lanes(withFilms)).toEqual([...above, films, 'Dòng tiếng 1'])
  // It begins behind the last film, not behind the text.
  const next = addAssetClip(addText(withFilms, 11), 'photo')
  expect(lanes(next).slice(0, 3)).toEqual([`${above[0]}, text 11`, above[1], `${films}, photo 10`])
  // Also those that are dropped on texts.
  const place = { trackId: texts.tracks[0]?.id, sec: 1 }
  const dropped = addAssetClips(texts, ['photo', 'photo'], place)
  expect(lanes(dropped).slice(0, 3)).toEqual([...above, 'Dòng hình 3, photo 1, photo 6'])
  // One that is dropped on sounds is no text's neighbour either.
  const onSounds = addAssetClip(withFilms, 'photo', { trackId: 'a1', sec: 10 })
  expect(lanes(onSounds).slice(0, 3)).toEqual([...above, `${films}, photo 10`])
})

test('a text that lies behind a film on its lane makes room for the next film', () => {
  // Texts get a lane of their own when added, so the clip is put on the film lane by hand to get a
  // mixed one.
  const text = { ...addText(sampleDocument([]), 6).clips[0], trackId: 'v1' } as EditorClip
  const document = sampleDocument([sampleClip('one', 2, 3), text])
  for (const place of [undefined, { trackId: 'v1', sec: 5 }]) {
    // The film ends at 5 and the photo needs the time up to 10, but the text begins at 6. The text
    // moves to a new lane above, with its start unchanged.
    expect(lanes(addAssetClip(document, 'photo', place))).toEqual([
      'Dòng hình 2, text 6',
      'Dòng hình 1, film 2, photo 5',
      'Dòng tiếng 1',
    ])
  }
})

test.each(['locked', 'hidden'] as const)('new films follow those above a %s row', (flag) => {
  const above = addTrack(sampleDocument([one]), 'visual')
  const films = addAssetClip(above, 'photo', { trackId: above.tracks[0]?.id, sec: 3 })
  const row = toggleTrackFlag(films, 'v1', flag)
  const filled = addAssetClip(addAssetClip(row, 'photo'), 'photo')
  // The photo dropped at 3 ends at 8, and the next ones start at 8 and 13. The row that is locked
  // or hidden no longer counts as the place to go on.
  expect(lanes(filled)[0]).toBe('Dòng hình 2, photo 3, photo 8, photo 13')
})

test('a copy of a photo over films is not hidden beneath them, though a text lies among them', () => {
  const text = { ...addText(sampleDocument([]), 5).clips[0], trackId: 'v1' } as EditorClip
  const photos = ['first', 'second'].map((id, index) =>
    sampleClip(id, index * 2, 2, { trackId: 'top', assetId: 'photo' }),
  )
  const { tracks } = sampleDocument([])
  const document = sampleDocument([one, text, ...photos], {
    tracks: [{ ...createTrack('visual', 2), id: 'top' }, ...tracks],
  })
  // The copy starts at 2, where its original ends, but the second photo is there already. It has
  // to go above that photo: on a lower lane, the photo or the film from 2 to 5 would cover it.
  expect(lanes(duplicateClips(document, ['first']))).toEqual([
    'Dòng hình 3, photo 2',
    'Dòng hình 2, photo 0, photo 2',
    'Dòng hình 1, film 2, text 5',
    'Dòng tiếng 1',
  ])
})

test('clips of a locked lane stay, whatever is done with all', () => {
  const document = toggleTrackFlag(sampleDocument([one, two]), 'v1', 'locked')
  // `toBe` compares identity, so an equal copy of the document would fail here.
  expect(deleteClips(document, ['one', 'two'])).toBe(document)
  expect(duplicateClips(document, ['one'])).toBe(document)
  expect(rippleDelete(document, ['one'])).toBe(document)
  expect(closeGapsOnTrack(document, 'v1')).toBe(document)
  expect(selectAllClips(document).selectedClipIds).toEqual([])
})

test('clips are pasted at the playhead, each on the kind of lane that it was on', () => {
  const detached = sampleClip('sound', 4, 3, { trackId: 'a1' })
  const document = sampleDocument([one, detached])
  const copied = copiesOf(document, ['sound', 'one'])
  // The earliest copied clip starts at 2 and lands on 20. The sound started two seconds after it
  // and therefore lands on 22.
  expect(lanes(pasteClips(document, copied, 20))).toEqual([
    'Dòng hình 1, film 2, film 20',
    'Dòng tiếng 1, film 4, film 22',
  ])
  const locked = toggleTrackFlag(document, 'a1', 'locked')
  // Copies from one lane form one group and get one lane together, even where they lie on each
  // other. That is why both sounds share the new lane at 22.
  expect(lanes(pasteClips(locked, [...copied, ...copied], 20))).toEqual([
    'Dòng tiếng 2, film 22, film 22',
    'Dòng hình 1, film 2, film 20, film 20',
    'Dòng tiếng 1, film 4',
  ])
})

test('what has no file here is not pasted', () => {
  const text = { ...one, assetId: '', text: addText(sampleDocument([]), 0).clips[0]?.text }
  const copied = copiesOf(sampleDocument([text, two]), ['one', 'two'])
  const elsewhere = sampleDocument([], { assets: [] })
  // The text needs no file and starts the copied group, so it lands on 1. The film is left out, as
  // this document has no assets.
  expect(lanes(pasteClips(elsewhere, copied, 1))[0]).toBe('Dòng hình 1, text 1')
  expect(pasteClips(elsewhere, copied.slice(1), 1)).toBe(elsewhere)
  const removed = removeAsset(sampleDocument([two]), 'film')
  // A removed file counts as absent for `pasteClips`. It is `pasteWithFiles` that takes the file
  // off the removed list before it pastes.
  expect(pasteClips(removed, copied.slice(1), 1)).toBe(removed)
})

test('texts of several lanes are all seen in another project, over its film', () => {
  const withTexts = addText(addText(sampleDocument([]), 1), 2)
  const [price, sticker] = withTexts.clips.map(({ id }) => id)
  // The ids are passed in reverse on purpose: `copiesOf` goes by the lanes, from the lowest up, so
  // the upper text is pasted last and ends up on top again.
  const copied = copiesOf(withTexts, [sticker ?? '', price ?? ''])
  const tracks = [{ ...createTrack('visual', 1), id: 'elsewhere' }]
  const film = sampleClip('film', 0, 9, { trackId: 'elsewhere' })
  const document = sampleDocument([film], { tracks })
  expect(lanes(pasteClips(document, copied, 1))).toEqual([
    'Dòng hình 3, text 2',
    'Dòng hình 2, text 1',
    'Dòng hình 1, film 0',
  ])
})

test('what was on one lane lies together in another project too, and beside nothing else', () => {
  const clips = [
    sampleClip('voice', 0, 3, { trackId: 'a1', assetId: 'song' }),
    sampleClip('more', 5, 3, { trackId: 'a1', assetId: 'song' }),
    sampleClip('music', 0, 9, { trackId: 'a2' }),
    sampleClip('one', 0, 4),
    sampleClip('two', 4, 4),
  ]
  const { tracks } = sampleDocument([])
  const music = { ...createTrack('audio', 2), id: 'a2' }
  const all = sampleDocument(clips, { tracks: [...tracks, music] })
  const copied = copiesOf(all, ['voice', 'more', 'music', 'one', 'two'])
  const lane = { ...createTrack('visual', 1), id: 'elsewhere' }
  const later = sampleClip('later', 6, 4, { trackId: 'elsewhere', assetId: 'photo' })
  // The two films are placed as one span from 1 to 9. The first alone would fit before the photo
  // at 6, but the span meets it, so both go to a new lane. The music comes from the lowest lane
  // and is placed first, which puts the voice above it.
  expect(lanes(pasteClips(sampleDocument([later], { tracks: [lane] }), copied, 1))).toEqual([
    'Dòng hình 2, film 1, film 5',
    'Dòng tiếng 2, song 1, song 6',
    'Dòng tiếng 1, film 1',
    'Dòng hình 1, photo 6',
  ])
})

test('the sound of a video is detached once, as it is heard', () => {
  const clip = sampleClip('clip', 1, 2, { inSec: 5, outSec: 9, speed: 2, reverse: true })
  const detached = detachAudio(sampleDocument([clip]), 'clip')
  expect(detached.clips).toMatchObject([
    { id: 'clip', silent: true },
    { trackId: 'a1', startSec: 1, inSec: 5, outSec: 9, speed: 2, reverse: true },
  ])
  // `toMatchObject` ignores extra properties, so a `silent` flag copied along with the rest would
  // go unnoticed without this line.
  expect(detached.clips[1]?.silent).toBeUndefined()
  expect(detachAudio(detached, 'clip')).toBe(detached)
})

test('a lane is packed from the beginning, in the order of its clips', () => {
  const packed = closeGapsOnTrack(sampleDocument([two, one]), 'v1')
  // The clip that starts first goes to 0 and lasts three seconds, so the other follows at 3. The
  // list itself keeps its order.
  expect(packed.clips.map(({ id, startSec }) => `${id} ${startSec}`)).toEqual(['two 3', 'one 0'])
  expect(closeGapsOnTrack(packed, 'v1')).toBe(packed)
})

test('where clips overlap, the one that began last is seen', () => {
  const clips = [sampleClip('late', 4, 5), sampleClip('early', 1, 9), sampleClip('too', 4, 5)]
  // At 0.9995 the clip from 1 is already seen, as it may lead by a thousandth of a second. At 4
  // two clips begin together and the later one in the list wins. An end is exclusive, so at 9 the
  // longer clip shows again and at 10 nothing does.
  const shown = [0.9, 0.9995, 4, 9, 10].map((sec) => activeClipOnLane(clips, 'v1', sec)?.id)
  expect(shown).toEqual([undefined, 'early', 'too', 'early', undefined])
})

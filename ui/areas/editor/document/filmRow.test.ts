/*
 * Checks what becomes of the whole timeline when films of the row are slowed, doubled, removed,
 * added or dragged. A test lays clips out by hand, runs edits on them, and mostly compares where
 * clips begin and end, by id, through `times`. An edit answers the next document rather than
 * changing the one it gets, so one sample serves several tests, and one result can be the start of
 * the next edit. The other lanes matter as much as the row: titles and detached sound are to
 * follow their film, while music and voice-overs keep their times.
 */
import { expect, test } from 'vitest'
import { sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { addAssetClip, addAssetClips, detachAudio } from './assetClips'
import { deleteClips } from './clipList'
import { endOf } from './clipTimes'
import { splitAtPlayhead } from './cutClips'
import { changeClip, type EditorDocument, findClip, select } from './editorDocument'
import { changeSpeed, closeGaps, dropClips, duplicateClips, rippleDelete } from './filmRow'
import { addText } from './overlays'
import { createTrack } from './tracks'

/**
 * The first three lanes are visual and the last two are for sound. The id comes after the spread,
 * so it replaces the one from `createTrack`, and clips can name their lane.
 */
const TRACKS = ['titles', 'small', 'films', 'sound', 'music'].map((id, index) => ({
  ...createTrack(index < 3 ? 'visual' : 'audio', 1),
  id,
}))

const SONG = { trackId: 'music', assetId: 'song' }
/**
 * Taken from a text that `addText` really makes. Without a `text`, `isOverlay` would be false, and
 * the titles on these visual lanes would count as films.
 */
const TEXT = { text: addText(sampleDocument([]), 0).clips[0]?.text, assetId: '' }

/**
 * `outSec` lies as far behind `inSec` as the film is long, so it plays at normal speed. Another
 * `inSec` makes it another stretch of the file: `three` and `detached` both run from 20 to 23.
 */
const film = (id: string, startSec: number, inSec = 0) =>
  sampleClip(id, startSec, 3, { trackId: 'films', inSec, outSec: inSec + 3 })

/** Three films of 3 seconds, with all that can lie above the third. */
const document = sampleDocument(
  [
    ...[film('one', 0), film('two', 3), film('three', 6, 20)],
    sampleClip('through', 0, 9, { trackId: 'small', assetId: 'photo' }),
    sampleClip('title', 6.5, 2, { trackId: 'titles', ...TEXT }),
    sampleClip('detached', 6, 3, { trackId: 'sound', inSec: 20, outSec: 23 }),
    sampleClip('song', 1, 180, { trackId: 'music', assetId: 'song' }),
  ],
  { tracks: TRACKS },
)

/**
 * Says nothing of lanes, so a clip that only changes its lane looks the same here. Tests that care
 * about the lane look at `trackId` themselves.
 */
const times = ({ clips }: EditorDocument) =>
  Object.fromEntries(clips.map((clip) => [clip.id, [clip.startSec, endOf(clip)]]))

test('films make room for one that is slowed or doubled, and what lies above them goes along', () => {
  // At half speed, 3 seconds become 6. `two` began at 3, right at the old end, so it and all
  // behind it on the lane move by 3, and the title goes from 6.5 to 9.5 with `three`.
  const slowed = changeSpeed(document, 'one', 0.5)
  expect(times(slowed)).toEqual({
    one: [0, 6],
    two: [6, 9],
    three: [9, 12],
    through: [0, 9],
    title: [9.5, 11.5],
    detached: [9, 12],
    song: [1, 181],
  })
  const doubled = duplicateClips(slowed, ['one'])
  // A copy gets an id of its own, which can be read from the selection, as copies are what is
  // selected afterwards.
  const [copy = ''] = doubled.selectedClipIds
  expect(times(doubled)).toMatchObject({ [copy]: [6, 12], two: [12, 15], title: [15.5, 17.5] })
  // Both ways back are checked: removing the copy closes its 6 seconds, and normal speed pulls the
  // others back by 3.
  expect(times(rippleDelete(doubled, [copy]))).toEqual(times(slowed))
  expect(times(changeSpeed(slowed, 'one', 1))).toEqual(times(document))
})

test('films that are doubled together each have their copy behind them', () => {
  const doubled = duplicateClips(document, ['one', 'two'])
  const starts = doubled.selectedClipIds.map((id) => times(doubled)[id]?.[0])
  // Room is made from the last film to the first. For `two`, `three` goes from 6 to 9; then for
  // `one`, `two` goes to 6 and `three` to 12. That leaves 3 to 6 and 9 to 12 for the copies.
  expect(starts).toEqual([3, 9])
  expect(times(doubled)).toMatchObject({ one: [0, 3], two: [6, 9], three: [12, 15] })
})

test('a gap behind a film is used before the others move', () => {
  const later = changeClip(document, 'two', (clip) => ({ ...clip, startSec: 5 }))
  // 3 seconds at 0.75 last 4, which still ends before `two` at 5, so nothing moves. At half speed
  // the end is at 6, and `two` moves by the missing second only. A faster film leaves the gap as
  // it is, and pulls nothing back.
  expect(times(changeSpeed(later, 'one', 0.75))).toEqual({ ...times(later), one: [0, 4] })
  expect(times(changeSpeed(later, 'one', 0.5)).two).toEqual([6, 9])
  expect(times(changeSpeed(later, 'one', 2)).two).toEqual([5, 8])
})

test('a film that was drawn over the end of another one stays so', () => {
  // `two` begins at 3, half a second before `one` ends. That overlap is kept: a new end at 7 puts
  // `two` at 6.5 and `three` at 9.5.
  const over = changeClip(document, 'one', (clip) => ({ ...clip, durationSec: 3.5, outSec: 3.5 }))
  const starts = (changed: EditorDocument) => ['two', 'three'].map((id) => times(changed)[id]?.[0])
  expect(starts(changeSpeed(over, 'one', 0.5))).toEqual([6.5, 9.5])
  expect(starts(duplicateClips(over, ['one']))).toEqual([6.5, 9.5])
  expect(starts(rippleDelete(over, ['one']))).toEqual([0, 3])
})

test('a removed film leaves neither a hole nor anything behind the end', () => {
  // The photo `through` began before the removed film and ran to the end of the row at 9, so it is
  // shortened to the new end at 6. The song isn't tied to the row, and keeps its 180 seconds.
  expect(times(rippleDelete(document, ['two']))).toEqual({
    one: [0, 3],
    three: [3, 6],
    through: [0, 6],
    title: [3.5, 5.5],
    detached: [3, 6],
    song: [1, 181],
  })
  // On other lanes there is no hole, and the rest belongs where it is.
  const { title: _, ...others } = times(document)
  // Index 4 is `title`, which ends at 8.5, just where this one begins. If removing a title closed
  // its lane, this one would move to 6.5.
  const another = { ...document.clips[4], id: 'later title', startSec: 8.5, durationSec: 0.5 }
  const titled = { ...document, clips: [...document.clips, another] } as EditorDocument
  expect(times(rippleDelete(titled, ['title']))).toEqual({ ...others, 'later title': [8.5, 9] })
})

test('titles follow films that are laid end to end', () => {
  const gone = deleteClips(document, ['one', 'through'])
  expect(times(closeGaps(gone, 'films'))).toMatchObject({ three: [3, 6], title: [3.5, 5.5] })
})

test('what stood above a removed film gives way to what comes there', () => {
  const subtitle = (id: string, startSec: number) =>
    sampleClip(id, startSec, 1, { trackId: 'titles', ...TEXT })
  // `next` comes along with `three` from 6.5 to 3.5, the very place of `gone`, which is therefore
  // removed. `left` is in nobody's way from 5 to 6, and stays.
  const subtitles = [subtitle('gone', 3.5), subtitle('left', 5), subtitle('next', 6.5)]
  const talk = { ...document, clips: [...document.clips.slice(0, 3), ...subtitles] }
  const { gone, left, next } = times(rippleDelete(talk, ['two']))
  expect({ gone, left, next }).toEqual({ gone: undefined, left: [5, 6], next: [3.5, 4.5] })
})

test('a pause is cut out of a talk and out of its detached sound', () => {
  const talk = sampleDocument([
    sampleClip('talk', 0, 600),
    sampleClip('sound', 0, 600, { trackId: 'a1' }),
  ])
  // Reckoned from its length, the pause ends a little after the cut.
  const [from, to] = [0.6, 1.7]
  const cut = splitAtPlayhead(splitAtPlayhead(select(talk, ['talk']), from), to)
  const { clips } = rippleDelete(cut, [cut.clips[1]?.id ?? ''])
  const parts = clips.map(({ trackId, startSec, inSec }) => [trackId, startSec, inSec])
  // Exactly four parts may be left, so a sliver of the pause that remained on either lane would
  // fail here. The times are compared loosely, because sums of such fractions aren't exact.
  expect(parts).toEqual(
    ['v1', 'a1'].flatMap((lane) => [
      [lane, 0, 0],
      [lane, expect.closeTo(from), expect.closeTo(to)],
    ]),
  )
})

const voice = sampleClip('voice', 0, 3, { trackId: 'sound', assetId: 'song' })

test('a film leaves with nothing but its place, and its neighbours come with their sound', () => {
  const films = [film('one', 0), film('two', 3, 20)]
  const detached = detachAudio(sampleDocument([...films, voice], { tracks: TRACKS }), 'two')
  const [soundId = ''] = detached.selectedClipIds
  // It shares the lane with `voice` at first, which is what makes the check after the removal mean
  // something: both then take 0 to 3, and one of them has to go elsewhere.
  expect(findClip(detached, soundId)?.trackId).toBe('sound')
  const after = rippleDelete(detached, ['one'])
  expect(times(after)).toEqual({ two: [0, 3], voice: [0, 3], [soundId]: [0, 3] })
  // Nobody could press what lies beneath another one.
  expect(findClip(after, soundId)?.trackId).not.toBe('sound')
  const { voice: _, ...others } = times(detached)
  expect(times(rippleDelete(detached, ['voice']))).toEqual(others)
})

test('a copy that takes another lane is as hidden or muted as before', () => {
  const hidden = { ...createTrack('visual', 1), hidden: true }
  const muted = { ...createTrack('audio', 1), id: 'muted', muted: true }
  const title = sampleClip('title', 0, 3, { trackId: 'titles', ...TEXT })
  const firsts = [title, voice, { ...voice, id: 'quiet', trackId: 'muted' }]
  // These take the 3 seconds behind each clip, right where the copies belong, so that the copies
  // have to look for another lane.
  const nexts = firsts.map((clip) => ({ ...clip, id: `${clip.id} 2`, startSec: 3 }))
  const document = sampleDocument([...firsts, ...nexts], { tracks: [hidden, muted, ...TRACKS] })
  const { tracks, clips } = duplicateClips(document, ['title', 'voice', 'quiet'])
  // Relies on copies being added at the end of `clips`, in the order of their originals.
  const lanes = clips.slice(-3).map(({ trackId }) => tracks.find(({ id }) => id === trackId))
  expect(lanes).toMatchObject([
    { hidden: false, muted: false },
    { hidden: false, muted: false },
    { hidden: false, muted: true },
  ])
})

test('a film that is dropped at a cut goes in there, and one from the row changes places', () => {
  // The second title begins 0.02 seconds before the cut at 3. It still belongs to `two`, which
  // begins there, and not to `one`, over which it starts.
  const titles = [0, 2.98, 6].map((sec, index) =>
    sampleClip(`title ${index + 1}`, sec, 2.5, { trackId: 'titles', ...TEXT }),
  )
  const films = [film('one', 0), film('two', 3, 20), film('three', 6, 40)]
  const sound = { ...film('three', 6, 40), id: 'sound 3', trackId: 'sound' }
  const photo = sampleClip('back', 0, 9, { trackId: 'back', assetId: 'photo' })
  const tracks = [...TRACKS, { ...createTrack('visual', 9), id: 'back' }]
  const start = sampleDocument([...films, ...titles, sound, photo], { tracks })

  // The photo lasts 5 seconds, so everything from the cut at 3 onwards moves by 5. The background
  // grows with the row, from 9 to 14.
  const dropped = addAssetClips(start, ['photo'], { trackId: 'films', sec: 3 })
  const [addedId = ''] = dropped.selectedClipIds
  expect(times(dropped)).toEqual({
    one: [0, 3],
    [addedId]: [3, 8],
    two: [8, 11],
    three: [11, 14],
    'title 1': [0, 2.5],
    'title 2': [7.98, 10.48],
    'title 3': [11, 13.5],
    'sound 3': [11, 14],
    back: [0, 14],
  })
  const to = { clipId: 'three', trackId: 'films' }
  // -11 takes `three` from 11 to the very start. The others move by its 3 seconds, each with its
  // title, and the row stays 14 seconds long.
  const moved = dropClips(dropped, ['three'], -11, to)
  expect(times(moved)).toEqual({
    three: [0, 3],
    one: [3, 6],
    [addedId]: [6, 11],
    two: [11, 14],
    'title 3': [0, 2.5],
    'title 1': [3, 5.5],
    'title 2': [10.98, 13.48],
    'sound 3': [0, 3],
    back: [0, 14],
  })
  // Back where it was, and anywhere but at a cut, it is only moved.
  expect(times(dropClips(moved, ['three'], 3, to))).toEqual(times(moved))
  // The drop at 3 met a cut, but left the order as it was and would have covered `one`, so nothing
  // changed. At 4 there is no cut, so the film simply lies where it was let go.
  expect(times(dropClips(moved, ['three'], 4, to)).three).toEqual([4, 7])
  const last = addAssetClip(moved, 'photo')
  expect(times(last)[last.selectedClipIds[0] ?? '']).toEqual([14, 19])
  // A voice-over belongs to no film, but comes along where both are dragged.
  const spoken = { ...start, clips: [...start.clips, { ...voice, startSec: 6 }] }
  // `sound 3` has the same times as this voice, but only that one follows the film. The voice
  // moves when its own id is among those that are dragged.
  expect(times(dropClips(spoken, ['three'], -6, to)).voice).toEqual([6, 9])
  expect(times(dropClips(spoken, ['three', 'voice'], -6, to)).voice).toEqual([0, 3])
})

test('a film that is dragged over the gap before it brings what belongs to it', () => {
  const films = [film('one', 0), film('two', 8, 20)]
  const title = sampleClip('title', 8.5, 2, { trackId: 'titles', ...TEXT })
  // Lies in the gap from 3 to 8, above no film. It ends up at the cut at 3, and keeps only half a
  // second, because `title` arrives at 3.5 with its film.
  const alone = { ...title, id: 'alone', startSec: 5 }
  const sound = { ...film('two', 8, 20), id: 'own sound', trackId: 'sound' }
  const start = sampleDocument([...films, alone, title, sound], { tracks: TRACKS })
  const closed = { one: [0, 3], two: [3, 6], 'own sound': [3, 6] }
  const to = { clipId: 'two', trackId: 'films' }
  // Dragging the film to the end of the one before it and closing the gaps of the lane have to
  // come to the same.
  for (const after of [dropClips(start, ['two'], -5, to), closeGaps(start, 'films')]) {
    // A text in the gap goes no further than that.
    expect(times(after)).toEqual({ ...closed, alone: [3, 3.5], title: [3.5, 5.5] })
  }
})

test.each<[string, (document: EditorDocument) => EditorDocument, object]>([
  [
    'changes places',
    (all) => dropClips(all, ['two'], -3, { clipId: 'two', trackId: 'films' }),
    { two: [0, 3], title: [1, 2], one: [3, 6], three: [6, 9] },
  ],
  [
    'is removed',
    (all) => rippleDelete(all, ['two']),
    { one: [0, 3], title: [4, 5], three: [3, 6] },
  ],
])(
  'a text that an earlier version has let onto a film takes no place in the row when that %s',
  (_, edit, expected) => {
    // On the lane of the films, one second into `two`. When `two` goes to the start, the text
    // keeps that second and begins at 1; when `two` is removed, it stays at 4.
    const title = sampleClip('title', 4, 1, { trackId: 'films', ...TEXT })
    const films = [film('one', 0), film('two', 3), film('three', 6, 20), title]
    const start = sampleDocument(films, { tracks: TRACKS })
    expect(times(edit(start))).toEqual(expected)
  },
)

test('each word of a talk keeps its subtitle and its photo when a pause is cut out', () => {
  const subtitle = (id: string, sec: number, durationSec: number) =>
    sampleClip(id, sec, durationSec, { trackId: 'titles', ...TEXT })
  const photo = (id: string, sec: number) =>
    sampleClip(id, sec, 5, { trackId: 'small', assetId: 'photo' })
  const talk = sampleDocument(
    [
      ...[sampleClip('talk', 0, 60, { trackId: 'films' }), sampleClip('song', 0, 90, SONG)],
      ...[subtitle('before', 1, 3), subtitle('early', 4.7, 3), subtitle('later', 8, 2)],
      ...[photo('first', 2), photo('second', 7), photo('third', 12)],
    ],
    { tracks: TRACKS },
  )
  // Cuts at 3.5 and 5 with nothing selected, which makes a pause of 1.5 seconds. Clips on the
  // other lanes stay whole.
  const cut = [3.5, 5].reduce((all, sec) => splitAtPlayhead(select(all, []), sec), talk)
  const pause = cut.clips.find((clip) => clip.trackId === 'films' && clip.startSec === 3.5)
  const without = rippleDelete(cut, [pause?.id ?? ''])
  // `before` ended within the pause, and now ends at the cut. `early` began in it, so it starts at
  // the cut and keeps its 3 seconds, up to where `later` now begins. `first` spanned the pause and
  // loses 1.5 seconds; what began behind it comes 1.5 seconds earlier.
  const expected = {
    before: [1, 3.5],
    early: [3.5, 6.5],
    later: [6.5, 8.5],
    first: [2, 5.5],
    second: [5.5, 10.5],
    third: [10.5, 15.5],
    song: [0, 90],
  }
  expect(times(without)).toMatchObject(expected)
  const { first: _, ...others } = expected
  // Removing a photo above the talk closes nothing: `second` and `third` stay where they are.
  expect(times(rippleDelete(without, ['first']))).toMatchObject(others)
})

test('a pause that is cut out is gone from the words of a subtitle, too', () => {
  // Times of words count from the start of their subtitle, which is at 1, so these are spoken at
  // 1, 3.5 and 6. The pause takes 3 to 6: the second word falls back to its start, and the third
  // from 6 to 3, which is 2 for both.
  const words = [0, 2.5, 5].map((startSec) => ({ text: 'a', startSec, endSec: startSec + 1 }))
  const karaoke = { color: '#ffe14d', words }
  const subtitle = sampleClip('subtitle', 1, 6, { trackId: 'titles', ...TEXT, karaoke })
  const films = ['one', 'pause', 'two', 'three'].map((id, at) => film(id, 3 * at, 3 * at))
  const talk = sampleDocument([...films, subtitle], { tracks: TRACKS })
  const after = findClip(rippleDelete(talk, ['pause']), 'subtitle')
  expect(after?.karaoke?.words.map(({ startSec }) => startSec)).toEqual([0, 2, 2])
})

test.each([2, 3])('a background outlives the two films above it, of %i', (count) => {
  const photo = sampleClip('photo', 0, 6, { trackId: 'films', assetId: 'photo' })
  // Here the films lie on the lane above the photo. With two of them, that lane is left empty;
  // with three, one film stays behind. The photo must keep its 6 seconds either way.
  const films = ['one', 'two', 'three'].map((id, at) => ({ ...film(id, 3 * at), trackId: 'small' }))
  const over = sampleDocument([...films.slice(0, count), photo], { tracks: TRACKS })
  expect(times(rippleDelete(over, ['one', 'two'])).photo).toEqual([0, 6])
})

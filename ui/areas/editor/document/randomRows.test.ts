/*
 * Runs each edit of the film row on 200 generated documents and checks what must hold whatever the
 * row looks like. A seed yields a row of films with titles, sound and pictures around it; one film
 * is picked and the edit applied. What lay with each other film before must still lie with it
 * afterwards, films that are left must be seen, the song must not change, and sounds must not pile
 * up on a lane. The same random source builds the row and steers the edit, so a seed repeats a
 * failure exactly.
 */
import { expect, test } from 'vitest'
import type { EditorClip } from '../../../../common/editor'
import { sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { copiesOf } from './clipList'
import { endOf, laneEndSec, sourceTimeAt } from './clipTimes'
import { type EditorDocument, findClip, isVisualClip } from './editorDocument'
import {
  changeSpeed,
  closeGaps,
  cutsOn,
  dropClips,
  duplicateClips,
  pasteIn,
  putIn,
  rippleDelete,
} from './filmRow'
import { addText } from './overlays'
import { shownClips } from './shownClips'
import { createTrack, filmRow, laneHasOverlap } from './tracks'

const ROWS = 200

type Random = () => number

/** The same numbers from 0 to 1 for the same seed. */
function randomFrom(seed: number): Random {
  // Adding 1 keeps the state from starting at 0, where multiplying would leave it for good.
  let state = seed * 7919 + 1
  return () => {
    // The product stays below 2^53, so it is exact, and the state never becomes 0 or reaches the
    // modulus. The results are therefore below 1, and oneOf can't read past the end of a list.
    state = (state * 48271) % 2147483647
    return state / 2147483647
  }
}

const oneOf = <Item>(items: Item[], random: Random) =>
  items[Math.floor(random() * items.length)] as Item

/**
 * The first four lanes are visual and the last two are for sound. Lanes that come first lie on
 * top, so logo and titles cover the films and the background is beneath them.
 */
const TRACKS = ['logo', 'titles', 'films', 'background', 'sound', 'music'].map((id, index) => ({
  ...createTrack(index < 4 ? 'visual' : 'audio', 1),
  id,
}))
const TEXT = { text: addText(sampleDocument([]), 0).clips[0]?.text, assetId: '' }

/** Films, photos or the parts of a talk, with gaps or drawn over the end of one another, and what users lay over them. */
function randomRow(random: Random): EditorDocument {
  const kind = oneOf(['films', 'talk', 'photos'], random)
  const clips: EditorClip[] = []
  let sec = oneOf([0, 0, 2], random)
  let inSec = 0
  // Array.from cuts the length down to a whole number, which gives 2 to 6 films.
  for (const number of Array.from({ length: 2 + random() * 5 }).keys()) {
    const length = 1 + random() * 5
    const film = sampleClip(`film ${number}`, sec, length, {
      trackId: 'films',
      ...(kind === 'photos' ? { assetId: 'photo' } : { inSec, outSec: inSec + length }),
    })
    clips.push(film)
    if (random() < 0.7) {
      const start = Math.max(0, sec + oneOf([-0.2, 0, 0.3], random))
      clips.push(sampleClip(`title ${number}`, start, length - 0.5, { trackId: 'titles', ...TEXT }))
    }
    if (kind !== 'photos' && random() < 0.5) {
      // The copy keeps the film's start and source times, so it is in step with it like detached
      // sound.
      clips.push({ ...film, id: `sound ${number}`, trackId: 'sound' })
    }
    // The parts of a talk go on in the source where the last one stopped. Other films skip 100 s,
    // so the sound of one can't pass for that of its neighbour.
    inSec += length + (kind === 'talk' ? 0 : 100)
    // Five times in seven the next film follows directly; otherwise it leaves a gap of 3 s or
    // begins 0.4 s before this one ends.
    sec += length + oneOf([0, 0, 0, 0, 0, 3, -0.4], random)
  }
  const photo = { assetId: 'photo' }
  if (random() < 0.3) clips.push(sampleClip('logo', 0, sec, { ...photo, trackId: 'logo' }))
  if (random() < 0.3) {
    const end = laneEndSec(clips, 'films')
    clips.push(sampleClip('background', 0, end, { ...photo, trackId: 'background' }))
  }
  // It outlasts even the longest row and belongs to no film, so no edit may touch it.
  clips.push(sampleClip('song', 1, 180, { trackId: 'music', assetId: 'song' }))
  return sampleDocument(clips, { tracks: TRACKS })
}

function moveTo(document: EditorDocument, ids: string[], clipId: string, random: Random) {
  // With no cut to choose from, oneOf gives undefined, and the clip goes to the beginning.
  const sec = oneOf(cutsOn(document, 'films', ids), random) ?? 0
  const by = sec - (findClip(document, clipId)?.startSec ?? 0)
  return dropClips(document, ids, by, { clipId, trackId: 'films' })
}

const EDITS: [string, (document: EditorDocument, id: string, random: Random) => EditorDocument][] =
  [
    ['removed', (document, id) => rippleDelete(document, [id])],
    ['doubled', (document, id) => duplicateClips(document, [id])],
    [
      'pasted at a cut',
      (document, id, random) =>
        pasteIn(document, copiesOf(document, [id]), oneOf(cutsOn(document, 'films'), random)),
    ],
    ['slowed', (document, id) => changeSpeed(document, id, 0.5)],
    ['hurried', (document, id) => changeSpeed(document, id, 2)],
    ['laid end to end with others', (document) => closeGaps(document, 'films')],
    ['moved to another place', (document, id, random) => moveTo(document, [id], id, random)],
    [
      'followed by another one',
      (document, _, random) => {
        const startSec = oneOf(cutsOn(document, 'films'), random)
        // Films of the row start at most about 530 s into their source, so 3000 keeps the new one
        // out of step with their sounds.
        return putIn(document, sampleClip('new', startSec, 3, { trackId: 'films', inSec: 3000 }))
      },
    ],
    [
      'joined by one from above',
      (document, _, random) => {
        // It has to be in the document on another lane first, because moveTo looks up its start to
        // work out the distance.
        const small = sampleClip('small', 1, 2, { trackId: 'logo', inSec: 3000 })
        return moveTo(
          { ...document, clips: [...document.clips, small] },
          ['small'],
          'small',
          random,
        )
      },
    ],
  ]

const isOn = (clip: EditorClip | undefined, sec: number) =>
  clip !== undefined && clip.startSec <= sec && sec < endOf(clip)

/** What lies over a film, or beneath it, or is in step with it. */
function belongingsOf(document: EditorDocument, film: EditorClip) {
  // The next film may cover the last 0.4 s. As films last at least 1 s, a point 40% in comes
  // before that: 0.4 s against 0.6 s in the shortest.
  const sec = film.startSec + 0.4 * film.durationSec
  const isItsSound = (clip: EditorClip) =>
    !isVisualClip(document, clip) &&
    clip.assetId === film.assetId &&
    Math.abs(sourceTimeAt(clip, sec) - sourceTimeAt(film, sec)) < 0.001
  const own = document.clips.filter((clip) => isOn(clip, sec) && isItsSound(clip))
  const others = [film.id.replace('film', 'title'), 'background'].filter((id) =>
    isOn(findClip(document, id), sec),
  )
  // Sounds are named alike, so it doesn't matter which clip plays along with the film.
  return [...others, ...own.map(() => 'sound')]
}

const seenIds = (document: EditorDocument) => shownClips(document).map(({ clip }) => clip.id)

test.each(EDITS)('when a film is %s, the others keep what belongs to them', (_, edit) => {
  for (let seed = 1; seed <= ROWS; seed++) {
    const random = randomFrom(seed)
    const document = randomRow(random)
    const row = filmRow(document)
    const films = row?.clips ?? []
    const edited = oneOf(films, random)
    const after = edit(document, edited.id, random)
    // The edited film is left out, as what belongs to it may go or change with it.
    const others = films.filter((film) => film !== edited)
    const told = `row ${seed}, ${edited.id}`

    expect(row?.trackId, told).toBe('films')
    const lost = films.filter(({ id }) => findClip(after, id) && !seenIds(after).includes(id))
    expect(lost, told).toEqual([])
    expect(findClip(after, 'song'), told).toEqual(findClip(document, 'song'))
    for (const film of others) {
      // If an edit removed a film other than the chosen one, this would be undefined and
      // belongingsOf would throw.
      const now = findClip(after, film.id) as EditorClip
      const belongings = belongingsOf(document, film)
      // More may lie with a film than before, but nothing may be missing.
      expect(belongingsOf(after, now), told).toEqual(expect.arrayContaining(belongings))
    }
    const sounds = after.clips.filter((clip) => !isVisualClip(after, clip))
    for (const sound of sounds) {
      const rest = sounds.filter((other) => other !== sound)
      // Those of films that are drawn over each other's ends do so, too.
      const inner = { startSec: sound.startSec + 0.4, durationSec: sound.durationSec - 0.8 }
      // Taking 0.4 s off both ends allows for the overlap the row was built with. The id replaces
      // a bare true, so that a failure names the sound.
      expect(laneHasOverlap(rest, sound.trackId, inner) && sound.id, told).toBe(false)
    }
  }
})

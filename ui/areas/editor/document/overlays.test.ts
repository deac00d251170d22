/*
 * Checks where new texts and subtitles land on the timeline, depending on the playhead and on what
 * is already there.
 */
import { expect, test } from 'vitest'
import { sampleClip, sampleDocument } from '../gallery/sampleDocument'
import { frameOf } from '../preview/frameOf'
import { endOf } from './clipTimes'
import { addSubtitle, addText } from './overlays'
import { shownIn } from './shownClips'

const LONG = [sampleClip('film', 0, 10)]
const SHORT = [sampleClip('film', 0, 2.5)]
/**
 * A lone text from 0 to 4 s, so a playhead at 4 stands at the end of a video without films, and
 * the next text may follow there.
 */
const NONE = addText(sampleDocument([]), 0).clips

test.each([
  ['where the playhead stands', LONG, 9.9, [9.9, 13.9]],
  ['over the last seconds of a video that has played to its end', LONG, 10, [6, 10]],
  ['there too where the playhead is a frame off', LONG, 10 - 1 / 30, [6, 10]],
  ['over all of a short video', SHORT, 2.5, [0, 2.5]],
  ['further behind for who has gone there', LONG, 11, [11, 15]],
  ['behind the text before it where there is nothing else', NONE, 4, [4, 8]],
])('a new text lies %s, and is seen at once', (_, clips, sec, expected) => {
  const document = addText(sampleDocument(clips), sec)
  const added = document.clips.at(-1)
  if (!added) throw new Error('There is no text')
  expect([added.startSec, endOf(added)]).toEqual(expected)
  expect(shownIn(document, frameOf(document, sec))).toContain(added)
})

// The text added at 3 cuts the first one from 4 s to 3. The one added last, at 6, cuts its
// predecessor from 7 to 6 and itself stops at 9, where a text already begins.
test('subtitles take turns on one lane, in whatever order they are added', () => {
  const film = sampleDocument([sampleClip('film', 0, 60)])
  const added = [0, 3, 9, 6].reduce((all, sec) => addSubtitle(all, sec), film)
  const texts = added.clips.filter(({ text }) => text)
  expect(texts.map((clip) => [clip.startSec, endOf(clip)])).toEqual([
    [0, 3],
    [3, 6],
    [9, 13],
    [6, 9],
  ])
  expect(new Set(texts.map(({ trackId }) => trackId)).size).toBe(1)
})

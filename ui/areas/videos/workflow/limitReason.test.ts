/*
 * Checks the texts that explain why no more videos can be made, comparing whole sentences in
 * English. One table covers the stop reasons short and exhausted, with clip sets built to lie on
 * either side of the rule for moving clips between sections. The last test covers files that are
 * missing altogether, where pools and usable clips differ.
 */
import { expect, test } from 'vitest'
import type { ClipSet, MediaPools, StopReason } from '../../../../common/videos'
import { i18n } from '../../../i18n/i18n'
import { EMPTY_POOLS, newPoolItems, selectEstimatable } from '../work/pools'
import { explainStopReason, missingFiles } from './limitReason'

await i18n.changeLanguage('en')
const t = i18n.t

/** Clips of up to 5 s, as long together as said for each of the sections, and voice-overs if wanted. */
function clipsOf(open: number, body: number, end: number, hasVoice: boolean): ClipSet {
  // Splits the seconds evenly: 20 gives four clips of 5 s, 7 gives two of 3.5 s. The length
  // matters, since only whole clips can be moved.
  const pool = (seconds: number) => {
    const count = Math.ceil(seconds / 5)
    const clip = {
      id: '',
      originalPath: '',
      fileName: '',
      duration: seconds / count,
      normalizedPath: '',
    }
    return Array.from({ length: count }, () => clip)
  }
  const voices = hasVoice ? pool(5) : []
  return {
    vOpen: pool(open),
    vBody: pool(body),
    vEnd: pool(end),
    aOpen: voices,
    aBody: voices,
    aEnd: voices,
  }
}

const short = (have: number, need: number, clip_count: number): StopReason => ({
  kind: 'short',
  sections: [{ section: 'body', have, need, clip_count }],
})

// Columns are the case's name, the reason, the most videos possible, the clips and the expected
// texts. A body of 21 s means a video of 21 / 0.7 = 30 s, so the intro needs 4.5 s. From 20 s it
// can spare three clips, 15 s, enough for the 11 s missing; from 10 s only one clip, 5 s; from 7 s
// in clips of 3.5 s none.
test.each<[string, StopReason, number, ClipSet, string[]]>([
  [
    'one clip more would do',
    short(20, 21, 4),
    3,
    clipsOf(3, 20, 3, false),
    [
      'Only 3 videos can be made from these clips',
      'Body: 4 clips add up to 20s, 21s needed - add about 1 more clip',
      "Add clips to that part, or lower that part's seconds.",
    ],
  ],
  [
    'the other sections have clips to spare',
    short(10, 21, 2),
    0,
    clipsOf(20, 10, 1, true),
    [
      'No video can be made from these clips',
      'Body: 2 clips add up to 10s, 21s needed - add about 3 more clips',
      'Add clips to that part, use a shorter voiceover, or lower the spare footage.',
      'Or move some clips from Intro to Body.',
    ],
  ],
  [
    'what the others can spare is not enough',
    short(10, 21, 2),
    0,
    clipsOf(10, 10, 1, true),
    [
      'No video can be made from these clips',
      'Body: 2 clips add up to 10s, 21s needed - add about 3 more clips',
      'Add clips to that part, use a shorter voiceover, or lower the spare footage.',
    ],
  ],
  [
    'the others can spare some seconds, but no whole clip',
    short(20, 21, 4),
    0,
    clipsOf(7, 20, 7, true),
    [
      'No video can be made from these clips',
      'Body: 4 clips add up to 20s, 21s needed - add about 1 more clip',
      'Add clips to that part, use a shorter voiceover, or lower the spare footage.',
    ],
  ],
  [
    'all arrangements are used',
    { kind: 'exhausted', clip_counts: { open: 1, body: 2, end: 3 } },
    6,
    clipsOf(1, 1, 1, false),
    [
      'Only 6 videos can be made from these clips',
      'You have 1 Intro, 2 Body and 3 Outro clips - no more videos were found that differ enough from each other.',
      'Add clips to the part with the fewest to open up more arrangements.',
    ],
  ],
])('a limit is explained where %s', (_, reason, max, clips, texts) => {
  const { title, lines, fixes } = explainStopReason(t, reason, max, clips)
  expect([title, ...lines, ...fixes]).toEqual(texts)
})

test('once there is audio anywhere, each section needs some that can be used', () => {
  const [ready] = newPoolItems(['/a.mp4']).map((item) => ({ ...item, duration: 5 }))
  // Without a duration, as a file is before it has been read.
  const [unread] = newPoolItems(['/b.wav'])
  if (!ready || !unread) throw new Error('no items')
  const pools: MediaPools = { ...EMPTY_POOLS, vOpen: [ready], vBody: [ready], vEnd: [ready] }
  const missing = (more: Partial<typeof pools>) => {
    const all = { ...pools, ...more }
    return missingFiles(t, all, selectEstimatable(all))
  }
  expect(missing({})).toBeNull()
  expect(missing({ vEnd: [unread] })).toBe('Add video to all 3 parts: Intro, Body and Outro.')
  // An unread voice-over already counts for the intro, but one with an error does not count for
  // the outro. It still shows that audio is wanted.
  expect(missing({ aOpen: [unread], aEnd: [{ ...unread, normalizeStatus: 'error' }] })).toBe(
    'Add audio to Body, Outro. Once you use audio, all 3 parts need it.',
  )
})

/*
 * Checks how `joinedDrafts` merges the drafts of two computers, measured against what both had
 * before. Each letter in a string is a video id and its path is the lowercase letter, so `b` and
 * `B` are two ids for one file. `join` builds the versions, and `namesIn` shows which videos each
 * account ends up with.
 */
import { expect, test } from 'vitest'
import { defaultPostSettings } from '../../../../common/tiktok'
import { type ComposeDraft, changedDraft, type Drafts } from './composeDraft'
import { joinedDrafts } from './joinDrafts'

/** The later one is with its account since then. */
const draft = (ids: string, changedAt?: number): ComposeDraft => ({
  videos: [...ids].map((id) => ({ id, path: `/${id.toLowerCase()}.mp4`, changedAt })),
  caption: '',
  settings: defaultPostSettings(new Date(0)),
})

/** Such as "A: bc". */
const namesIn = (drafts: Drafts) =>
  Object.entries(drafts).map(([id, { videos }]) => `${id}: ${videos.map((v) => v.id).join('')}`)

const NONE = { removed: {} }
const join = (before: Drafts, ours: Drafts, theirs: Drafts, own = {}, other: object = NONE) =>
  joinedDrafts(
    { before, ours: { drafts: ours, ...own }, theirs: { drafts: theirs, ...other } },
    (id) => id === 's', // was started
  )

// The empty `removed` in `NONE` matters in the third row: a video merely missing there doesn't
// count as removed. In the second, `B` stays because it sorts before `b`.
test.each([
  ['both add', 'a', 'ab', 'ac', 'abc'],
  ['both add the same file', '', 'b', 'B', 'B'],
  ['one has not heard of the other yet', 'abc', 'abc', '', 'abc'],
  ['one has started what the other still has', 'as', 'a', 'as', 'a'],
])('%s', (_what, before, ours, theirs, expected) => {
  const joined = join({ A: draft(before) }, { A: draft(ours) }, { A: draft(theirs) })
  expect(namesIn(joined)).toEqual([`A: ${expected}`])
})

test('what was removed on either is gone, unless it has come back since', () => {
  const [all, none] = [{ A: draft('abc', 1) }, { A: draft('') }]
  // `a` was removed at 2, after its change at 1, and goes; `b` was removed at 0, before it, and
  // stays.
  const removed = { a: 2, b: 0 }
  expect(namesIn(join(all, all, none, {}, { removed }))).toEqual(['A: bc'])
  expect(namesIn(join(all, none, all, { removed }))).toEqual(['A: bc'])
  expect(namesIn(join(all, all, none, {}, {}))).toEqual(['A: ']) // saved by an earlier version
})

test('of each choice, and of the account of a video, the latest holds', () => {
  const before = { A: draft('ab'), B: draft('') }
  const ours = { A: changedDraft(draft('ab'), { caption: 'ours' }, 2), B: draft('') }
  const { settings } = before.A
  const theirs = {
    A: changedDraft(
      changedDraft(draft('a'), { caption: 'theirs' }, 1),
      { settings: { ...settings, whoCanWatch: 'friends' } },
      1,
    ),
    B: draft('b', 1),
  }
  const joined = join(before, ours, theirs)
  expect(namesIn(joined)).toEqual(['A: a', 'B: b'])
  expect(joined.A).toMatchObject({ caption: 'ours', settings: { whoCanWatch: 'friends' } })
  expect(join(before, theirs, ours)).toMatchObject({ A: { caption: 'ours' }, B: joined.B })
  const earlier = { A: { ...draft('ab'), caption: 'earlier' } } // without times
  // Without `removed` on the other side, a later time doesn't protect ours: its caption, changed
  // at 2, still equals the one before, so the other's holds.
  expect(join(ours, ours, earlier, {}, {}).A?.caption).toBe('earlier')
})

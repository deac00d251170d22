import { expect, test } from 'vitest'
import { defaultPostSettings } from '../../../../common/tiktok'
import type { ComposeDraft } from './composeDraft'
import { joinedDrafts } from './joinDrafts'

const draft = (ids: string, own: Partial<ComposeDraft> = {}): ComposeDraft => ({
  videos: [...ids].map((id) => ({ id, path: `/${id}.mp4` })),
  caption: '',
  settings: defaultPostSettings(new Date(0)),
  ...own,
})

/** Such as "A: bc". */
const namesIn = (drafts: Record<string, ComposeDraft>) =>
  Object.entries(drafts).map(([id, { videos }]) => `${id}: ${videos.map((v) => v.id).join('')}`)

test.each([
  ['both add', { before: 'a', ours: 'ab', theirs: 'ac' }, 'abc'],
  ['one posts what the other has', { before: 'abc', ours: 'abcd', theirs: '' }, 'd'],
  ['one starts what the other leaves', { before: 'ab', ours: '', theirs: 'abc' }, 'c'],
  ['one puts them in order', { before: 'abc', ours: 'cba', theirs: 'abc' }, 'cba'],
])('%s', (_what, { before, ours, theirs }, expected) => {
  const versions = {
    before: { A: draft(before) },
    ours: { A: draft(ours) },
    theirs: { A: draft(theirs) },
  }
  expect(namesIn(joinedDrafts(versions))).toEqual([`A: ${expected}`])
})

test('a video that moves to another account is there once, and each choice is the latest', () => {
  const settings = defaultPostSettings(new Date(0))
  const before = { A: draft('ab', { caption: 'first' }), B: draft('') }
  const ours = { A: draft('a', { caption: 'ours' }), B: draft('b') }
  const theirs = {
    A: draft('ab', { caption: 'theirs', settings: { ...settings, whoCanWatch: 'friends' } }),
    B: draft('', { caption: 'theirs' }),
    C: draft('c'),
  }
  const joined = joinedDrafts({ before, ours, theirs })
  expect(namesIn(joined)).toEqual(['A: a', 'B: b', 'C: c'])
  expect(joined).toMatchObject({
    A: { caption: 'ours', settings: { whoCanWatch: 'friends' } },
    B: { caption: 'theirs' },
  })
})

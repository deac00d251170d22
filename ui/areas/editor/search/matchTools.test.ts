import { expect, test } from 'vitest'
import '../../../gallery/fakeHost'
import { i18n } from '../../../i18n/i18n'
import type { ClipKind } from '../document/editorDocument'
import { matchTools } from './matchTools'
import { toolsFor } from './toolRegistry'

const find = (query: string, kind?: ClipKind, tab?: 'sound') =>
  matchTools(
    toolsFor(kind).map((tool) => ({
      ...tool,
      label: i18n.t(tool.labelKey),
      hint: i18n.t(tool.hintKey),
    })),
    tab ?? 'all',
    query,
  ).map(({ id }) => id)

test.each<{ query: string; kind?: ClipKind; tab?: 'sound'; found: string[] }>([
  { query: 'tach nen', found: [] }, // of the inspector, which is empty
  { query: 'Tách NỀN', kind: 'video', found: ['tool-chroma'] },
  { query: 'green  screen', kind: 'video', found: ['tool-chroma'] },
  { query: 'đứng hình', kind: 'video', found: ['tool-playback'] },
  { query: 'zoom', kind: 'video', tab: 'sound', found: [] },
])('$query finds $found for $kind', ({ query, kind, tab, found }) => {
  expect(find(query, kind, tab)).toEqual(found)
})

test('what begins with the query comes first, and signs alone look for nothing', () => {
  expect(find('mau', 'video').slice(0, 2)).toEqual(['panel-recipes', 'tool-color'])
  expect(find('…?')).toHaveLength(7)
  expect(find('', 'text')).toHaveLength(10)
})

/*
 * Checks the tool search against the real registry and translations, from the typed query to the
 * ids found and the needs explained. Two helpers stand in for the palette: one translates the
 * tools and matches them, the other reduces the result to ids for a given kind of clip. The
 * language is global state of `i18n`, so the tests that depend on it set it themselves.
 */
import { createAtom } from '@xstate/store-react'
import { expect, test } from 'vitest'
import '../../../gallery/fakeHost'
import { i18n } from '../../../i18n/i18n'
import type { ClipKind } from '../document/editorDocument'
import { sampleClip, sampleDocument } from '../gallery/sampleDocument'
import type { EditorWork } from '../work/editorWork'
import { matchTools } from './matchTools'
import { timelineTools } from './timelineTools'
import { type ToolEntry, toolsFor } from './toolRegistry'

/**
 * The labels are translated at each call, so a change of language in a test takes effect at once.
 */
const match = (tools: ToolEntry[], query: string, tab?: 'sound') =>
  matchTools(
    tools.map((tool) => ({
      ...tool,
      label: i18n.t(tool.labelKey),
      hint: i18n.t(tool.hintKey),
    })),
    tab ?? 'all',
    query,
  )
const find = (query: string, kind?: ClipKind, tab?: 'sound') =>
  match(toolsFor(kind), query, tab).map(({ id }) => id)

// Each `found` is the full list in its order, so a tool that matches too much fails a case as
// well. The first three cases reach one tool without accents, in capitals, and with a doubled
// space in English.
test.each<{ query: string; kind?: ClipKind; tab?: 'sound'; found: string[] }>([
  { query: 'tach nen', found: ['tool-chroma'] },
  { query: 'Tách NỀN', kind: 'video', found: ['tool-chroma'] },
  { query: 'green  screen', kind: 'video', found: ['tool-chroma'] },
  { query: 'đứng hình', kind: 'video', found: ['tool-playback'] },
  { query: 'zoom', kind: 'video', tab: 'sound', found: [] },
  { query: 'nhạc nền', kind: 'video', found: ['panel-media'] },
  { query: 'voice-over', found: ['panel-media'] },
  { query: 'thuyết minh', kind: 'text', found: ['panel-media'] },
])('$query finds $found for $kind', ({ query, kind, tab, found }) => {
  expect(find(query, kind, tab)).toEqual(found)
})

test('what begins with the query comes first, and signs alone look for nothing', () => {
  // Both names begin with the query and so rank alike. The sort is stable, which keeps the panel
  // ahead, as `toolsFor` lists panels before clip tools.
  expect(find('mau', 'video').slice(0, 2)).toEqual(['panel-recipes', 'tool-color'])
  // Signs are stripped, which leaves an empty query. With no clip, just the 7 panels remain.
  expect(find('…?')).toHaveLength(7)
  // The 7 panels and the 3 sections that a text clip has.
  expect(find('', 'text')).toHaveLength(10)
})

test.each([
  ['en', 'green screen', 'text', 'Select a video or photo clip first.'],
  ['vi', 'tách nền', 'audio', 'Hãy chọn một clip video hoặc ảnh trước.'],
  ['en', 'fade out', undefined, 'Select a clip first.'],
  ['en', 'green screen', 'image', undefined],
] as const)('in %s, "%s" says what it needs for %s', async (language, query, kind, needs) => {
  await i18n.changeLanguage(language)
  // The last match is read, because tools that need something are ranked behind those that can be
  // used now.
  expect(match(toolsFor(kind), query).at(-1)?.needs).toBe(needs)
})

test('what the timeline can do is found, and done or explained', async () => {
  await i18n.changeLanguage('vi')
  const document = createAtom(sampleDocument([sampleClip('film', 0, 4)]))
  // Holds just the document and the time; `actions` may be empty since no command is run here.
  const work = (currentTime: number) =>
    ({ document, clock: { currentTime }, actions: {} }) as unknown as EditorWork
  for (const query of ['split', 'tách đoạn', 'cắt đoạn']) {
    // The clip covers seconds 0 to 4, so 2 lies inside it and 9 after its end.
    const [inside] = match(timelineTools(work(2)), query)
    // Picked by id: once the split needs something it ranks lower, so another tool may come first.
    const [outside] = match(timelineTools(work(9)), query).filter(({ id }) => id === inside?.id)
    expect([inside?.id, inside?.needs]).toEqual(['timeline-split', undefined])
    expect(outside?.needs).toMatch('thanh chạy')
  }
})

/*
 * Holds the two catalogues against each other, and checks which form of a text i18next picks for a
 * number. `texts` flattens a nested catalogue into pairs of dotted key and text for the tests that
 * go through all of it. The language belongs to the shared `i18n` and outlasts a test, so the
 * tests on numbers switch it first.
 */
import { expect, test } from 'vitest'
import en from './en.json'
import { i18n, switchLanguage } from './i18n'
import vi from './vi.json'

type Tree = { [key: string]: string | Tree }

/**
 * A text `x` under `b` inside `a` becomes the pair `a.b` and `x`.
 */
const texts = (tree: Tree, path = ''): [string, string][] =>
  Object.entries(tree).flatMap(([key, value]) =>
    typeof value === 'string' ? [[path + key, value]] : texts(value, `${path}${key}.`),
  )

/** A text that depends on a number may have two forms in one language and one in the other. */
const placeholders = (catalogue: Tree) =>
  Object.fromEntries(
    texts(catalogue).map(([key, text]) => [
      key.replace(/_(one|other)$/, ''),
      (text.match(/{{.*?}}|<\/?\w+>/g) ?? []).sort(),
    ]),
  )

test('both languages have the same keys, and texts with the same places to fill in', () => {
  // With the ending cut off, both forms of a text fall on one key, and `fromEntries` keeps the
  // later one. The places are sorted, because languages put their words in different orders.
  expect(placeholders(vi)).toEqual(placeholders(en))
  // `toEqual` ignores the order of keys in objects, but not in these arrays, so the top-level
  // sections must also come in the same order.
  expect(Object.keys(vi)).toEqual(Object.keys(en))
})

test.each([
  ['English', en],
  ['Vietnamese', vi],
])('a text with two forms has both in %s', (_, catalogue) => {
  const keys = texts(catalogue).map(([key]) => key)
  const having = (form: string) =>
    keys.filter((key) => key.endsWith(form)).map((key) => key.slice(0, -form.length))
  expect(having('_one')).toEqual(having('_other'))
})

test('numbers choose the form of a text and are written as the language does', async () => {
  await switchLanguage('en')
  const english = [
    i18n.t('review.generateCount', { count: 1 }),
    i18n.t('review.generateCount', { count: 0 }),
    i18n.t('editWorkflow.keptSummary', { count: 1, length: '0:05' }),
    i18n.t('voicePicker.addCount', { count: 1234 }),
  ]
  expect(english).toEqual([
    'Generate 1 Video',
    'Generate 0 Videos',
    'Saves 1 video · 0:05',
    'Add 1,234 voices',
  ])

  await switchLanguage('vi')
  const vietnamese = [
    i18n.t('editWorkflow.keptSummary', { count: 1, length: '0:05' }),
    i18n.t('voicePicker.addCount', { count: 1234 }),
  ]
  // Vietnamese has no separate singular, and it parts thousands with a dot.
  expect(vietnamese).toEqual(['Lưu ra 1 video · 0:05', 'Thêm 1.234 giọng'])
  expect(localStorage.getItem('quorvane:language')).toBe('vi')
  expect(document.documentElement.lang).toBe('vi')
})

test('one of something is told in the singular', async () => {
  await switchLanguage('en')
  const told = texts(en).map(([key, text]) => {
    // Each place is filled with 1, whatever its name, so a text like "{{files}} files" turns into
    // "1 files" and is caught below.
    const numbers = [...text.matchAll(/{{(\w+)/g)].map(([, name]) => [name, 1])
    return i18n.t(key.replace(/_(one|other)$/, '') as 'output.listTitle', {
      ...Object.fromEntries(numbers),
      count: 1,
    })
  })
  expect(told).toContain('Saved 1 video into 1 file')
  // A text with "all" is only shown for several.
  const NOUNS = 'videos|clips|files|items|tracks|credits|chars|voices|voiceovers|parts|plays|likes'
  expect(
    told.filter((text) => RegExp(`(?<!all )\\b1 (more )?(${NOUNS})\\b`, 'i').test(text)),
  ).toEqual([])
})

// The second argument is the default for a missing key, and an empty text must win over it.
test('an empty text is a text', () => {
  expect(i18n.t('autoThumbnail.tornHoldHint', 'a hint')).toBe('')
})

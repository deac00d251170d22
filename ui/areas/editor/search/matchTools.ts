import type { ToolEntry, ToolTab } from './toolRegistry'

export interface ToolItem extends ToolEntry {
  label: string
  hint: string
}

/** Without accents, capitals and signs, as many users type. */
const searchable = (text: string) =>
  text
    .normalize('NFD')
    .replace(/\p{Diacritic}/gu, '')
    .toLowerCase()
    .replaceAll('đ', 'd')
    .replace(/[^a-z0-9]+/g, ' ')
    .trim()

/**
 * The tools with all words of the query, those whose names begin with it first, and last what needs something else
 * before. Without a query, the panels and what can be changed of the selected clip.
 */
export function matchTools<Item extends ToolItem>(
  items: Item[],
  tab: ToolTab | 'all',
  query: string,
): Item[] {
  const wanted = searchable(query)
  const rankOf = ({ label, needs }: Item) => {
    const at = searchable(label).indexOf(wanted)
    return (needs ? 3 : 0) + (at < 0 ? 2 : Math.min(at, 1))
  }
  return items
    .filter((item) => tab === 'all' || item.tab === tab)
    .filter(({ needs, group }) => wanted || !(needs || group === 'timeline'))
    .filter(({ label, hint, keywords }) => {
      const haystack = searchable(`${label} ${hint} ${keywords}`)
      return wanted.split(' ').every((word) => haystack.includes(word))
    })
    .toSorted((one, other) => (wanted ? rankOf(one) - rankOf(other) : 0))
}

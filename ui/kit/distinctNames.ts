/** What the rows of a list are called by a screen reader: where several have one title, also by their place. */
export function distinctNames(titles: readonly string[]): string[] {
  const counts = new Map<string, number>()
  for (const title of titles) counts.set(title, (counts.get(title) ?? 0) + 1)
  return titles.map((title, index) => (counts.get(title) === 1 ? title : `${title} (${index + 1})`))
}

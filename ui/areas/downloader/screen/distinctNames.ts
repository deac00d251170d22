/** What the rows of a list are called by a screen reader: where several have one title, also by their place. */
export function distinctNames(titles: readonly string[]): string[] {
  return titles.map((title, index) =>
    titles.indexOf(title) === titles.lastIndexOf(title) ? title : `${title} (${index + 1})`,
  )
}

const letters = new Intl.Segmenter()
const utf8 = new TextEncoder()

/** What fits of a name, where file systems count bytes. Each letter keeps its accents. */
export function shortenName(name: string, mostBytes: number, mostCharacters = mostBytes) {
  let shortened = ''
  for (const { segment } of letters.segment(name)) {
    const longer = shortened + segment
    if (longer.length > mostCharacters || utf8.encode(longer).length > mostBytes) break
    shortened = longer
  }
  return shortened
}

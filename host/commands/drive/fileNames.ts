const LONGEST_NAME = 120

/** File systems count bytes, and allow 255 of them. The file's id stands before the name. */
const LONGEST_NAME_BYTES = 150

/** What is left of a name when everything is taken out that a file's name may not have. */
export function sanitizeFileName(name: string) {
  const cleaned = name
    .replace(/[/\\]/g, '_')
    // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what is looked for
    .replace(/[\u0000-\u001f:*?"<>|]/g, '')
    .replace(/^\.+/, '')
    .trim()
  return shorten(cleaned).replace(/[. ]+$/, '') || 'drive-file'
}

/** Takes letters out before the ending, by which programs know what the file is. */
function shorten(name: string) {
  const [ending = ''] = /\.\w{1,10}$/.exec(name) ?? []
  const letters = [...name.slice(0, name.length - ending.length)].slice(0, LONGEST_NAME)
  const shortened = () => letters.join('') + ending
  while (shortened().length > LONGEST_NAME || Buffer.byteLength(shortened()) > LONGEST_NAME_BYTES) {
    letters.pop()
  }
  return shortened()
}

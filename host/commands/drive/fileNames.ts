import { findNameFault, shortenName } from '../../../common/fileNames'

const LONGEST_NAME = 120

/** File systems count bytes, and allow 255 of them. What is made of the file has a longer name. */
const LONGEST_NAME_BYTES = 150

/** Takes out of a name what some system doesn't allow in one. */
export function sanitizeFileName(name: string) {
  const cleaned = name
    .replace(/[/\\]/g, '_')
    // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what is looked for
    .replace(/[\u0000-\u001f:*?"<>|]/g, '')
    .replace(/^\.+/, '')
    .trim()
  const usable = shorten(cleaned).replace(/[. ]+$/, '') || 'drive-file'
  return findNameFault(usable) === 'reserved' ? `_${usable}` : usable
}

/** Keeps the ending, by which programs recognise the file. */
function shorten(name: string) {
  const [ending = ''] = /\.\w{1,10}$/.exec(name) ?? []
  const { length } = ending
  const stem = name.slice(0, name.length - length)
  return shortenName(stem, LONGEST_NAME_BYTES - length, LONGEST_NAME - length) + ending
}

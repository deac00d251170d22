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

/** A tab, for one, comes with what was copied from a table. */
const REFUSED_BY_WINDOWS = /[<>:"/\\|?*\p{Cc}]/gu

/** Names that Windows keeps for devices, with any ending. */
const isDevice = (name: string) => /^(con|prn|aux|nul|com[1-9]|lpt[1-9]) *(\.|$)/i.test(name)

/** A name that every file system takes. */
export function toSafeFileName(name: string) {
  const safe = name
    .replace(REFUSED_BY_WINDOWS, '_')
    .replaceAll('..', '_')
    .replace(/[. ]+$/, '')
    .trim()
  return isDevice(safe) ? `_${safe}` : safe || 'untitled'
}

/** The name of a file without its folder and its extension, from a path of either platform. */
const fileStem = (path: string) => path.replace(/^.*[\\/]/s, '').replace(/(?<=.)\.[^.]*$/s, '')

/** The Explorer and most players on Windows open no file with a longer path. */
const LONGEST_WINDOWS_PATH = 259
/** What "\clip-title-card (10).mp4" has beside "clip", and some more. */
const LONGEST_ENDING = 24
/** In a folder that is too deep anyhow, this tells files apart. */
const SHORTEST_STEM = 10

const isOfWindows = (path: string) => /^([a-z]:|\\)\\/i.test(path)

/**
 * What the names of all that is made from a file begin with. File systems allow 255 bytes, and there
 * must be room for "-scene-001.mp4". The project may lie on a disk that takes fewer characters than
 * that of the file. `folder` is where it is made; with two `levels`, in a folder there that has the name too.
 */
export function outputStem(path: string, folder = '', levels = 1) {
  const room = Math.floor((LONGEST_WINDOWS_PATH - folder.length) / levels) - LONGEST_ENDING
  const most = isOfWindows(folder) ? Math.max(room, SHORTEST_STEM) : undefined
  return toSafeFileName(shortenName(fileStem(path), 230, most))
}

/** "clip.mp4", or else "clip (2).mp4" and so on. */
export function freeName(stem: string, extension: string, isTaken: (name: string) => boolean) {
  let name = stem + extension
  for (let number = 2; isTaken(name); number++) name = `${stem} (${number})${extension}`
  return name
}

/** Alike for two names that some disk takes for the same. */
export const nameKey = (name: string) => name.normalize().toLowerCase()

/**
 * Whether a stored name is that of a single file or folder, and leads nowhere else. What earlier versions have
 * made may bear names that `findNameFault` refuses. On Windows a colon follows the name of a drive, or stands
 * before a hidden part of a file.
 */
export const isSingleName = (name: string, isOnWindows: boolean) =>
  !/^[. ]*$|[/\\\p{Cc}]/u.test(name) && !(isOnWindows && name.includes(':'))

export type NameFault = 'empty' | 'tooLong' | 'invalid' | 'reserved'

/** Why some file system wouldn't take this name; null when all do. */
export function findNameFault(name: string): NameFault | null {
  if (!name) return 'empty'
  if (name.length > 255) return 'tooLong'
  if (name.search(REFUSED_BY_WINDOWS) >= 0 || /\.\.|[. ]$/.test(name)) return 'invalid'
  return isDevice(name) ? 'reserved' : null
}

const KEY_WORDS = [
  'error',
  'invalid',
  'nan',
  '+-inf',
  'unable',
  'no such',
  'cannot',
  'denied',
  'could not write',
]

/** These only say that there is some trouble. */
const EMPTY_WORDS = ['conversion failed', 'error initializing output stream']

/** The last line that names the trouble. */
const findKeyLine = (lines: string[]) =>
  lines.findLast((line) => {
    const text = line.toLowerCase()
    const has = (word: string) => text.includes(word)
    return KEY_WORDS.some(has) && !EMPTY_WORDS.some(has)
  })

/** As a terminal shows them: a carriage return starts the line over. */
const shownLines = (text: string) =>
  text
    .split('\n')
    .map((line) => line.trim().replace(/^.*\r/s, '').trim())
    .filter((line) => line !== '')

/** What is wrong with a disk, a folder or a file; FFmpeg adds a path, or the step that failed. */
const PLAIN_REASON = new RegExp(
  [
    ...['No space left on device', 'Disk quota exceeded', 'Read-only file system'],
    ...['Input/output error', 'Permission denied', 'No such file or directory', 'Is a directory'],
    'Invalid data found when processing input',
  ].join('|'),
)

/** What a program's error output comes down to, in one line. */
export function lastStderrLine(text: string) {
  const lines = shownLines(text)
  const line = findKeyLine(lines) ?? lines.at(-1) ?? 'unknown error'
  return PLAIN_REASON.exec(line)?.[0] ?? line.replace(PART_OF_FFMPEG, '')
}

/** Such as "[libx264 @ 0x55c3b661bb40] ". */
const PART_OF_FFMPEG = /^\[[^\]]* @ \w+\] /

/** Whether a filter is missing or has failed, or has made of a sound what can't be encoded. */
export const tellsOfFilter = (text: string) =>
  /No such filter: |\[Parsed_\w+ @ |Input contains \(near\) NaN/.test(text)

const KEPT_CHARACTERS = 32 * 1024

/** Drops the front of a long error output, in a way that `lastStderrLine` stays the same. */
export function shortenStderr(text: string) {
  if (text.length < 2 * KEPT_CHARACTERS) return text
  return `${findKeyLine(shownLines(text)) ?? ''}\n${text.slice(-KEPT_CHARACTERS)}`
}

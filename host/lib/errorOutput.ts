const KEY_WORDS = ['error', 'invalid', 'nan', '+-inf', 'unable', 'no such', 'cannot', 'denied']

/** The last line that names the trouble; "conversion failed" only says that there is some. */
const findKeyLine = (lines: string[]) =>
  lines.findLast((line) => {
    const text = line.toLowerCase()
    return KEY_WORDS.some((word) => text.includes(word)) && !text.includes('conversion failed')
  })

/** As a terminal shows them: a carriage return starts the line over. */
const shownLines = (text: string) =>
  text
    .split('\n')
    .map((line) => line.trim().replace(/^.*\r/s, '').trim())
    .filter((line) => line !== '')

/** What a program's error output comes down to, in one line. */
export function lastStderrLine(text: string) {
  const lines = shownLines(text)
  if (lines.length === 0) return 'unknown error'
  const last = lines.slice(-4)
  const key = findKeyLine(lines)
  return (key === undefined || last.includes(key) ? last : [key, ...last]).join(' | ')
}

const KEPT_CHARACTERS = 32 * 1024

/** Drops the front of a long error output, in a way that `lastStderrLine` stays the same. */
export function shortenStderr(text: string) {
  if (text.length < 2 * KEPT_CHARACTERS) return text
  return `${findKeyLine(shownLines(text)) ?? ''}\n${text.slice(-KEPT_CHARACTERS)}`
}

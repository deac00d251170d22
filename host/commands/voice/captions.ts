import type { CaptionSegment, CaptionWord } from '../../../common/speech'

/** What a recogniser has heard. Its tokens are parts of words, each with its start in seconds. */
export interface Recognition {
  text: string
  tokens: string[]
  timestamps: number[]
}

const LONGEST_PAUSE_SECS = 0.55
const LONGEST_TOKEN_SECS = 0.4
/** A line that reaches one of these is broken before the next word, or a few words earlier. */
const LONG_LINE = { characters: 30, secs: 3.2 }
const MOST_WORDS_MOVED = 3
const AFTER_ANY_END_SEC = 9999

/** Groups what was heard into lines of subtitles. */
export function buildSegments({ text, tokens, timestamps }: Recognition): CaptionSegment[] {
  const wholeText = text.trim().toLowerCase()
  if (wholeText === '') return []
  if (tokens.length === 0 || tokens.length !== timestamps.length) {
    return [{ text: wholeText, startSec: 0, endSec: AFTER_ANY_END_SEC }]
  }
  const lines: CaptionWord[][] = []
  for (const word of buildWords(tokens, timestamps)) {
    const line = lines.at(-1)
    if (!line || word.startSec - lineOf(line).endSec > LONGEST_PAUSE_SECS) lines.push([word])
    else if (isLong(line, word)) lines.push([...line.splice(softBreakAt(line, word)), word])
    else line.push(word)
  }
  return lines.map(lineOf)
}

const lineOf = (words: CaptionWord[]) => ({
  text: words.map(({ text }) => text).join(' '),
  startSec: words[0]?.startSec ?? 0,
  endSec: words.at(-1)?.endSec ?? 0,
  words,
})

function isLong(line: CaptionWord[], next: CaptionWord) {
  const { text, startSec } = lineOf(line)
  return text.length >= LONG_LINE.characters || next.endSec - startSec >= LONG_LINE.secs
}

/** How many words a long line keeps: it is broken where the speaker took the most time. */
function softBreakAt(line: CaptionWord[], next: CaptionWord) {
  const steps = line.map((word, index) => (line[index + 1] ?? next).startSec - word.startSec)
  const latest = steps.slice(-MOST_WORDS_MOVED - 1)
  const longest = Math.max(...latest)
  if (latest.at(-1) === longest) return line.length
  return line.length - latest.length + latest.indexOf(longest) + 1
}

function buildWords(tokens: string[], timestamps: number[]): CaptionWord[] {
  const words: { text: string; startSec: number; lastSec: number }[] = []
  for (const [index, token] of tokens.entries()) {
    const startSec = timestamps[index] ?? 0
    const word = words.at(-1)
    if (word && !opensWord(token)) {
      word.text += token
      word.lastSec = startSec
    } else {
      words.push({ text: token, startSec, lastSec: startSec })
    }
  }
  return words
    .map(({ text, startSec, lastSec }, index) => ({
      text: withoutMarks(text),
      startSec,
      endSec: Math.min(
        words[index + 1]?.startSec ?? Number.POSITIVE_INFINITY,
        lastSec + LONGEST_TOKEN_SECS,
      ),
    }))
    .filter(({ text }) => text !== '')
}

const opensWord = (token: string) => /^[▁ ]/.test(token)

const withoutMarks = (text: string) =>
  text.replaceAll('▁', ' ').replaceAll('@@', '').replace(/\s+/g, ' ').trim().toLowerCase()

import type { SpeechSpan, SttAnalysis, SttLanguage } from '../../../../../common/speech'

export interface TranscriptWord {
  text: string
  /** Of its first token. */
  startSec: number
  /** Of its last token that is no punctuation. */
  lastSec: number
}

const opensWord = (token: string) => /^[▁ ]/.test(token)
const isPunctuation = (token: string) => /^[▁ ]*[\p{P}\p{S}]+$/u.test(token)

/** Joins what a recogniser has heard into words. */
export function groupTranscriptWords(tokens: string[], timestamps: number[]): TranscriptWord[] {
  const words: TranscriptWord[] = []
  for (const [index, token] of tokens.entries()) {
    const sec = timestamps[index] ?? 0
    const word = words.at(-1)
    if (word && !opensWord(token)) {
      word.text += token
      if (!isPunctuation(token)) word.lastSec = sec
    } else {
      words.push({ text: token, startSec: sec, lastSec: sec })
    }
  }
  return words
    .map((word) => ({ ...word, text: word.text.replace(/[▁\s]+/g, ' ').trim() }))
    .filter(({ text }) => text !== '')
}

const FARTHEST_FIRST_SECS = 1
const FARTHEST_LAST_SECS = 0.5

/**
 * What is said in a part of a recording. Its words are those heard in the whole; what was heard in the
 * part alone only tells with which of them it begins and ends.
 */
export function alignTranscript(
  { tokens, timestamps }: Pick<SttAnalysis, 'tokens' | 'timestamps'>,
  { startSec, endSec }: SpeechSpan,
  clipText: string,
): string {
  const words = groupTranscriptWords(tokens, timestamps)
  const heard = clipText.split(/\s+/).map(bare).filter(Boolean)

  const toStart = (word: TranscriptWord) => Math.abs(word.startSec - startSec)
  const first = nearest(words, heard[0], toStart, FARTHEST_FIRST_SECS)
  const rest = first === -1 ? words.filter((word) => word.startSec >= startSec) : words.slice(first)

  const toEnd = (word: TranscriptWord) => Math.abs(word.lastSec - endSec)
  const last = nearest(rest, heard.at(-1), toEnd, FARTHEST_LAST_SECS)
  const chosen =
    last === -1 ? rest.filter((word) => word.lastSec < endSec) : rest.slice(0, last + 1)
  return chosen.map(({ text }) => text).join(' ')
}

const bare = (word: string) => word.toLowerCase().replace(/[\p{P}\p{S}]/gu, '')

/** The place of this word where it is said nearest to a time; -1 where it isn't said near enough. */
function nearest(
  words: TranscriptWord[],
  text: string | undefined,
  distance: (word: TranscriptWord) => number,
  farthest: number,
) {
  const distances = words.map((word) =>
    bare(word.text) === text ? distance(word) : Number.POSITIVE_INFINITY,
  )
  const least = Math.min(...distances)
  return least <= farthest ? distances.indexOf(least) : -1
}

/** The Vietnamese recogniser writes capitals where there are none. */
export const normalizeTranscript = (text: string, language: SttLanguage): string =>
  language === 'vi' ? text.trim().toLowerCase() : text.trim()

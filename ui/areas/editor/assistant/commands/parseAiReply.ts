import { parseJsonOrNull } from '../../../../../common/parseJsonOrNull'
import { type AiCommand, sanitizeAiCommands } from './aiCommands'

export interface AiReply {
  commands: AiCommand[]
  /** What it says behind its commands, or in place of them: what it can't do of what is asked for. */
  words: string
  /** Its end is missing, and with it what counts. */
  isCutOff: boolean
}

const LONGEST_WORDS = 1500

/** Reads an answer, which may have other words around its commands, also drafts of them. Then the last ones count. */
export function parseAiReply(reply: string): AiReply {
  const answer = withoutThoughts(reply)
  // What it has only thought of so far is no answer.
  if (STILL_THINKS.test(answer)) return { commands: [], words: '', isCutOff: true }
  let commands: AiCommand[] = []
  let words = ''
  let readUntil = 0
  let isCutOff = /^\s*<think>/i.test(answer)
  for (const { index: from } of answer.matchAll(/\[\s*(?=[{\]]|$)/g)) {
    if (from < readUntil) continue
    const to = endOfList(answer, from)
    isCutOff = to === null
    if (to === null) continue
    const found = sanitizeAiCommands(parseJsonOrNull(answer.slice(from, to)))
    words += answer.slice(readUntil, from)
    readUntil = to
    if (found.length === 0) continue
    commands = found
    words = ''
  }
  words += answer.slice(readUntil)
  if (commands.length === 0) {
    commands = sanitizeAiCommands(words.match(LOOSE_COMMAND)?.map(parseJsonOrNull))
    const others = words.split(LOOSE_COMMAND)
    isCutOff ||= others.some((part) => /\{\s*"op"/.test(part))
    words = (commands.length > 0 ? others.slice(-1) : others).join('')
  }
  return { commands, words: withoutFences(words).slice(0, LONGEST_WORDS), isCutOff }
}

/** Some models write one command a line, as they were shown them, and no list. */
const LOOSE_COMMAND = /\{\s*"op"(?:[^{}"]|"(?:[^"\\]|\\.)*"|\{(?:[^{}"]|"(?:[^"\\]|\\.)*")*\})*\}/gs

const STILL_THINKS = /^\s*<think>(?!.*<\/think>)/is

/** Some models tell what they think first. */
function withoutThoughts(reply: string) {
  const answer = reply.slice(reply.lastIndexOf('</think>') + '</think>'.length)
  return reply.includes('</think>') && answer.trim() ? answer : reply
}

/** Without the marks of code, and what is left of an object around the commands. */
const withoutFences = (words: string) =>
  words
    .replace(/```\w*/g, '')
    .replace(/^\s*,\s*".*\}/s, '')
    .replace(/^[\s\]}]+/, '')
    .trim()

const TEXT_OR_BRACKET = /"(?:[^"\\]|\\.)*"|[[\]]/gs

/** Behind its closing bracket, or null where that is missing. */
function endOfList(answer: string, from: number) {
  TEXT_OR_BRACKET.lastIndex = from
  let depth = 0
  for (let found = TEXT_OR_BRACKET.exec(answer); found; found = TEXT_OR_BRACKET.exec(answer)) {
    if (found[0] === '[') depth++
    if (found[0] === ']') depth--
    if (depth === 0) return TEXT_OR_BRACKET.lastIndex
  }
  return null
}

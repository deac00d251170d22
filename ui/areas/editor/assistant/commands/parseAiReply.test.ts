/*
 * Feeds whole model answers to parseAiReply and checks the three things it returns: commands,
 * words and whether the end is missing. The first table pins which commands count when an answer
 * also holds thoughts, drafts, fences or stray brackets. The second cuts answers off at different
 * places, and the last two check which words are left, first without commands and then behind
 * them. Commands are compared by their op alone, so their other fields are not checked here.
 */
import { expect, test } from 'vitest'
import { parseAiReply } from './parseAiReply'

const undo = { op: 'clearColor', clipId: 'a' }
/**
 * The quotes and brackets inside the content are there on purpose: a bracket within a JSON string
 * must not count as the end of the list, and the escaped quotes must not end the string.
 */
const text = { op: 'addText', content: 'Only "50%" [today]', preset: 'title' }
const list = (...commands: object[]) => JSON.stringify(commands)

test.each<[answer: string, ops: string[]]>([
  [`Sure!\n\`\`\`json\n${list(undo)}\n\`\`\` Done.`, ['clearColor']],
  [`<think>They want [a title]. Draft: ${list(undo, undo)}</think>\n${list(text)}`, ['addText']],
  [`${list(text)}\nSee [the help](https://example.com/a[1]).`, ['addText']],
  [`Draft: ${list(undo)} No, better: ${list(text, undo)}`, ['addText', 'clearColor']],
  [`Draft: [{"op": ...}] ${list(undo)}`, ['clearColor']],
  [`{"commands":${list(undo)}}`, ['clearColor']],
  ['{"op":"clearColor"}', []],
  [
    `\`\`\`json\n${JSON.stringify({ ...text, style: { box: null } })}\n${JSON.stringify(undo)}\n\`\`\``,
    ['addText', 'clearColor'],
  ],
  [`<think>${list(undo)}</think>[]`, []],
])('%s is followed', (answer, ops) => {
  const { commands, isCutOff } = parseAiReply(answer)
  expect([commands.map(({ op }) => op), isCutOff]).toEqual([ops, false])
})

// The first case lacks only its closing bracket. The second breaks off within the key "content",
// and the fifth is a loose command without a list that stops at "Onl.
test.each([
  `<think>${list(undo)}</think>${list(text).slice(0, -1)}`,
  list(text, undo).slice(0, 25),
  '<think>The user wants',
  `<think>Perhaps ${list(undo)}, or rather`,
  JSON.stringify(text).slice(0, 30),
  'Here you are:\n[',
])('%s is cut off', (answer) => {
  expect(parseAiReply(answer).isCutOff).toBe(true)
})

test.each([
  ['I can’t add music [yet].', 'I can’t add music [yet].'],
  ['<think>No music here.</think>\n[]\nI can’t add music.', 'I can’t add music.'],
  ['```json\n[]\n```', ''],
])('what %j says is %j', (answer, words) => {
  expect(parseAiReply(answer)).toEqual({ commands: [], words, isCutOff: false })
})

// Words before or between commands are dropped, for they belong to drafts. Of the object in the
// fourth case, the rest with its note goes too, although the note has braces of its own.
test.each([
  [`Sure:\n\`\`\`json\n${list(text)}\n\`\`\`\nI have no music.`, 'I have no music.'],
  [`Draft: ${list(undo)} No, better: ${list(text)}`, ''],
  [`{"commands":${list(text)}}`, ''],
  [`{"commands":${list(text)},"note":"One {title}"}\nI have no music.`, 'I have no music.'],
  [
    `First\n${JSON.stringify(undo)}\nthen\n${JSON.stringify(text)}\nI have no music.`,
    'I have no music.',
  ],
])('behind its commands, %j says %j', (answer, words) => {
  expect(parseAiReply(answer).words).toBe(words)
})

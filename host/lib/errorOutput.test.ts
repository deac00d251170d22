/*
 * Checks the one-line summary of a program's error output, and that shortening the output while it
 * grows doesn't change that summary.
 */
import { expect, test } from 'vitest'
import { lastStderrLine, shortenStderr } from './errorOutput'

test.each([
  ['nothing', ' \n\n', 'unknown error'],
  ['the last four lines', 'a\nb\r\n  c\n\nd\ne\n', 'b | c | d | e'],
  ['a key line before them', 'Error one\nNo such file\na\nb\nc\nd', 'No such file | a | b | c | d'],
  ['a key line among them', 'Error one\na\nb\nNo such file\nd', 'a | b | No such file | d'],
  ['no mere "conversion failed"', 'Error: Conversion failed!\na\nb\nc\nd', 'a | b | c | d'],
  ['what a terminal would show', 'frame=1\rframe=2\rInvalid data\n', 'Invalid data'],
])('sums up an error output: %s', (_, text, summary) => {
  expect(lastStderrLine(text)).toBe(summary)
})

test.each([
  ['lines', '\n'],
  ['one endless line', '\r'],
])('a long error output takes little memory and keeps its summary: %s', (_, lineEnd) => {
  // Some 240,000 characters come in, with the only key line at the very front. Each cut, made from
  // 65,536 characters on, must carry that line along with the last 32,768.
  const chunks = ['Stream map: no such stream\n', ...Array(20_000).fill(`frame=12345${lineEnd}`)]
  const kept = chunks.reduce((text, chunk) => shortenStderr(text + chunk), '')
  expect(kept.length).toBeLessThan(70_000)
  expect(lastStderrLine(kept)).toBe(lastStderrLine(chunks.join('')))
})

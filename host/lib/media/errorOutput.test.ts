/*
 * Pins down which one line an error output is summed up by, and that shortening the output while
 * it grows doesn't change that line.
 */
import { expect, test } from 'vitest'
import { lastStderrLine, shortenStderr } from './errorOutput'

test.each([
  ['nothing', ' \n\n', 'unknown error'],
  ['the last line', 'a\r\n  b\n\n', 'b'],
  ['the last that names the trouble', 'Error one\nNo such file\na\n', 'No such file'],
  ['no mere "conversion failed"', 'a\nInvalid data\nError: Conversion failed!', 'Invalid data'],
  ['what a terminal would show', 'frame=1\rframe=2\rInvalid data\n', 'Invalid data'],
  ['no part of FFmpeg', '[x @ 0x55c3b661bb40] Invalid width\nx', 'Invalid width'],
  [
    'the reason of the system',
    'Error closing file /clips/.1.mp4: No space left on device\nConversion failed!',
    'No space left on device',
  ],
  [
    'the reason before a mere "error"',
    'Could not write header: No space left on device\nError initializing output stream 0:0 -- ',
    'No space left on device',
  ],
])('sums up an error output: %s', (_, text, summary) => {
  expect(lastStderrLine(text)).toBe(summary)
})

test.each([
  ['lines', '\n'],
  ['one endless line', '\r'],
])('a long error output takes little memory and keeps its summary: %s', (_, lineEnd) => {
  // With 12 characters a chunk this comes to some 240,000, so that the text is cut several times.
  const chunks = ['Stream map: no such stream\n', ...Array(20_000).fill(`frame=12345${lineEnd}`)]
  // The only telling line comes first and soon falls outside the kept end, so each cut has to find
  // it and put it in front again.
  const kept = chunks.reduce((text, chunk) => shortenStderr(text + chunk), '')
  expect(kept.length).toBeLessThan(70_000)
  expect(lastStderrLine(kept)).toBe(lastStderrLine(chunks.join('')))
})

import type { Readable } from 'node:stream'

/** Hands on each line of a text. Node's own `readline` also breaks lines at signs that captions may have. */
export function readLines(stream: Readable, onLine: (line: string) => void) {
  let begun = ''
  stream.setEncoding('utf8').on('data', (part: string) => {
    const lines = (begun + part).split('\n')
    begun = lines.pop() ?? ''
    for (const line of lines) if (line.trim() !== '') onLine(line)
  })
}

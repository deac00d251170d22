/*
 * Types strings of keys into a simulated field, reports each change to `makeTypingSteps` as a real
 * field would, then compares the texts that undo and redo give back. Only `performance` is faked,
 * so a pause takes no real time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { makeTypingSteps } from './typingSteps'

beforeEach(() => void vi.useFakeTimers({ toFake: ['performance'] }))
afterEach(() => void vi.useRealTimers())

/** A field in which "<" is Backspace, "…" a pause, "[" selects all, and anything else is typed. */
function type(keys: string) {
  const steps = makeTypingSteps()
  let text = ''
  let from = 0
  for (const key of keys) {
    // A key after 50 ms is within the 500 ms that continue a step, while 1000 ms ends it.
    vi.advanceTimersByTime(key === '…' ? 1000 : 50)
    if (key === '[') from = 0
    if ('…['.includes(key)) continue
    const isErased = key === '<'
    // With nothing selected, Backspace drops the last letter. Otherwise only what stands before
    // `from` is kept, so "[" and then "x" leaves just "x".
    const kept = text.slice(0, isErased && from === text.length ? -1 : from)
    const next = isErased ? kept : kept + key
    steps.note(text, { text: next, caret: next.length })
    text = next
    from = text.length
  }
  return { steps, text }
}

test.each([
  { typed: 'words', keys: 'Váy hoa\nmới', back: ['Váy hoa', 'Váy', ''] },
  { typed: 'a slip after a pause', keys: 'Váy hoa…xyz', back: ['Váy hoa', 'Váy', ''] },
  { typed: 'letters erased by accident', keys: 'Váy hoa<<<<<', back: ['Váy hoa', 'Váy', ''] },
  { typed: 'all erased at once', keys: 'Váy hoa[<', back: ['Váy hoa', 'Váy', ''] },
  { typed: 'over a selection', keys: 'Váy hoa[xy', back: ['Váy hoa', 'Váy', ''] },
  { typed: 'with a keyboard program', keys: 'va<áy d<đe<ẹp', back: ['váy', ''] },
  { typed: 'the same, slowly', keys: 'va…<áy', back: ['va', ''] },
])('steps back in what is typed: $typed', ({ keys, back }) => {
  const { steps, text } = type(keys)
  // One undo more than there are steps: it has to stay at the empty text and not give null.
  const seen = Array.from({ length: back.length + 1 }, () => steps.take('undo'))
  expect(seen.map((typed) => typed?.text)).toEqual([...back, ''])
  expect(seen.every((typed) => typed?.caret === typed?.text.length)).toBe(true)
  for (const _ of seen) steps.take('redo')
  expect(steps.take('redo')?.text).toBe(text)
})

/*
 * Checks the undo keys and the time field by sending them real DOM events. The first table presses
 * keys with Ctrl held and compares the callbacks that ran; the second types a text, confirms it
 * and compares what was committed.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { fill, render } from '../testing/render'
import { TimeField } from './TimeField'
import { UndoRedoBar } from './UndoRedoBar'

test.each([
  { keys: ['z', 'Z', 'y'], canUndo: true, canRedo: true, steps: ['undo', 'redo', 'redo'] },
  { keys: ['z', 'Z', 'y'], canUndo: true, canRedo: false, steps: ['undo'] },
  { keys: ['z', 'Z', 'y'], canUndo: false, canRedo: false, steps: [] },
  { keys: ['z'], canUndo: true, canRedo: true, typed: true, steps: [] },
])(
  'the keys obey what the buttons do: $steps',
  async ({ keys, canUndo, canRedo, typed, steps }) => {
    const done: string[] = []
    const page = await render(
      <>
        <UndoRedoBar
          canUndo={canUndo}
          canRedo={canRedo}
          onUndo={() => done.push('undo')}
          onRedo={() => done.push('redo')}
        />
        <input />
      </>,
    )
    for (const key of keys) {
      const press = { key, ctrlKey: true, shiftKey: key === 'Z', bubbles: true }
      // From the page the event bubbles up to the window, where the bar listens; from the input it
      // gets there too, but must be ignored.
      const target = typed ? page.querySelector('input') : page
      await act(async () => target?.dispatchEvent(new KeyboardEvent('keydown', press)))
    }
    expect(done).toEqual(steps)
  },
)

// With limits of 10 and 90, 500 is committed as 90 and 0 as 10. The value 20.04 is shown as
// 0:20.0, so typing that again must not commit a rounded 20.
test.each([
  ['1:15,5', 75.5],
  ['500', 90],
  ['0', 10],
  ['soon', null],
  ['0:20.0', null], // as it was
])('%s typed as a time gives %s', async (text, seconds) => {
  const commit = vi.fn()
  const page = await render(
    <TimeField label="From" value={20.04} min={10} max={90} onCommit={commit} />,
  )
  const field = page.querySelector('input') as HTMLInputElement
  await act(async () => field.focus())
  expect([field.selectionStart, field.selectionEnd]).toEqual([0, field.value.length])
  await fill(field, text)
  const pressEnter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })
  await act(async () => field.dispatchEvent(pressEnter))
  // Leaving the field after Enter must not commit a second time: the calls are compared as a whole
  // list.
  await act(async () => field.dispatchEvent(new FocusEvent('focusout', { bubbles: true })))
  expect(commit.mock.calls).toEqual(seconds === null ? [] : [[seconds]])
  expect(field.value).toBe('0:20.0')
})

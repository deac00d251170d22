/*
 * Checks where the keyboard focus goes when a confirmation opens and after it closes. `Screen`
 * holds a `Row`, which holds both the button that asks and the dialog, so confirming removes the
 * two together and leaves only the heading.
 */
import { act, useEffect, useRef, useState } from 'react'
import { expect, test } from 'vitest'
import { press } from '../../testing/press'
import { render } from '../../testing/render'
import { Confirmation } from './Confirmation'

/** Takes the focus itself. */
function Reason() {
  const field = useRef<HTMLInputElement>(null)
  // Runs once on mounting, so the field asks for the focus as the dialog's content appears.
  useEffect(() => field.current?.focus(), [])
  return <input ref={field} aria-label="Reason" />
}

function Row({ onDelete }: { onDelete(): void }) {
  const [asking, setAsking] = useState(false)
  const texts = { title: 'Delete?', description: 'For good.', cancel: 'Cancel' }
  return (
    <>
      <button type="button" onClick={() => setAsking(true)}>
        Delete
      </button>
      <Confirmation open={asking} onOpenChange={setAsking} {...texts}>
        <Reason />
        <button type="button" id="yes" onClick={onDelete}>
          Yes
        </button>
      </Confirmation>
    </>
  )
}

function Screen() {
  const [hasRow, setHasRow] = useState(true)
  return (
    <main>
      <h1>Projects</h1>
      {hasRow && <Row onDelete={() => setHasRow(false)} />}
    </main>
  )
}

// The cancel button must get the focus with either value, though its place in the footer differs.
test.each([false, true])(
  'one Enter too many leaves everything as it is: %s',
  async (prefersCancel) => {
    const texts = { title: 'Open another?', description: 'Work stops.', cancel: 'Stay' }
    await render(
      <Confirmation open onOpenChange={() => {}} prefersCancel={prefersCancel} {...texts}>
        <button type="button">Open</button>
      </Confirmation>,
    )
    // Polled, since the focus may move only after `render` has resolved.
    await expect.poll(() => document.activeElement?.textContent).toBe('Stay')
  },
)

test('when what it was opened from is deleted, the keyboard goes on at the heading', async () => {
  const shown = await render(<Screen />)
  const button = shown.querySelector('button')
  button?.focus()
  await act(async () => button?.click())
  // Searches the whole document, as the dialog need not be drawn inside `shown`.
  await act(async () => document.querySelector<HTMLElement>('#yes')?.click())
  await expect.poll(() => document.activeElement?.tagName).toBe('H1')
})

test('the keyboard returns to what a dialog was opened from', async () => {
  const shown = await render(<Screen />)
  const button = shown.querySelector('button')
  button?.focus()
  await act(async () => button?.click())
  // The field's own choice must win over the dialog's initial focus.
  expect(document.activeElement?.tagName).toBe('INPUT')
  await press('Cancel')
  // The row still exists after cancelling, so the very same button element must be focused again.
  await expect.poll(() => document.activeElement).toBe(button)
})

/*
 * Checks what becomes of the keyboard when the button it is on goes away or is turned off by its
 * own press. One set of cases removes a pressed button from various surroundings and looks at
 * where the focus lands. The others cover buttons that stay but are disabled, and keys that are
 * held down.
 */
import { act, type ReactNode, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '../testing/render'
import { Button } from './controls/Button'

const Row = ({ name }: { name: string }) => (
  <li>
    <Button>Open</Button>
    <Button>{name}</Button>
  </li>
)

/** Each is drawn with the button, and without it once that is pressed. */
const PLACES: [next: string, place: (button: ReactNode) => ReactNode][] = [
  [
    'what takes its place',
    (button) => (
      <p>
        <Button>Check</Button>
        {button ?? <Button key="new">what takes its place</Button>}
        <Button>Remove</Button>
      </p>
    ),
  ],
  [
    'what is left of its row',
    (button) => (
      <ul>
        <Row name="Before" />
        <li>
          <Button>what is left of its row</Button>
          {button}
        </li>
        <Row name="After" />
      </ul>
    ),
  ],
  [
    'the next row',
    (button) => (
      <ul>
        <Row name="Before" />
        {button && (
          <li>
            <Button>Open</Button>
            {button}
          </li>
        )}
        <Row name="the next row" />
      </ul>
    ),
  ],
  [
    'the row before, after the last one',
    (button) => (
      <ul>
        <Row name="the row before, after the last one" />
        {button && <li>{button}</li>}
      </ul>
    ),
  ],
  [
    'the step around it',
    (button) => (
      <>
        <Button>Other step</Button>
        <section tabIndex={-1}>the step around it{button}</section>
      </>
    ),
  ],
  ['the heading', (button) => button],
]

/**
 * Takes the button out by its own press, as a row does that removes itself. The heading is there
 * in every case, as the last resort when the place leaves nothing nearer.
 */
function Screen({ place }: { place(button: ReactNode): ReactNode }) {
  const [isThere, setThere] = useState(true)
  const button = (
    <Button id="pressed" onClick={() => setThere(false)}>
      Press
    </Button>
  )
  return (
    <main>
      <h1>the heading</h1>
      {place(isThere ? button : null)}
    </main>
  )
}

// The name of a case is also the whole text expected of the element that gets the focus, so it
// must match that element's content exactly. Where another button takes the place, its own key
// makes React build a new element; otherwise the focused one would be reused and nothing would be
// lost.
test.each(PLACES)('when a button goes, the keyboard goes on at %s', async (next, place) => {
  const shown = await render(<Screen place={place} />)
  const button = shown.querySelector<HTMLElement>('#pressed')
  button?.focus()
  await act(async () => button?.click())
  // Polled, since the focus may move on a little after the button is gone.
  await expect.poll(() => document.activeElement?.textContent).toBe(next)

  // A key still held from the press must not press the place that has just got the focus.
  // dispatchEvent gives false when the event was cancelled, so the repeated keydown is refused
  // until a keyup and let through after it.
  const held = { key: ' ', bubbles: true, cancelable: true, repeat: true }
  const isTaken = () => document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', held))
  expect(isTaken()).toBe(false)
  dispatchEvent(new KeyboardEvent('keyup'))
  expect(isTaken()).toBe(true)
})

// With aria-disabled the element can still hold the focus, so a press has to be ignored by the
// button itself.
test('a button that is off for a while keeps the keyboard, and ignores it', async () => {
  let presses = 0
  const shown = await render(<Button aria-disabled onClick={() => presses++} />)
  const button = shown.querySelector('button')
  button?.focus()
  button?.click()
  expect([document.activeElement, presses]).toEqual([button, 0])
})

function PressedOnce({ onPress }: { onPress(): void }) {
  const [isPressed, setPressed] = useState(false)
  const press = () => {
    onPress()
    setPressed(true)
  }
  return <Button disabled={isPressed} onClick={press} />
}

// While it has the focus, the button is only marked with aria-disabled, and a second click does
// not reach onPress. The real disabled attribute comes once the focus has left.
test('a button that its own press disables is so once the keyboard has gone on', async () => {
  const onPress = vi.fn()
  const shown = await render(<PressedOnce onPress={onPress} />)
  const button = shown.querySelector('button')
  await act(async () => button?.focus())
  await act(async () => button?.click())
  await act(async () => button?.click())
  expect(onPress).toHaveBeenCalledOnce()
  expect(button?.matches('[aria-disabled=true]:not(:disabled)')).toBe(true)
  await act(async () => button?.blur())
  expect(button?.matches(':disabled')).toBe(true)
})

// Browsers click a button again on each repeated keydown of Enter, so the repeats have to be
// cancelled, which shows here as false.
test('Enter presses a button once, however long it is held', async () => {
  const shown = await render(<Button />)
  const press = (repeat: boolean) =>
    shown
      .querySelector('button')
      ?.dispatchEvent(
        new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true, repeat }),
      )
  expect([press(false), press(true)]).toEqual([true, false])
})

/*
 * Drags a bar in a lane by dispatching pointer events and checks what is drawn and what is told. A
 * press sets the anchor, moves only change what the lane shows, and the loss of the capture ends
 * the drag and reports its last times.
 */
import { act, useRef } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from '../testing/render'
import { TimelineBar } from './TimelineBar'
import { type BarPart, useBarDrag } from './useBarDrag'

const DURATION = 10
const PX_PER_SECOND = 100

const told = vi.fn()
beforeEach(() => {
  // The cases share this mock, and each expects exactly one call.
  told.mockClear()
  // The document of the tests has no layout.
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockReturnValue(
    new DOMRect(0, 0, DURATION * PX_PER_SECOND, 20),
  )
})

/** Each bar shows what is dragged of it. */
function Lane({ names }: { names: string[] }) {
  const box = useRef<HTMLDivElement>(null)
  const { dragged, begin, handlers } = useBarDrag({
    boxRef: box,
    duration: DURATION,
    // The times are a plain text here, so that the lane's content shows both the part and the
    // distance.
    drag: (_: string, part: BarPart, by) => `${part} ${by}`,
    onDragged: told,
  })
  return (
    <div ref={box} onPointerDown={(event) => begin(event, names[0] as string)} {...handlers}>
      {names.map((name) => (
        <TimelineBar key={name} start={2} end={4} duration={DURATION}>
          {dragged?.bar === name && dragged.times}
        </TimelineBar>
      ))}
    </div>
  )
}

test.each([
  ['the bar itself', 'span', 'move 1.5'],
  ['its start', '[data-part=start]', 'start 1.5'],
  ['its end', '[data-part=end]', 'end 1.5'],
])('whoever drags %s sees it follow, and changes it by letting go', async (_, pressed, change) => {
  const page = await render(<Lane names={['voice', 'music']} />)
  const lane = page.firstElementChild as HTMLElement
  const captured = new Set<number>()
  lane.setPointerCapture = (id) => void captured.add(id)
  lane.hasPointerCapture = (id) => captured.has(id)
  const point = (type: string, sec: number) =>
    act(async () => {
      const event = { bubbles: true, pointerId: 1, clientX: sec * PX_PER_SECOND }
      // The press starts at the grip and bubbles to the lane, since `begin` finds the part from
      // the event's target.
      const target = type === 'pointerdown' ? lane.querySelector(pressed) : lane
      target?.dispatchEvent(new PointerEvent(type, event))
    })

  await point('pointerdown', 3)
  await point('lostpointercapture', 3)
  expect(told).not.toHaveBeenCalled() // a mere press changes nothing

  await point('pointerdown', 3)
  // From 300 to 450 pixels of 1000, over 10 s, is 4.5 - 3 = 1.5 s.
  await point('pointermove', 4.5)
  expect(lane.textContent).toBe(change)
  expect(told).not.toHaveBeenCalled()
  await point('lostpointercapture', 4.5)
  expect(told).toHaveBeenCalledExactlyOnceWith('voice', change)
  expect(lane.textContent).toBe('')
})

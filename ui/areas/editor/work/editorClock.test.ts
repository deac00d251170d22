/*
 * Moves the clock by hand with `advance`, as the preview would, to see where `show` leaves it.
 */
import { expect, test } from 'vitest'
import { EditorClock } from './editorClock'

test('a part that is only shown leads back to where the user was', () => {
  const clock = new EditorClock()
  const state = () => [clock.paused, clock.currentTime]
  clock.seek(9)
  clock.show(2, 3)
  clock.advance(2.5)
  expect(state()).toEqual([false, 2.5])
  // Takes over the 9 from the first part, rather than returning to 2.5.
  clock.show(4, 5) // something else, before that is over
  clock.advance(5.01)
  expect(state()).toEqual([true, 9])

  clock.show(2, 3)
  clock.seek(7)
  clock.play()
  // Does nothing, as the video is already playing.
  clock.show(2, 3)
  clock.advance(8)
  expect(state()).toEqual([false, 8])
})

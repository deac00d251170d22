/*
 * Drives the picker through its button and options, with the value held in a small owner whose
 * output shows what onChange last gave.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { press } from '../../testing/press'
import { render } from '../../testing/render'
import { TimePicker12h } from './TimePicker12h'

function Picker({ first, minTime }: { first: string; minTime: string | null }) {
  const [value, setValue] = useState(first)
  return (
    <>
      <output>{value}</output>
      <TimePicker12h
        value={value}
        minTime={minTime}
        onChange={setValue}
        hourLabel="Hour"
        minuteLabel="Minute"
      />
    </>
  )
}

const closed = () =>
  [...document.querySelectorAll('[role=radio][data-disabled]')].map((one) => one.textContent)

// The choices build on each other: 23:31 is read as 11:30 PM, the hour 12 makes it 12:30 and AM
// then 00:30.
test.each([
  ['00:00', '12:00 AM', '12', 'PM', '12:00'],
  ['12:58', '12:55 PM', '1', 'AM', '01:55'],
  ['23:31', '11:30 PM', '12', 'AM', '00:30'],
])('%s is shown as %s', async (first, shown, hour, period, then) => {
  const picker = await render(<Picker first={first} minTime={null} />)
  await press(shown)
  await press(hour)
  await press(period)
  expect(picker.querySelector('output')?.textContent).toBe(then)
})

test('what is over today can not be chosen', async () => {
  await render(<Picker first="14:30" minTime="14:07" />)
  await press('2:30 PM')
  // In the afternoon 1 and 12 end at 13:55 and 12:55, before 14:07; 2 stays open through 14:55.
  expect(closed()).toEqual(['1', '12', '00', '05', 'AM'])
})

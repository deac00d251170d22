/*
 * Opens the picker as a user would, by pressing the text on its button, then presses options and
 * reads the value from an output beside it. The language is set before each draw, since it decides
 * both how a time is written and whether there is a column for AM and PM.
 */
import { act, useState } from 'react'
import { expect, test } from 'vitest'
import { i18n } from '../../i18n/i18n'
import { press } from '../../testing/press'
import { render } from '../../testing/render'
import { formatTime } from '../formatDate'
import { TimePicker } from './TimePicker'

function Picker({ first, minTime }: { first: string; minTime: string | null }) {
  const [value, setValue] = useState(first)
  return (
    <>
      <output>{value}</output>
      <TimePicker
        value={value}
        minTime={minTime}
        onChange={setValue}
        label="Time"
        hourLabel="Hour"
        minuteLabel="Minute"
      />
    </>
  )
}

/**
 * The button's text depends on the language, so it is worked out with the picker's own formatter;
 * the day is arbitrary.
 */
const told = (time: string) => formatTime(`2027-01-31T${time}`)
/**
 * Searches the whole document, not just the drawn picker. The texts come column by column: hours,
 * minutes, then halves.
 */
const closed = () =>
  [...document.querySelectorAll('[role=radio][data-disabled]')].map((one) => one.textContent)

// The third column is the first one rounded to five minutes, which is what the button says. At
// 23:31 the button tells 23:30; pressing 12 gives 12:30, and AM then 00:30.
test.each([
  ['en', '00:00', '00:00', ['12', 'PM'], '12:00'],
  ['en', '12:58', '12:55', ['1', 'AM'], '01:55'],
  ['en', '23:31', '23:30', ['12', 'AM'], '00:30'],
  ['vi', '00:00', '00:00', ['12'], '12:00'],
  ['vi', '09:05', '09:05', ['23', '55'], '23:55'],
])(
  'in %s %s is chosen by the clock that tells it',
  async (language, first, time, choices, then) => {
    await i18n.changeLanguage(language)
    const picker = await render(<Picker first={first} minTime={null} />)
    await press(told(time))
    for (const choice of choices) await press(choice)
    expect(picker.querySelector('output')?.textContent).toBe(then)
  },
)

test('what is over today can not be chosen, in either language', async () => {
  await i18n.changeLanguage('en')
  await render(<Picker first="14:30" minTime="14:07" />)
  await press(told('14:30'))
  // 13:55 and 12:55 lie before 14:07, as do 14:00, 14:05 and the morning's last step, 11:55.
  expect(closed()).toEqual(['1', '12', '00', '05', 'AM'])
  await act(() => i18n.changeLanguage('vi'))
  expect(closed()).toEqual([
    ...Array.from({ length: 14 }, (_, hour) => String(hour).padStart(2, '0')),
    '00',
    '05',
  ])
})

test('from a time that is over the keyboard gets to one that can be chosen', async () => {
  await i18n.changeLanguage('vi')
  await render(<Picker first="09:30" minTime="14:07" />)
  await press(told('09:30'))
  const steps = [...document.querySelectorAll('[role=radio][tabindex="0"]')]
  expect(steps.map((step) => step.textContent)).toEqual(['09', '30'])
  expect(closed()).not.toContain('09')
})

/*
 * Offers the date and time pickers in several looks and turns presses in them into dates. Each
 * look in PICKERS makes its own markup, while pickDate and pickTime serve them all and rely just
 * on data-month, data-day, data-hour and data-minute, which a new look must keep. The result goes
 * to the caller's set function, which has to deal with times that are too soon. One panel is open
 * at a time, marked with data-panel.
 */
import { append, later, pageData, placeBelow } from './dom.js'

const MINUTE_MS = 60_000
const DAY_MS = 24 * 60 * MINUTE_MS
const EARLIEST_MS = pageData.earliestMinutes * MINUTE_MS
const STEP_MS = 5 * MINUTE_MS

const two = (/** @type {number} */ number) => String(number).padStart(2, '0')
const monthOf = (/** @type {Date} */ date) => date.toLocaleString('en-US', { month: 'long' })
/**
 * Gives local midnight as a number, and works on a copy because setHours changes its date.
 */
const dayOf = (/** @type {Date} */ date) => new Date(date).setHours(0, 0, 0, 0)
/**
 * Rounds up to the next five minutes, so the result is never before the limit: with 15 minutes of
 * notice at 10:02, 10:17 becomes 10:20.
 */
export const earliest = () => new Date(Math.ceil((Date.now() + EARLIEST_MS) / STEP_MS) * STEP_MS)

const timeText = (/** @type {Date} */ date) => `${two(date.getHours())}:${two(date.getMinutes())}`

const newPicker = {
  latestDays: 30,
  fields: (/** @type {Date} */ date) => `
    <button type="button" role="combobox" aria-label="Select date" data-act="pickDate">${date.toLocaleDateString('en-US', { month: 'short', day: 'numeric', year: 'numeric' })}</button>
    <button type="button" role="combobox" aria-label="Select time" data-act="pickTime">${timeText(date)}</button>`,
  calendar: (/** @type {Date} */ month, /** @type {string[]} */ days) => `
    <div class="popover DatePicker__panel" role="dialog">
      <button type="button" aria-label="Previous month" data-month="-1">‹</button>
      <span class="DatePicker__titleMonth">${monthOf(month)}</span>
      <span class="DatePicker__titleYear">${month.getFullYear()}</span>
      <button type="button" aria-label="Next month" data-month="1">›</button>
      <div class="days">${days.join('')}</div>
    </div>`,
  // An invalid day isn't really disabled; its empty data-day is what makes pickDate ignore the
  // press.
  day: (
    /** @type {Date} */ date,
    /** @type {boolean} */ isOutside,
    /** @type {boolean} */ isValid,
  ) =>
    `<button type="button" class="DatePicker__day" data-outside="${isOutside}" data-disabled="${!isValid}" data-day="${isValid ? dayOf(date) : ''}">${date.getDate()}</button>`,
  hour: (/** @type {string} */ hour) =>
    `<div role="option" class="option" aria-label="Hours ${hour}" data-hour="${hour}">${hour}</div>`,
  minute: (/** @type {string} */ minute) =>
    `<div role="option" class="option" aria-label="Minutes ${minute}" data-minute="${minute}">${minute}</div>`,
}

/** Those that the real page is known to have; which one, is up to the site. */
export const PICKERS = {
  new: newPicker,
  bare: {
    ...newPicker,
    // Drops the zero of the hour alone: 09:05 becomes 9:05, and 10:05 stays.
    fields: (/** @type {Date} */ date) => newPicker.fields(date).replace(/>0(\d:)/, '>$1'),
    day: (/** @type {Parameters<typeof newPicker.day>} */ ...day) =>
      newPicker.day(...day).replace(/ data-(outside|disabled)="\w+"/g, ''),
    hour: (/** @type {string} */ hour) => newPicker.hour(String(Number(hour))),
    minute: (/** @type {string} */ minute) => newPicker.minute(String(Number(minute))),
  },
  old: {
    latestDays: 10,
    fields: (/** @type {Date} */ date) => `<div class="scheduled-picker">
      <input readonly value="${timeText(date)}" data-act="pickTime" />
      <input readonly value="${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}" data-act="pickDate" />
    </div>`,
    calendar: (/** @type {Date} */ month, /** @type {string[]} */ days) => `
      <div class="popover calendar-wrapper">
        <span class="arrow" data-month="-1">‹</span>
        <span class="month-title">${monthOf(month)}</span>
        <span class="year-title">${month.getFullYear()}</span>
        <span class="arrow" data-month="1">›</span>
        <div class="days">${days.join('')}</div>
      </div>`,
    // Days of other months become empty cells, which keep the weekdays in their columns.
    day: (
      /** @type {Date} */ date,
      /** @type {boolean} */ isOutside,
      /** @type {boolean} */ isValid,
    ) =>
      isOutside
        ? '<span></span>'
        : `<span class="day ${isValid ? 'valid' : ''}" data-day="${isValid ? dayOf(date) : ''}">${date.getDate()}</span>`,
    hour: (/** @type {string} */ hour) =>
      `<span class="option tiktok-timepicker-option-text tiktok-timepicker-left" data-hour="${hour}">${hour}</span>`,
    minute: (/** @type {string} */ minute) =>
      `<span class="option tiktok-timepicker-option-text tiktok-timepicker-right" data-minute="${minute}">${minute}</span>`,
  },
}

/** @typedef {typeof PICKERS['new']} Picker */

/** @param {string} markup @param {ReturnType<typeof placeBelow>} place */
function open(markup, place) {
  closePanel()
  const panel = append(markup, place)
  // Both closePanel and the click listener in actions.js know the panel by this attribute.
  panel.dataset.panel = ''
  return panel
}

export const closePanel = () => document.querySelector('[data-panel]')?.remove()

/** Another day brings back the earliest time, so the time is chosen last. */
export async function pickDate(
  /** @type {Picker} */ picker,
  /** @type {Element} */ field,
  /** @type {Date} */ chosen,
  /** @type {(date: Date) => void} */ set,
) {
  // Kept for all months that are shown, since the field may be replaced while the panel is open.
  const place = placeBelow(field)
  await later()
  const show = (/** @type {Date} */ month) => {
    const first = new Date(month)
    // Goes back to the Sunday on or before the 1st: if that is a Wednesday, 1 - 3 = -2 is the
    // Sunday three days earlier. Six weeks hold any month, as at most 6 + 31 = 37 cells are
    // needed.
    first.setDate(1 - first.getDay())
    const days = Array.from({ length: 42 }, (_, index) => {
      const date = new Date(first)
      date.setDate(date.getDate() + index)
      // The last day is compared by its midnight, so the day exactly latestDays ahead can still be
      // chosen, whatever the time is now.
      const isValid =
        dayOf(date) >= dayOf(earliest()) && dayOf(date) <= Date.now() + picker.latestDays * DAY_MS
      return picker.day(date, date.getMonth() !== month.getMonth(), isValid)
    })
    const panel = open(picker.calendar(month, days), place)
    panel.addEventListener('click', ({ target }) => {
      const { month: step, day } = /** @type {HTMLElement} */ (target).dataset
      if (step) {
        const other = new Date(month)
        other.setMonth(other.getMonth() + Number(step))
        show(other)
      } else if (day) {
        closePanel()
        const date = new Date(Number(day))
        // On the first valid day this is the earliest time itself; on later days it is merely the
        // same time of day.
        date.setHours(earliest().getHours(), earliest().getMinutes())
        set(date)
      }
    })
  }
  const month = new Date(dayOf(chosen))
  // The grid and the month steps both need the 1st: a month added to 31 January would land in
  // March.
  month.setDate(1)
  show(month)
}

export async function pickTime(
  /** @type {Picker} */ picker,
  /** @type {Element} */ field,
  /** @type {() => Date} */ chosen,
  /** @type {(date: Date) => void} */ set,
) {
  const place = placeBelow(field)
  await later()
  const hours = Array.from({ length: 24 }, (_, hour) => picker.hour(two(hour)))
  const minutes = Array.from({ length: 12 }, (_, index) => picker.minute(two(index * 5)))
  // A press leaves this panel open, so that hour and minute can be chosen in turn; a press
  // elsewhere closes it.
  const panel = open(
    `<div class="popover times"><div role="listbox">${hours.join('')}</div><div role="listbox">${minutes.join('')}</div></div>`,
    place,
  )
  panel.addEventListener('click', ({ target }) => {
    const { hour, minute } = /** @type {HTMLElement} */ (target).dataset
    const date = new Date(chosen())
    // These are strings, so "00" and "0" count as given and midnight can be chosen.
    if (hour) date.setHours(Number(hour))
    if (minute) date.setMinutes(Number(minute))
    if (hour || minute) set(date)
  })
}

/**
 * A time exactly at the limit is still accepted.
 */
export const isTooSoon = (/** @type {Date} */ date) => date.getTime() < Date.now() + EARLIEST_MS

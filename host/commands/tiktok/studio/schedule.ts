/*
 * Reads and sets the posting time in the form, in whichever of the two date pickers the page
 * shows. Both ways turn the ISO date into the browser's wall time and look for the texts that the
 * picker shows for it. Setting goes through day, hour and minute in that order and gives nothing
 * back; isAtTime tells how the form stands.
 */
import type { PostSettings } from '../../../../common/tiktok'
import type { StudioPage } from './StudioPage'
import { CAPTION, type Part, PICKERS, type Picker, SCHEDULE, type WallTime } from './site'

type WhenToPost = PostSettings['whenToPost']

const isLater = async ({ page }: StudioPage) => (await page.$(SCHEDULE.isLater)) !== null

async function shownPicker(studio: StudioPage) {
  for (const picker of PICKERS) if (await studio.has(picker.date)) return picker
}

export async function isAtTime(studio: StudioPage, when: WhenToPost) {
  if (when.kind === 'now') return !(await isLater(studio))
  const picker = (await isLater(studio)) && (await shownPicker(studio))
  if (!picker) return false
  const time = await wallTime(studio, when.dateISO)
  return (await studio.has(picker.chosenDate(time))) && (await studio.has(picker.chosenTime(time)))
}

export async function setTime(studio: StudioPage, when: WhenToPost) {
  if (when.kind === 'now') return studio.press(SCHEDULE.now)
  const time = await wallTime(studio, when.dateISO)
  const pressLater = () => studio.press(SCHEDULE.later)
  await studio.make('a later time', () => isLater(studio), pressLater)
  const picker = await studio.until('field for a date', () => shownPicker(studio))

  const choose = async (what: string, chosen: Part, pick: () => Promise<void>) =>
    studio.make(what, () => studio.has(chosen), pick)
  const pickTime = async (option: Part) => {
    // A list still open from the hour serves for the minute too, so the field is pressed only
    // where the option isn't there.
    if (!(await studio.has(option))) await studio.press(picker.time)
    await studio.press(option)
  }
  // Each changes what comes after it.
  await choose('the day', picker.chosenDate(time), () => pickDay(studio, picker, time))
  await choose('the hour', picker.chosenHour(time), () => pickTime(picker.hour(time)))
  // For 14:05 the hour step is content with a text that begins with 14:, while this one needs the
  // whole time.
  await choose('the minute', picker.chosenTime(time), () => pickTime(picker.minute(time)))
  await studio.press(CAPTION.editor) // anywhere else, to close the list
}

async function pickDay(studio: StudioPage, picker: Picker, time: WallTime) {
  await studio.press(picker.date)
  await studio.until('calendar', () => studio.has(picker.nextMonth))
  const showsMonth = async () => {
    for (const title of picker.titles(time)) if (!(await studio.has(title))) return false
    return true
  }
  // The calendar is only turned forward, until month and year both fit: the right month of another
  // year isn't enough.
  await studio.make('the month', showsMonth, () => studio.press(picker.nextMonth))
  await studio.press(picker.day(time))
}

/** The time as the browser's clock has it, which may be that of another country. */
const wallTime = ({ page }: StudioPage, dateISO: string) =>
  page.evaluate((iso): WallTime => {
    // This runs in the page: 23:30 UTC on 1 March becomes 00:30 on 2 March in a browser at UTC+1.
    const date = new Date(iso)
    return {
      year: date.getFullYear(),
      month: date.getMonth() + 1,
      day: date.getDate(),
      hour: date.getHours(),
      minute: date.getMinutes(),
    }
  }, dateISO)

import { setTimeout } from 'node:timers/promises'
import type { StudioPage } from './StudioPage'
import { CAPTION } from './site'

/** The page forgets what is typed sooner after everything was deleted. */
const REST_MS = 700
const LONGEST_SUGGESTION_MS = 2000
const LONGEST_PREFILL_MS = 4000

/** `#tag` or `@name`. A name has dots inside, and nobody is meant by `lan@shop.vn` or `@Thùy`. */
const TAG = /(#[\p{L}\p{M}\p{N}_]+|(?<![\p{L}\p{M}\p{N}_])@[\w.]*\w(?!\.?[\p{L}\p{M}\p{N}_]))/u
const ALL = process.platform === 'darwin' ? 'Meta' : 'Control'

export const hasCaption = async (studio: StudioPage, caption: string) =>
  inOneLine(await written(studio)) === inOneLine(caption)

/** Whether a list shows this caption, of which it may leave out the end. */
export function isCaptionOf(shown: string, caption: string) {
  const beginning = inOneLine(shown).replace(/(…|\.\.\.)$/, '')
  return beginning !== '' && inOneLine(caption).startsWith(beginning)
}

/** The page adds a space to a tag, and keeps line breaks in its own way. */
const inOneLine = (caption: string) =>
  caption.replace(new RegExp(TAG, 'gu'), '$1 ').replace(/\s+/g, ' ').trim()

async function written(studio: StudioPage) {
  const editor = await studio.find(CAPTION.editor)
  // biome-ignore lint/performance/useDomNodeTextContent: each line is an element of its own
  const text = await editor?.element.evaluate((element) => (element as HTMLElement).innerText)
  return text ?? ''
}

/** What the page takes differs between accounts, so that a later try does it in another way. */
export async function writeCaption(studio: StudioPage, caption: string, tries: number) {
  const { keyboard } = studio.page
  await studio.appears(CAPTION.filled, LONGEST_PREFILL_MS) // the name of the file comes late, and replaces all
  await studio.press(CAPTION.editor)
  await keyboard.down(ALL)
  await keyboard.press('KeyA')
  await keyboard.up(ALL)
  await keyboard.press('Delete')
  await setTimeout(REST_MS)
  const lines = caption.split(/\r?\n/)
  for (const [index, line] of lines.entries()) {
    const isLast = index === lines.length - 1
    if (tries === 0) await writeWithTags(studio, line, isLast)
    else if (tries === 1) await keyboard.sendCharacter(line)
    else await keyboard.type(line, { delay: 20 })
    if (isLast) break
    await keyboard.press('Escape') // closes what is offered for a tag, which Enter would take
    await keyboard.press('Enter')
  }
  await keyboard.press('Escape')
}

/** A tag or a name counts as one only when it is chosen from the list. */
async function writeWithTags(studio: StudioPage, line: string, isLast: boolean) {
  const { keyboard } = studio.page
  for (const [index, words] of line.split(TAG).entries()) {
    if (index % 2 === 1) {
      await keyboard.type(words, { delay: 20 })
      const suggestion = CAPTION.suggestion(words)
      if (await studio.appears(suggestion, LONGEST_SUGGESTION_MS)) await studio.press(suggestion)
      continue
    }
    // The choice has left a space, which belongs there only before another word.
    const hasSpace = index > 0 && /\s$/.test(await written(studio))
    if (hasSpace && !words.startsWith(' ') && !(isLast && words === '')) {
      await keyboard.press('Backspace')
    }
    const rest = hasSpace && words.startsWith(' ') ? words.slice(1) : words
    if (rest) await keyboard.sendCharacter(rest)
  }
}

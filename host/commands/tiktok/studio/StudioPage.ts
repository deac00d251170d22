import { setTimeout } from 'node:timers/promises'
import { TikTokError } from '../errors'
import type { Chrome } from './chrome'
import { isSignIn, type Part, PUZZLE, QUESTIONS } from './site'

const LONGEST_LOAD_MS = 90_000
const LONGEST_WAIT_MS = 60_000

/** A computer that is busy with videos is slow. What a click has not changed by then, was lost. */
const LONGEST_CHANGE_MS = 10_000
const MOST_TRIES = 3

/**
 * A page of TikTok, used as a person would: it presses what can be seen, and looks what comes of that.
 * Parts are found anew each time, since the page draws them anew.
 */
export class StudioPage {
  readonly chrome: Chrome
  readonly #signal: AbortSignal | undefined

  /** Does nothing more once the signal is aborted. */
  constructor(chrome: Chrome, signal?: AbortSignal) {
    this.chrome = chrome
    this.#signal = signal
  }

  get page() {
    return this.chrome.page
  }

  async open(address: string) {
    try {
      await this.page.goto(address, { waitUntil: 'domcontentloaded', timeout: LONGEST_LOAD_MS })
    } catch (error) {
      const { message } = error as Error
      const isOfProxy = /ERR_(PROXY|TUNNEL|SOCKS)/.test(message)
      throw new TikTokError(isOfProxy ? 'TikTokProxyError' : 'TikTokUploadFailed', message)
    }
  }

  async find({ css, isFirst, text, dialog }: Part) {
    const elements = await this.page.$$(css)
    for (const element of isFirst ? elements : elements.reverse()) {
      const seen = await element.evaluate(look)
      if (seen && (!text || text.test(seen.text)) && (!dialog || dialog.test(seen.dialog))) {
        return { element, text: seen.text }
      }
    }
    return null
  }

  has = async (part: Part) => (await this.find(part)) !== null

  /** Presses a part once, as soon as nothing covers it. `onPress` is called right before. */
  async press(part: Part, onPress = () => {}) {
    const point = await this.until(`${part.css} ${part.text ?? ''}`, () => this.#pointOf(part))
    onPress()
    await this.chrome.click(point)
  }

  /** Waits for what each page of this kind has, so that one without it must have changed. */
  async until<Found>(what: string, search: Search<Found>, longestMs?: number) {
    const found = await this.waitFor(search, longestMs)
    if (found) return found
    throw new TikTokError('TikTokPageChanged', `TikTok's page shows no ${what}.`)
  }

  /** Whether there is such a part before long. */
  appears = async (part: Part, longestMs: number) =>
    (await this.waitFor(() => this.has(part), longestMs)) === true

  /** Changes something until the page shows that it is so. */
  async make(what: string, isSo: () => Promise<boolean>, change: (tries: number) => Promise<void>) {
    for (let tries = 0; tries < MOST_TRIES; tries++) {
      if (await isSo()) return
      await change(tries)
      if (await this.waitFor(isSo, LONGEST_CHANGE_MS)) return
    }
    throw new TikTokError('TikTokPageChanged', `TikTok's page doesn't take ${what}.`)
  }

  /** Answers what `search` finds as soon as there is something, and null where that never comes. */
  async waitFor<Found>(search: Search<Found>, longestMs = LONGEST_WAIT_MS) {
    let giveUpAt = Date.now() + longestMs
    while (Date.now() < giveUpAt) {
      this.#signal?.throwIfAborted()
      const found = await this.#ifThere(search)
      if (found) return found
      if (await this.#ifThere(() => this.#solvesPuzzle())) giveUpAt = Date.now() + longestMs
      await this.#ifThere(() => this.#answerQuestions())
      await setTimeout(100)
    }
    return null
  }

  /** While another page comes, this one answers nothing. */
  async #ifThere<Found>(search: () => Promise<Found>) {
    try {
      return await search()
    } catch (error) {
      if (error instanceof TikTokError || this.chrome.isGone()) throw error
      return null
    }
  }

  async #solvesPuzzle() {
    if (!(await this.has(PUZZLE))) return false
    const isSolved = async () => {
      await this.#answerQuestions() // they may cover it
      return !(await this.has(PUZZLE))
    }
    if (await this.chrome.askPerson(isSolved)) return true
    throw new TikTokError('TikTokPersonNeeded')
  }

  async #answerQuestions() {
    if (isSignIn(this.page.url())) throw new TikTokError('TikTokLoginExpired')
    for (const answer of QUESTIONS) {
      const point = await this.#pointOf(answer)
      if (point) await this.chrome.click(point)
    }
  }

  #pointOf = async (part: Part) => (await this.find(part))?.element.evaluate(freePoint)
}

type Search<Found> = () => Promise<Found | false | null | undefined>

/** What can be seen of an element; null where that is nothing. Runs in the page, like the next one. */
function look(element: Element) {
  const { width, height } = element.getBoundingClientRect()
  if (width === 0 || height === 0 || !element.checkVisibility({ visibilityProperty: true })) {
    return null
  }
  const text = element instanceof HTMLInputElement ? element.value : element.textContent
  const dialog = element.closest('[role=dialog], .TUXModal')?.textContent
  return { text: text?.trim() ?? '', dialog: dialog ?? '' }
}

/** Where a click meets the element, and not what lies over it or where it has just been. */
async function freePoint(element: Element) {
  element.scrollIntoView({ block: 'center', behavior: 'instant' })
  const middle = () => {
    const { x, y, width, height } = element.getBoundingClientRect()
    return { x: x + width / 2, y: y + height / 2 }
  }
  const before = middle()
  await new Promise((resolve) => window.setTimeout(resolve, 50))
  const { x, y } = middle()
  const root = element.getRootNode() as Document | ShadowRoot
  const isFree = element.contains(root.elementFromPoint(x, y))
  return isFree && x === before.x && y === before.y ? { x, y } : null
}

import { TikTokError } from '../errors'
import { hearPostAnswers, type Outcome, UNKNOWN } from './postAnswers'
import { StudioPage } from './StudioPage'
import { isListOfPosts, POST } from './site'

const LONGEST_ANSWER_MS = 3 * 60_000

export type PostButton = Awaited<ReturnType<typeof findPostButton>>

/** The button that posts. It is pressed once. */
export async function findPostButton(studio: StudioPage, username: string) {
  const { chrome, page } = studio
  await studio.until('button to post', () => studio.has(POST.button))
  const heard = await hearPostAnswers(page, username)
  let isPressed = false
  let isConfirmed = false
  let isRestricted = false

  const afterwards = new StudioPage(chrome) // too late to cancel

  async function findOutcome(): Promise<Outcome | TikTokError | null> {
    const { outcome, isAsked } = heard
    if (outcome instanceof TikTokError || outcome?.isPosted) return outcome
    if (isListOfPosts(page.url())) return { isPosted: true, postUrl: null }
    if (outcome || isAsked || isConfirmed) return outcome
    isRestricted = await studio.has(POST.isRestricted)
    if (isRestricted) return new TikTokError('TikTokCopyrightBlocked')
    if (await studio.has(POST.evenSo)) {
      isConfirmed = true
      await afterwards.press(POST.evenSo)
    }
    return null
  }

  async function waitForOutcome() {
    let problem: TikTokError | undefined
    const outcome = await afterwards.waitFor(findOutcome, LONGEST_ANSWER_MS).catch((error) => {
      problem = error
      return null
    })
    // The page may have moved on meanwhile.
    return outcome ?? (await findOutcome()) ?? { ...UNKNOWN, problem }
  }

  return {
    /** False only while it is certain that nothing was posted. */
    mayHavePosted: () =>
      isPressed && !(heard.outcome instanceof TikTokError) && (heard.isAsked || !isRestricted),

    /** From now on the page can't post. */
    lock() {
      heard.isOver = true
    },

    /** Answers what comes of it, and fails where TikTok refuses the post. */
    async press() {
      await studio.press(POST.button, () => {
        isPressed = true
      })
      let outcome = await waitForOutcome()
      if (isForPerson(outcome)) {
        // For no known reason, TikTok refuses posts that it takes when a person presses the button.
        await chrome.askPerson(async () => {
          const latest = await findOutcome()
          return latest !== null && !isForPerson(latest)
        })
        outcome = (await findOutcome()) ?? UNKNOWN
      }
      if (outcome instanceof TikTokError) throw outcome
      return outcome
    },
  }
}

const isForPerson = (outcome: Outcome | TikTokError) =>
  outcome instanceof TikTokError && outcome.name === 'TikTokPersonNeeded'

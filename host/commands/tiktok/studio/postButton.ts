import { TikTokError } from '../errors'
import { hearPostAnswers } from './postAnswers'
import { StudioPage } from './StudioPage'
import { isListOfPosts, isPosted, POST, postUrl, refusalIn } from './site'

interface Outcome {
  /** Without TikTok's word for it, the video may be posted all the same. */
  isPosted: boolean
  postUrl: string | null
}

const UNKNOWN: Outcome = { isPosted: false, postUrl: null }

const LONGEST_ANSWER_MS = 3 * 60_000

export type PostButton = Awaited<ReturnType<typeof findPostButton>>

/** The button that posts. It is pressed once. */
export async function findPostButton(studio: StudioPage, username: string) {
  const { chrome, page } = studio
  await studio.until('button to post', () => studio.has(POST.button))
  const heard = await hearPostAnswers(page)
  let isPressed = false
  let isConfirmed = false
  let isRestricted = false

  const afterwards = new StudioPage(chrome) // too late to cancel
  const refusal = () => {
    if (isRestricted) return new TikTokError('TikTokCopyrightBlocked')
    return heard.answer && !isPosted(heard.answer) ? refusalIn(heard.answer) : null
  }

  async function findOutcome(): Promise<Outcome | TikTokError | null> {
    const { answer, isAsked, isLost } = heard
    if (refusal()) return refusal()
    if (answer) return { isPosted: true, postUrl: postUrl(answer, username) }
    if (isListOfPosts(page.url())) return { isPosted: true, postUrl: null }
    if (isLost) return UNKNOWN
    if (isAsked || isConfirmed) return null
    isRestricted = await studio.has(POST.isRestricted)
    if (await studio.has(POST.evenSo)) {
      isConfirmed = true
      await afterwards.press(POST.evenSo)
    }
    return refusal()
  }
  const waitForOutcome = () =>
    afterwards
      .until('answer to the post', findOutcome, LONGEST_ANSWER_MS)
      .catch(async () => (await findOutcome()) ?? UNKNOWN) // the page may have moved on meanwhile

  return {
    /** False only while it is certain that nothing was posted. */
    mayHavePosted: () => isPressed && refusal() === null,

    /** Answers what comes of it, and fails where TikTok refuses the post. */
    async press() {
      await studio.press(POST.button, () => {
        isPressed = true
      })
      let outcome = await waitForOutcome()
      if (outcome instanceof TikTokError && outcome.name === 'TikTokUploadFailed') {
        // For no known reason, TikTok refuses posts that it takes when a person presses the button.
        await chrome.askPerson(async () => heard.answer !== null && isPosted(heard.answer))
        outcome = (await findOutcome()) ?? UNKNOWN
      }
      if (outcome instanceof TikTokError) throw outcome
      return outcome
    },
  }
}

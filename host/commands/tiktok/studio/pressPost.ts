import { TikTokError } from '../errors'
import { hearPostAnswers } from './postAnswers'
import { StudioPage } from './StudioPage'
import { isListOfPosts, isPosted, POST, postUrl, refusalIn } from './site'

type Outcome = { postUrl: string | null } | { refusal: TikTokError }

const LONGEST_ANSWER_MS = 3 * 60_000

/** Whoever closes the page before it goes on by itself may lose the post. */
const LONGEST_MOVE_MS = 15_000

/**
 * Presses Post once, and answers what comes of it. Fails where TikTok doesn't say: then the video may
 * be posted all the same.
 */
export async function pressPost(
  studio: StudioPage,
  username: string,
  onPress: () => void,
): Promise<Outcome> {
  const { chrome, page } = studio
  const heard = await hearPostAnswers(page)
  await studio.press(POST.button, onPress)

  const afterwards = new StudioPage(chrome) // too late to cancel
  const hasMoved = async () => isListOfPosts(page.url())
  let isConfirmed = false
  const findOutcome = async (): Promise<Outcome | null> => {
    const { answer, isAsked, isLost } = heard
    if (answer && !isPosted(answer)) return { refusal: refusalIn(answer) }
    if (answer || (await hasMoved())) return { postUrl: answer && postUrl(answer, username) }
    if (isLost) throw new TikTokError('TikTokUploadFailed', "TikTok's answer was lost.")
    if (isAsked || isConfirmed) return null
    if (await studio.has(POST.isRestricted)) {
      return { refusal: new TikTokError('TikTokCopyrightBlocked') }
    }
    if (await studio.has(POST.evenSo)) {
      isConfirmed = true
      await afterwards.press(POST.evenSo)
    }
    return null
  }
  const outcome = await afterwards
    .until('answer to the post', findOutcome, LONGEST_ANSWER_MS)
    .catch(async (error) => (await findOutcome()) ?? Promise.reject(error)) // it may have moved on
  if ('postUrl' in outcome) {
    await afterwards.until('list of posts', hasMoved, LONGEST_MOVE_MS).catch(() => {})
  }
  return outcome
}

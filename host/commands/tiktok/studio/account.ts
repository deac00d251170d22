import { setTimeout } from 'node:timers/promises'
import { z } from 'zod'
import { maybe, text } from '../../../../common/checks'
import type {
  TikTokAccount,
  TikTokLoginResult,
  TikTokVerifyResult,
} from '../../../../common/tiktok'
import { TikTokError } from '../errors'
import { type Chrome, hearUse } from './chrome'
import { StudioPage } from './StudioPage'
import { ADDRESSES, isOfSite, isSignIn, PICTURE } from './site'

/** Somebody may have to look for their telephone first. */
const LONGEST_SIGN_IN_MS = 15 * 60_000
const LONGEST_UNSEEN_MS = 20_000
const LONGEST_PICTURE_MS = 5000
const LONGEST_ANSWER_MS = 15_000
/** The account's videos wait for a window that somebody has left open. */
const LONGEST_UNUSED_MS = 5 * 60_000

const accountInfo = z.object({
  data: z.object({ username: text.min(1), user_id_str: maybe(text.min(1)) }),
})

/** Fails while TikTok says nothing, or serves nobody. */
const askSite = ({ page }: Chrome) =>
  page.evaluate(
    async (address, longestMs) => {
      const answer = await fetch(address, { signal: AbortSignal.timeout(longestMs) })
      if (answer.status >= 500) throw new Error(`TikTok answers with ${answer.status}.`)
      return { time: Date.parse(answer.headers.get('Date') ?? ''), info: await answer.json() }
    },
    ADDRESSES.account,
    LONGEST_ANSWER_MS,
  )

/** The time by TikTok's clock, for that of the computer may be wrong. */
export const siteTime = async (chrome: Chrome): Promise<number> => (await askSite(chrome)).time

async function askForAccount(chrome: Chrome): Promise<TikTokAccount | null> {
  const { info } = await askSite(chrome)
  const account = accountInfo.safeParse(info).data?.data
  return account ? { username: account.username, userId: account.user_id_str } : null
}

/** The account that is signed in. Fails where none is, or TikTok doesn't answer. */
export async function signedInAccount(studio: StudioPage) {
  const answer = await studio.waitFor(async () => ({ account: await askForAccount(studio.chrome) }))
  if (!answer) throw new TikTokError('TikTokUploadFailed', "TikTok doesn't say who is signed in.")
  if (!answer.account) throw new TikTokError('TikTokLoginExpired')
  return answer.account
}

/** Waits for the user to sign in. Answers null when they close the window, or never come. */
export async function login(chrome: Chrome, language = 'en'): Promise<TikTokLoginResult | null> {
  const studio = new StudioPage(chrome)
  await studio.open(ADDRESSES.signIn(language)).catch((error) => {
    if (!chrome.isGone()) throw error
  })
  const giveUpAt = Date.now() + (chrome.canBeSeen ? LONGEST_SIGN_IN_MS : LONGEST_UNSEEN_MS)
  while (!chrome.isGone() && Date.now() < giveUpAt) {
    // Some sign in by way of another site.
    const isHere = isOfSite(chrome.page.url())
    const account = isHere && (await askForAccount(chrome).catch(() => null))
    if (account) {
      await studio.open(ADDRESSES.home).catch(() => {})
      return { ...account, avatarUrl: await pictureIn(studio) }
    }
    await setTimeout(1000)
  }
  if (chrome.canBeSeen) return null
  throw new TikTokError('TikTokNoDisplay')
}

/** Shows the user what the account has posted, until they close the window or have left it. */
export async function showPosts(chrome: Chrome, language = 'en') {
  const { page } = chrome
  const studio = new StudioPage(chrome)
  const opening = page.bringToFront().then(() => studio.open(ADDRESSES.posts(language)))
  await opening.catch((error: Error) => {
    // The user has closed it, or gone on to another page.
    if (!chrome.isGone() && !error.message.includes('ERR_ABORTED')) throw error
  })
  let lastUse = Date.now()
  const noteUse = () => {
    lastUse = Date.now()
  }
  while (!chrome.isGone() && Date.now() < lastUse + LONGEST_UNUSED_MS) {
    if (isSignIn(page.url())) throw new TikTokError('TikTokLoginExpired')
    hearUse(page.browser(), noteUse).catch(() => {}) // not waited for: a page that has crashed never answers
    await setTimeout(500)
  }
}

/** Looks on the site, for the browser keeps the cookies of a sign-in that has ended. */
export async function verify(chrome: Chrome): Promise<TikTokVerifyResult> {
  const studio = new StudioPage(chrome)
  await studio.open(ADDRESSES.home)
  try {
    const account = await signedInAccount(studio)
    return { loggedIn: true, ...account, avatarUrl: await pictureIn(studio) }
  } catch (error) {
    if ((error as Error).name !== 'TikTokLoginExpired') throw error
    return { loggedIn: false, username: null, avatarUrl: null }
  }
}

async function pictureIn(studio: StudioPage) {
  const search = () => studio.find(PICTURE)
  const found = await studio.waitFor(search, LONGEST_PICTURE_MS).catch(() => null)
  return found?.element.evaluate((image) => (image as HTMLImageElement).src) ?? null
}

export async function logout({ page }: Chrome) {
  const session = await page.createCDPSession()
  await session.send('Network.clearBrowserCookies')
}

import { setTimeout } from 'node:timers/promises'
import { z } from 'zod'
import { text } from '../../../../common/checks'
import type { TikTokLoginResult, TikTokVerifyResult } from '../../../../common/tiktok'
import type { Chrome } from './chrome'
import { StudioPage } from './StudioPage'
import { ADDRESSES, isOfSite, isSignIn, PICTURE } from './site'

/** Somebody may have to look for their telephone first. */
const LONGEST_SIGN_IN_MS = 15 * 60_000
const LONGEST_PICTURE_MS = 5000

const accountInfo = z.object({ data: z.object({ username: text.min(1) }) })

/** The name of the account that is signed in; null where none is. Fails where TikTok doesn't answer. */
export async function signedInName({ page }: Pick<Chrome, 'page'>) {
  const answer = await page.evaluate(
    async (address) => (await fetch(address, { credentials: 'include' })).json(),
    ADDRESSES.account,
  )
  return accountInfo.safeParse(answer).data?.data.username ?? null
}

/** Waits for the user to sign in. Answers null when they close the window, or never come. */
export async function login(chrome: Chrome): Promise<TikTokLoginResult | null> {
  const studio = new StudioPage(chrome)
  await studio.open(ADDRESSES.signIn).catch((error) => {
    if (!chrome.isGone()) throw error
  })
  const giveUpAt = Date.now() + LONGEST_SIGN_IN_MS
  while (!chrome.isGone() && Date.now() < giveUpAt) {
    // Some sign in by way of another site.
    const isHere = isOfSite(chrome.page.url())
    const username = isHere && (await signedInName(chrome).catch(() => null))
    if (username) {
      await studio.open(ADDRESSES.home).catch(() => {})
      return { username, avatarUrl: await pictureIn(studio) }
    }
    await setTimeout(1000)
  }
  return null
}

/** Looks on the site, for the browser keeps the cookies of a sign-in that has ended. */
export async function verify(chrome: Chrome): Promise<TikTokVerifyResult> {
  const studio = new StudioPage(chrome)
  await studio.open(ADDRESSES.home)
  const username = isSignIn(chrome.page.url()) ? null : await signedInName(chrome)
  if (username === null) return { loggedIn: false, username: null, avatarUrl: null }
  return { loggedIn: true, username, avatarUrl: await pictureIn(studio) }
}

async function pictureIn(studio: StudioPage) {
  const search = () => studio.find(PICTURE)
  const found = await studio.until('picture', search, LONGEST_PICTURE_MS).catch(() => null)
  return found?.element.evaluate((image) => (image as HTMLImageElement).src) ?? null
}

export async function logout({ page }: Chrome) {
  const session = await page.createCDPSession()
  await session.send('Network.clearBrowserCookies')
}

/*
 * Polls the account's list of posts until a link fits both the time and the caption, and gives
 * back its address.
 */
import { isCaptionOf } from './caption'
import type { Chrome } from './chrome'
import { StudioPage } from './StudioPage'
import { ADDRESSES, POSTED, timeOfPost } from './site'

const LONGEST_SEARCH_MS = 20_000

/** Looks in the account's list for what was posted since; answers null where that isn't found. */
export function findPost(chrome: Chrome, caption: string, since: number) {
  const studio = new StudioPage(chrome)
  const search = async () => {
    const posts = await chrome.page.$$eval(POSTED, (links) =>
      links.map((link) => ({ address: (link as HTMLAnchorElement).href, text: link.textContent })),
    )
    // A post from exactly `since` still counts, and where several fit, the first in the page's
    // order wins.
    return posts.find(
      ({ address, text }) => timeOfPost(address) >= since && isCaptionOf(text, caption),
    )?.address
  }
  const found = studio
    .open(ADDRESSES.posts('en'))
    .then(() => studio.waitFor(search, LONGEST_SEARCH_MS))
  // An expired sign-in or a browser that closes ends the search early, also as null.
  return chrome.whileOpen(found).catch(() => null)
}

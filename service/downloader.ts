/*
 * Answers a channel's profile and pages of its videos, all computed from numbers and not stored.
 * Both routes refuse a name that fails `isName`; the second turns cursor and count into a range of
 * numbers, and `sample` makes a video of each.
 */
import { Hono } from 'hono'
import type { TikTokUser, TikTokVideo, TikTokVideoPage } from '../common/downloader'
import { PRODUCT_NAME } from '../common/product'
import { languageOf } from './pages/layout'

/** In `resources/films/`, each with a picture. */
const FILMS = 3
const FILM_SECS = 6

/** More than the application shows at once. */
const VIDEOS = 42

const TITLES = { vi: 'Video mẫu', en: 'Sample' }

/** As TikTok allows them. */
const isName = (name: string) => /^[\w.]{2,24}$/.test(name)

/**
 * Nothing here reaches TikTok, so every channel has the same samples. The application says so beside
 * them.
 */
export const channels = new Hono()
  .get('/:name', (c) => {
    const uniqueId = c.req.param('name')
    if (!isName(uniqueId)) return c.notFound()
    const counts = { followerCount: 0, videoCount: VIDEOS, heartCount: 0 }
    const avatar = new URL('/icon.svg', c.req.url).href
    const user = { uniqueId, nickname: PRODUCT_NAME, avatar, verified: false, ...counts }
    return c.json(user satisfies TikTokUser)
  })
  .get('/:name/videos', (c) => {
    if (!isName(c.req.param('name'))) return c.notFound()
    // A missing or unreadable cursor counts as 0.
    const start = Number(c.req.query('cursor')) || 0
    // Without a usable count, all the rest is given. Cursor 30 and count 30 end at 42.
    const end = Math.min(VIDEOS, start + (Number(c.req.query('count')) || VIDEOS))
    // Cursor 50 gives 42 - 50 = -8, held at 0: an empty page.
    const numbers = Array.from({ length: Math.max(0, end - start) }, (_, index) => start + index)
    const videos = numbers.map((number) => sample(number, TITLES[languageOf(c)], c.req.url))
    return c.json({ videos, cursor: String(end), hasMore: end < VIDEOS } satisfies TikTokVideoPage)
  })

/**
 * The id needs a bigint, for neighbouring numbers of this size are the same as doubles.
 */
function sample(number: number, title: string, address: string): TikTokVideo {
  // Numbers 0, 1, 2 give films 1, 2, 3, and number 3 gives film 1 again.
  const film = new URL(`/films/${(number % FILMS) + 1}`, address).href
  return {
    id: String(7_300_000_000_000_000_000n + BigInt(number)),
    title: `${title} ${number + 1}`,
    cover: `${film}.jpg`,
    playUrl: `${film}.mp4`,
    duration: FILM_SECS,
    playCount: 0,
    diggCount: 0,
  }
}

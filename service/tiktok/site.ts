/*
 * Answers the studio's requests from the state that the caller passes in, where sign-ins and posts
 * are kept. A browser signs in for a cookie, uploads a video for an id, and then posts that id
 * with its settings, which makes a stored post. Uploaded videos and the addresses made for single
 * posts are held in memory only, and are gone after a restart. The caller also gets `answers`,
 * with which it changes how the site behaves while it runs.
 */
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import { type Context, Hono } from 'hono'
import { getCookie, setCookie } from 'hono/cookie'
import { z } from 'zod'
import { text } from '../../common/checks'
import { bodyOf } from '../body'
import { digestOf, randomText } from '../session'
import { usualAnswers } from './answers'
import { contentPage, homePage, loginPage, postPage, studioFile, uploadPage } from './pages'
import type { SitePost, SiteState } from './siteState'

const COOKIE = 'sessionid'
const YEAR_SECS = 365 * 24 * 3600

/** All of them are written anew with each post. */
const MOST_POSTS = 1000

/**
 * The order counts, as the page sends a place in this list: a `visibility` of 2 is stored as
 * `friends`.
 */
const AUDIENCES = ['everyone', 'only_you', 'friends'] as const

/**
 * Fields that the posting route doesn't pick out by name go into the stored post as they are, so
 * one added here is stored too.
 */
const newPost = z.object({
  videoId: text,
  caption: text,
  links: z.array(text).optional(),
  visibility: z.int().min(0).max(2),
  allowComment: z.boolean(),
  allowReuse: z.boolean(),
  discloseContent: z.boolean(),
  aiGenerated: z.boolean(),
  /** Seconds since the epoch. */
  scheduleTime: z.number().nullable(),
})

/**
 * Applied once spaces and a leading @ are gone. It lets through nothing that would need encoding
 * in a path, where names are used.
 */
const usernameForm = z.string().regex(/^[\w.]{2,24}$/)

/** As the real ones: a number that begins with the time. */
const newNumber = () =>
  String(
    (BigInt(Math.floor(Date.now() / 1000)) << 32n) |
      BigInt(crypto.getRandomValues(new Uint32Array(1))[0] ?? 0),
  )

/**
 * Stands in for TikTok: the pages of its studio, so far as the application uses them, under the same
 * paths. It answers below a host name that nobody can guess.
 */
export function createTikTokSite({ tiktokSite: state }: { tiktokSite: SiteState }) {
  // One object for as long as the site lives. Handlers read it at each request, so a change counts
  // from the next one.
  const answers = usualAnswers()
  const hostname = `${state.key}.tiktok.localhost`
  /** Those that can be posted, by their id. */
  const videos = new Map<string, SitePost['file']>()
  /** Other users of the computer can read with which address a browser was started. */
  const openedPosts = new Map<string, SitePost>()

  // The state holds digests and not the tokens themselves, so the cookie's is digested before it
  // is looked up.
  const nameOf = (c: Context) => {
    const tokenDigest = digestOf(getCookie(c, COOKIE) ?? '')
    return state.signIns.find((open) => open.tokenDigest === tokenDigest)?.username
  }
  // Goes by the id alone and ignores the name in the path, so a link from before a rename still
  // leads to its post.
  const findPost = (path: string) => state.posts.find(({ id }) => path.endsWith(`/video/${id}`))
  const isOf = (username: string) => (other: { username: string }) =>
    other.username.toLowerCase() === username.toLowerCase()
  // A number stored by `rename` comes first. Otherwise it is made from the name in small letters,
  // so that `Shop_A` and `shop_a` share one; 15 hexadecimal digits are 60 bits, which fits a
  // signed 64-bit number.
  const userIdOf = (username: string) =>
    state.userIds?.find(isOf(username))?.userId ??
    String(BigInt(`0x${digestOf(username.toLowerCase()).slice(0, 15)}`))
  const toLogin = (c: Context) =>
    c.redirect(`/login?redirect_url=${encodeURIComponent(c.req.url)}`, 302)
  // Adds a sign-in and leaves earlier ones open, so an account can be signed in from several
  // browsers. The 303 makes the browser go on with a GET after the form's POST.
  function signIn(c: Context, username: string) {
    const token = randomText()
    state.signIns = [...state.signIns, { tokenDigest: digestOf(token), username }]
    setCookie(c, COOKIE, token, { path: '/', httpOnly: true, sameSite: 'Lax', maxAge: YEAR_SECS })
    return c.redirect('/tiktokstudio', 303)
  }

  const app = new Hono()
    .get('/studio/:file', studioFile)
    .get('/login', (c) => {
      // `toLogin` adds this parameter, so whoever is sent here sees the form even when
      // `answers.signIn` is set. Otherwise ending a sign-in would be undone at once.
      const isSentHere = c.req.query('redirect_url') !== undefined
      return answers.signIn && !isSentHere ? signIn(c, answers.signIn) : loginPage(c)
    })
    .post('/login', async (c) => {
      const { username = '' } = await c.req.parseBody<Record<string, string>>()
      const name = usernameForm.safeParse(username.trim().replace(/^@/, ''))
      return name.success ? signIn(c, name.data) : loginPage(c, username)
    })
    .get('/logout', (c) => {
      const tokenDigest = digestOf(getCookie(c, COOKIE) ?? '')
      // Ends this browser's sign-in only; others of the same account stay.
      state.signIns = state.signIns.filter((open) => open.tokenDigest !== tokenDigest)
      return c.redirect('/login', 302)
    })
    .get('/passport/web/account/info/', (c) => {
      const username = nameOf(c)
      if (!username) return c.json({ data: { error_code: 1 }, message: 'error' })
      const user_id_str = userIdOf(username)
      return c.json({ data: { username, screen_name: username, user_id_str }, message: 'success' })
    })
    .get('/', (c) => c.redirect('/tiktokstudio', 302))
    .get('/tiktokstudio', (c) => {
      const username = nameOf(c)
      return username ? homePage(c, username) : toLogin(c)
    })
    .get('/tiktokstudio/upload', (c) => {
      const username = nameOf(c)
      return username ? uploadPage(c, username, answers) : toLogin(c)
    })
    .get('/tiktokstudio/content', (c) => {
      const username = nameOf(c)
      return username ? contentPage(c, username, state.posts.filter(isOf(username))) : toLogin(c)
    })
    .put('/upload/:name', async (c) => {
      if (!nameOf(c)) return c.body(null, 401)
      const digest = sha256.create()
      let size = 0
      // The digest is built up part by part, so the video is never held as a whole. Only its name,
      // size and digest are kept.
      for await (const part of c.req.raw.body ?? []) {
        digest.update(part)
        size += part.length
      }
      // An upload that broke off has fewer bytes than announced. Without the header the comparison
      // is with NaN, which also fails.
      if (size !== Number(c.req.header('Content-Length'))) return c.body(null, 400)
      if ((await answers.upload()) === 'failed') return c.body(null, 500)
      const videoId = crypto.randomUUID()
      videos.set(videoId, { name: c.req.param('name'), size, sha256: bytesToHex(digest.digest()) })
      return c.json({ videoId })
    })
    .post('/tiktok/web/project/post/v1/', async (c) => {
      const username = nameOf(c)
      if (!username) return c.json({ status_code: 8, status_msg: 'Login expired' })
      const { videoId, caption, visibility, scheduleTime, ...settings } = await bodyOf(c, newPost)
      // Asked before anything is stored. A refusal leaves the video in the map, so the page can
      // try again with the same id.
      const answer = await answers.post()
      if (typeof answer === 'object') return c.json(answer)
      const file = videos.get(videoId)
      // Also what happens to a video uploaded before a restart.
      if (!file) return c.json({ status_code: 5, status_msg: '' })
      const id = newNumber()
      const post: SitePost = {
        id,
        username,
        file,
        ...settings,
        caption: caption.trim(),
        whoCanWatch: AUDIENCES[visibility] ?? 'only_you',
        postedAt: Date.now(),
        scheduledFor: scheduleTime && scheduleTime * 1000,
      }
      // The new post goes in front, so the cut drops the oldest. The list is read after the
      // waiting above, so posts made meanwhile stay in it.
      state.posts = [post, ...state.posts].slice(0, MOST_POSTS)
      // By now the post is stored: whoever gets no proper answer can't conclude that nothing was
      // posted.
      if (answer === 'lost' || answer === 'silent') return unanswered(answer)
      const named = answer === 'posted' ? { item_id: id } : {}
      return c.json({ status_code: 0, single_post_resp_list: [named] })
    })
    .get('/:name/video/:id', (c) => {
      const post = findPost(c.req.path)
      return post ? postPage(c, post) : c.notFound()
    })
    .delete('/:name/video/:id', (c) => {
      const username = nameOf(c)
      const post = findPost(c.req.path)
      // Somebody else's post gets the same answer as one that doesn't exist.
      if (!username || !post || !isOf(username)(post)) return c.notFound()
      state.posts = state.posts.filter((other) => other !== post)
      return c.body(null, 204)
    })

  return {
    hostname,
    /** For requests to its own host. */
    fetch: app.fetch,
    /** The one post of an address here, which its user may open in any browser, and only once. */
    postPages: new Hono().get('/:key', (c) => {
      const key = c.req.param('key')
      const post = openedPosts.get(key)
      // Removed before answering, so a second visit finds nothing.
      openedPosts.delete(key)
      return post ? postPage(c, post) : c.notFound()
    }),
    // Turns the address of a post on this host into a path with a fresh key, which doesn't give
    // the host name away. Other addresses, and posts that aren't there, give null.
    pathForUser({ hostname: host, pathname }: URL) {
      const post = host === hostname && findPost(pathname)
      if (!post) return null
      const key = randomText()
      openedPosts.set(key, post)
      return `/tiktok-posts/${key}`
    },
    answers,
    /** What has been posted, the latest first. */
    posts: () => state.posts,
    /** Ends an account's sign-ins, while its browsers still have their cookies. */
    signOut(username: string) {
      const isMeant = isOf(username)
      state.signIns = state.signIns.filter((open) => !isMeant(open))
    },
    /** Gives an account another name, as its user may. */
    rename(from: string, to: string) {
      const isMeant = isOf(from)
      const renamed = <Entry extends { username: string }>(entry: Entry) =>
        isMeant(entry) ? { ...entry, username: to } : entry
      // The new name takes over the account's number, and the old name gets a fresh one, so
      // whoever uses it next counts as another account. Both go in front because `userIdOf` takes
      // the first match, which matters when a name is used again.
      state.userIds = [
        { username: to, userId: userIdOf(from) },
        { username: from, userId: newNumber() },
        ...(state.userIds ?? []),
      ]
      state.signIns = state.signIns.map(renamed)
      state.posts = state.posts.map(renamed)
    },
  }
}

/** An answer that breaks off, or never comes. */
const unanswered = (how: 'lost' | 'silent') =>
  new Response(
    new ReadableStream({
      // `silent` neither sends nor closes anything, so its reader goes on waiting, while `lost`
      // makes reading the body fail.
      start(body) {
        if (how === 'lost') body.error(new Error('The answer is lost.'))
      },
    }),
  )

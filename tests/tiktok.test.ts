import { createHash } from 'node:crypto'
import { readdir, readlink, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { type ApiSession, defaultPostSettings, type UploadStartRequest } from '../common/tiktok'
import { isRunning } from '../host/lib/scratch'
import { REFUSALS, type SiteAnswers, usualAnswers } from '../service/tiktok/answers'
import { invoke, startApplication } from './support/application'
import { signIn } from './support/signIn'

type Site = Awaited<ReturnType<typeof app.service.tiktok>>
type Profile = { id: string; username: string; userDataDir: string; loginStatus: string }

let app: Awaited<ReturnType<typeof startApplication>>
let site: Site
let session: ApiSession
beforeAll(async () => {
  app = await startApplication()
  await signIn(app)
  site = await app.service.tiktok()
  // The token that `signIn` saved; uploads and the daily quota are asked for with it.
  const token = await app.page.evaluate(() => api.secrets.load())
  session = { token: token ?? '', apiBaseUrl: app.service.address }
  await app.page.goto(new URL('/tiktok-profiles', app.page.url()).href)
})
// Only the answers go back to normal. Posts of earlier tests aren't touched here, which is why
// later ones count from `before`.
beforeEach(() => void Object.assign(site.answers, usualAnswers()))
afterAll(() => app.stop())

const press = async (name: string) => {
  const button = await app.page.waitForSelector(`::-p-aria([name="${name}"][role="button"])`)
  await button?.click()
}
/** The page kept them before the host did. */
const profiles = async () =>
  (await invoke(app.page, 'tiktok:profiles_list')) ??
  app.page.evaluate(() => JSON.parse(localStorage.getItem('quorvane:tiktok-profiles') ?? '[]'))
/**
 * The first of the list, so this relies on the tests keeping to a single account.
 */
const shopA = async (): Promise<Profile> => (await profiles())[0]

/** Signs in with this name, and waits for the account that has it. */
async function addProfile(username: string) {
  site.answers.signIn = username
  await press('Add profile')
  // The press only starts the sign-in, so the name is awaited in the list.
  await expect.poll(async () => (await shopA())?.username).toBe(username)
}

/** The browser that has an account's folder. */
const browserOf = async ({ userDataDir }: Profile) =>
  Number((await readlink(join(userDataDir, 'SingletonLock'))).split('-').at(-1))

async function aPost(more: Partial<UploadStartRequest> = {}): Promise<UploadStartRequest> {
  const { id, userDataDir } = await shopA()
  const videoPath = join(app.folder, 'Áo dài 50%.mp4')
  // The content matters: a later test compares its SHA-256 with that of the file the site
  // received.
  await writeFile(videoPath, 'a video')
  return {
    jobId: crypto.randomUUID(),
    profileId: id,
    tiktokUsername: 'shop_a',
    userDataDir,
    proxy: null,
    videoPath,
    caption: 'Áo dài',
    settings: defaultPostSettings(),
    ...more,
  }
}

/**
 * The form in which the site tells a post's time: milliseconds, or null for one that isn't
 * scheduled.
 */
const timeOf = ({ settings: { whenToPost } }: UploadStartRequest) =>
  whenToPost.kind === 'schedule' ? Date.parse(whenToPost.dateISO) : null

test('an account that signs in again has one folder, and knows when its sign-in has ended', async () => {
  await addProfile('shop_a')
  const { id } = await shopA()
  // The same name in capitals is the same account: the id stays, and the list keeps one entry.
  await addProfile('SHOP_A')
  expect(await profiles()).toMatchObject([{ id, loginStatus: 'ok' }])
  await expect.poll(() => readdir(join(app.userData, 'tiktok-profiles'))).toHaveLength(1)

  site.signOut('shop_a')
  await press('Check login: @SHOP_A')
  await app.page.waitForSelector('::-p-text(Login expired)')
  // Signed in again for the tests that follow.
  await addProfile('shop_a')
})

test('a video is posted as asked, also while the page is loaded again, and only once', async () => {
  // This zone is 5 hours and 45 minutes ahead of UTC, so a schedule entered in the wrong zone
  // misses by an odd quarter of an hour.
  const proxy = { server: '127.0.0.1:1', timezone: 'Asia/Kathmandu' }
  // Holds what is easily split wrongly: a mention with a dot inside and another after it, and an
  // e-mail address that must not become a link.
  const caption = 'Áo dài của @shop.b. #sale\n50%, hỏi lan@shop.vn 🎉'
  const tomorrow = new Date(Date.now() + 24 * 3600_000)
  const asked = {
    whoCanWatch: 'friends',
    allowComment: false,
    allowReuse: true,
    discloseContent: true,
    aiGenerated: true,
  } as const
  const settings = { ...defaultPostSettings(tomorrow), ...asked }
  const job = await aPost({ proxy, caption, settings })
  const browser = new Promise<number>((resolve) => {
    // The site calls this in the middle of the upload, so the page is loaded again while the job
    // still runs.
    site.answers.upload = async () => {
      resolve(await browserOf(await shopA()))
      await app.page.reload()
      return 'uploaded' as const
    }
  })
  invoke(app.page, 'tiktok:upload_start', job, session).catch(() => {}) // its page is gone by then

  const states = () => invoke(app.page, 'tiktok:upload_job_states')
  const browserPid = await browser
  // The reload took the first call's answer with it, so the end of the job is read from the host's
  // states.
  await expect.poll(async () => (await states()).active).toEqual([])
  expect(isRunning(browserPid)).toBe(false)

  const sha256 = createHash('sha256').update('a video').digest('hex')
  expect(site.posts()).toMatchObject([
    {
      ...asked,
      caption,
      links: ['@shop.b', '#sale'],
      file: { sha256 },
      scheduledFor: timeOf(job),
    },
  ])
  const [post] = site.posts()
  // The same job once more: it answers with the address of the first post, and the site still
  // counts one.
  const { postUrl } = await invoke(app.page, 'tiktok:upload_start', job, session)
  expect(postUrl).toBe(new URL(`/@shop_a/video/${post?.id}`, site.address).href)
  expect((await states()).ledger[job.jobId]).toMatchObject({ phase: 'completed', postUrl })
  expect(site.posts()).toHaveLength(1)

  // Another profile with the same username is told of the same single post, so the quota follows
  // the account and not the profile.
  const elsewhere = { accounts: [{ profileId: 'elsewhere', username: 'shop_a' }] }
  const { posted } = await invoke(app.page, 'tiktok:daily_quota', elsewhere, session)
  expect(posted).toEqual({ [job.profileId]: 1, elsewhere: 1 })
})

test('what may have been posted when the browser was lost is never posted again', async () => {
  const before = site.posts().length
  const job = await aPost()
  site.answers.pickers = 'old'
  // By now the site has been asked to post, and it does so, but the browser dies before it can
  // hear of it.
  site.answers.post = async () => {
    process.kill(await browserOf(await shopA()), 'SIGKILL')
    return 'posted' as const
  }
  const start = () => invoke(app.page, 'tiktok:upload_start', job, session)
  await expect(start()).rejects.toThrow('Browser closed')
  const { ledger } = await invoke(app.page, 'tiktok:upload_job_states')
  // This phase stays in the ledger as the sign that a post may exist, and the second start is
  // refused.
  expect(ledger[job.jobId]?.phase).toBe('post_clicked')
  await expect(start()).rejects.toThrow('posted already')
  expect(site.posts()).toHaveLength(before + 1)
  expect(site.posts()[0]).toMatchObject({ scheduledFor: timeOf(job) })
})

test('a window that somebody closes before the post is opened once more', async () => {
  const before = site.posts().length
  let tries = 0
  site.answers.upload = async () => {
    // Only the first try loses its browser. This is before the post, so trying again can't post
    // twice: two uploads, one post.
    if (++tries === 1) process.kill(await browserOf(await shopA()), 'SIGKILL')
    return 'uploaded' as const
  }
  await invoke(app.page, 'tiktok:upload_start', await aPost(), session)
  expect([tries, site.posts().length]).toEqual([2, before + 1])
})

// The second column is looked for in the error's message. In the last row the upload never ends,
// so the case passes only if the missing button is noticed before that.
test.each<[string, string, Partial<SiteAnswers>]>([
  ['a puzzle', 'TikTokPersonNeeded', { puzzle: true }],
  ['a refusal without a reason', 'TikTokPersonNeeded', { post: () => REFUSALS.unknown }],
  ['a private account', 'TikTokAccountPrivate', { isPrivate: true }],
  [
    'a page without its button',
    'TikTokPageChanged',
    { postButton: 'publish_button', upload: () => new Promise(() => {}) }, // it doesn't wait for that
  ],
])('%s posts nothing, and is told as %s', async (_what, name, answers) => {
  const before = site.posts().length
  const job = await aPost()
  // Set after `beforeEach` has restored the usual answers, so they hold for this row alone.
  Object.assign(site.answers, answers)
  await expect(invoke(app.page, 'tiktok:upload_start', job, session)).rejects.toThrow(name)
  const { ledger } = await invoke(app.page, 'tiktok:upload_job_states')
  expect(ledger[job.jobId]?.phase).toBe('failed')
  expect(site.posts()).toHaveLength(before)
})

/** A day that the calendar of its month shows twice, for the next month begins below. */
function ambiguousDay() {
  const day = new Date()
  // Starts with tomorrow and stops at a day from 1 to 5: on the 3rd it gives the 4th, on the 5th
  // the 1st of the next month.
  do day.setDate(day.getDate() + 1)
  while (day.getDate() > 5)
  return day
}

test('an account is known by its number, whatever its name', async () => {
  const { userDataDir } = await shopA()
  const account = { userDataDir, proxy: null }
  const { userId: tiktokUserId } = await invoke(app.page, 'tiktok:profile_verify', account)
  // Only the site learns the new name; the job below still says `shop_a`, so the number alone can
  // find the account.
  site.rename('shop_a', 'shop_c')
  site.answers.pickers = 'bare'
  const job = await aPost({ tiktokUserId, settings: defaultPostSettings(ambiguousDay()) })
  const posted = await invoke(app.page, 'tiktok:upload_start', job, session)
  expect(posted.account).toEqual({ username: 'shop_c', userId: tiktokUserId })
  expect(site.posts()[0]).toMatchObject({ username: 'shop_c', scheduledFor: timeOf(job) })

  const before = site.posts().length
  // First a wrong number with the right name, then the old name without a number. Neither matches
  // the account that is signed in, so both are refused before anything is posted.
  for (const other of [{ tiktokUserId: '1', tiktokUsername: 'shop_c' }, {}]) {
    const another = invoke(app.page, 'tiktok:upload_start', await aPost(other), session)
    await expect(another).rejects.toThrow('Another account')
  }
  expect(site.posts()).toHaveLength(before)
})

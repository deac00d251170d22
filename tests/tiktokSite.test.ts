/*
 * Tests the service's TikTok site in a real browser, together with the host's helpers that count
 * presses, drop connections and listen for the answer to a post. The tests share one folder,
 * service and page, and their order matters: the last one needs the sign-in as shop_c from the
 * second and the address where the fourth leaves the page. start may be called again after
 * service.stop(); it replaces service and site, so site.address must be read anew.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Browser, Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { enqueueWrite, readFileGraceful } from '../host/lib/atomicFile'
import { startService } from '../service/service'
import { launchBrowser, patient } from './support/browser'

let folder: string
let service: Awaited<ReturnType<typeof startService>>
let site: Awaited<ReturnType<typeof service.tiktok>>
let browser: Browser
let page: Page
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-tiktok-'))
  await start()
  browser = await launchBrowser()
  page = patient(await browser.newPage())
})
afterAll(async () => {
  await browser.close()
  await service.stop()
  await rm(folder, { recursive: true })
})

/**
 * With port 0 the system picks a free port, so the address may differ after a restart. The last
 * test passes the former port, for pages that are already open. The folder stays the same and
 * carries over what the site knows.
 */
async function start(port = 0) {
  service = await startService({
    resourcesDir: folder,
    publishedDir: folder,
    kept: { folder, port, read: readFileGraceful, write: enqueueWrite },
  })
  site = await service.tiktok()
}

const open = (path: string) => page.goto(new URL(path, site.address).href)

/** Posts as the upload page does. */
const post = (caption: string) =>
  page.evaluate(async (caption) => {
    // The upload comes first, since the post names its video by the id from this answer.
    const sent = await fetch('/upload/a.mp4', { method: 'PUT', body: 'a video' })
    const { videoId } = await sent.json()
    const settings = { allowComment: true, allowReuse: true, discloseContent: false }
    const body = { ...settings, aiGenerated: false, visibility: 0, scheduleTime: null }
    await fetch('/tiktok/web/project/post/v1/', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ ...body, videoId, caption }),
    })
  }, caption)

test('keeps who is signed in, and shows a post to nobody but its user', async () => {
  site.answers.signIn = 'Shop_A'
  await open('/login')
  await post('Áo thun')
  await open('/tiktokstudio/content')
  const link = await page.$eval(
    '[data-tt=components_PostInfoCell_a]',
    (post) => (post as HTMLAnchorElement).href,
  )
  await service.stop()
  await start()
  await open('/tiktokstudio/content')
  expect(await page.$$('[data-tt=components_PostInfoCell_a]')).toHaveLength(1)

  // The link still has the port from before the restart. The pattern skips the colon of http:,
  // which no digit follows, and so changes just the port, as from :5000 to :6000.
  const opened = await service.addressForUser(
    link.replace(/:\d+/, `:${new URL(site.address).port}`),
  )
  expect(opened).not.toContain(site.hostname)
  // These requests come from outside the browser and don't have its sign-in. They run one after
  // another: the address opens the post once, is gone the second time, and the service's own
  // address has no login page.
  const answers = [
    await fetch(opened),
    await fetch(opened),
    await fetch(`${service.address}/login`),
  ]
  expect(answers.map(({ status }) => status)).toEqual([200, 404, 404])
  expect(await answers[0]?.text()).toContain('Áo thun')

  // The account signed in as Shop_A, so its name is matched whatever the case of its letters.
  site.signOut('SHOP_A')
  await open('/tiktokstudio/content')
  expect(new URL(page.url()).pathname).toBe('/login')
})

test('an account keeps its number under another name, and whoever takes the old one has another', async () => {
  const signIn = async (username: string) => {
    site.answers.signIn = username
    await open('/login')
    return userId()
  }
  const userId = () =>
    page.evaluate(async () => {
      const answer = await fetch('/passport/web/account/info/')
      return (await answer.json()).data.user_id_str
    })
  // If shop_b gets number 7, the number stays 7 under the name Shop_C and after a restart. A new
  // sign-in as shop_b gets another number, and shop_c leads back to 7.
  const first = await signIn('shop_b')
  site.rename('shop_b', 'Shop_C')
  expect(await userId()).toBe(first)
  await service.stop()
  await start()
  await open('/tiktokstudio')
  expect(await userId()).toBe(first)
  expect(await signIn('shop_b')).not.toBe(first)
  expect(await signIn('shop_c')).toBe(first)
})

test('whether a person is at the window is not told by what is asked of its page', async () => {
  const { countPresses } = await import('../host/commands/tiktok/studio/chrome')
  // Asking twice gives 0 both times, so asking doesn't count as a press. One key and one click
  // then make 2.
  const counts = [await countPresses(page), await countPresses(page)]
  await page.keyboard.press('Tab')
  await page.mouse.click(5, 5)
  counts.push(await countPresses(page))
  expect(counts).toEqual([0, 0, 2])
})

test('a request on a new connection arrives once, also where the line breaks off', async () => {
  const { forgetConnections } = await import('../host/commands/tiktok/studio/chrome')
  let posts = 0
  const server = createServer((request, response) => {
    if (request.method !== 'POST') return response.end()
    posts++
    // The connection breaks after the request has arrived and before any answer.
    request.socket.resetAndDestroy()
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  await page.goto(`http://127.0.0.1:${(server.address() as AddressInfo).port}`)
  // Three requests at once leave open connections behind, which the browser would use again. It
  // repeats a request by itself when such a connection breaks, and posts would be 2. Forgetting
  // them makes the post go out on a new one.
  await page.evaluate(() => Promise.all(['/a', '/b', '/c'].map((path) => fetch(path))))
  await forgetConnections(browser)
  const post = page.evaluate(() => fetch('/post', { method: 'POST' }))
  await expect(post).rejects.toThrow('Failed to fetch')
  expect(posts).toBe(1)
  // The page leaves this server before it closes, and the next test opens its second page at the
  // same address.
  await open('/tiktokstudio')
  server.closeAllConnections()
  server.close()
})

test('what never left the computer is told from what TikTok may have, and nothing follows it', async () => {
  // Read now, because the service is stopped before the port is needed again.
  const port = Number(new URL(site.address).port)
  // Set before the import, so that it is there for whatever the module reads while it loads.
  vi.stubEnv('QUORVANE_TIKTOK', site.address)
  const { hearPostAnswers } = await import('../host/commands/tiktok/studio/postAnswers')
  const other = patient(await browser.newPage())
  await other.goto(page.url())
  const ask = (from: Page) =>
    from.evaluate(() => fetch('/tiktok/web/project/post/v1/', { method: 'POST' }))

  // The service stops while it is answering. The request has arrived, but the page gets no answer,
  // so the outcome claims no post and yet isn't an error.
  site.answers.post = async () => {
    await service.stop()
    return 'posted' as const
  }
  const arrived = await hearPostAnswers(page, 'shop_c')
  await expect(post('Áo dài')).rejects.toThrow('Failed to fetch')
  expect(arrived.outcome).toEqual({ isPosted: false, postUrl: null })

  // The service is already down here, so this request can't have arrived, and the outcome is a
  // plain failure.
  const unsent = await hearPostAnswers(other, 'shop_c')
  await expect(ask(other)).rejects.toThrow('Failed to fetch')
  expect(unsent.outcome).toMatchObject({ name: 'TikTokUploadFailed' })

  unsent.isOver = true
  // The site is back at the port that both pages know. Requests that still fail are therefore held
  // back on the browser's side.
  await start(port)
  for (const from of [page, other]) await expect(ask(from)).rejects.toThrow('Failed to fetch')
})

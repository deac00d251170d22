/*
 * Draws overlay templates in a hidden browser and judges the pictures by their edges, their
 * colours and the number of pictures taken. A loopback server hands out the built page from
 * dist/ui, the hidden browser opens it, and captureOverlayPng runs in a runtime that provides the
 * worker thread. Most tests go through capture, which turns a template, a state and a
 * configuration into plain numbers. The captures share one browser and often run side by side, so
 * each keeps its own count.
 */
import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { ManagedRuntime } from 'effect'
import { decode } from 'fast-png'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { captureOverlayPng } from '../host/overlay/captureOverlayPng'
import { WorkerThread } from '../host/services/WorkerThread'
import { contentSecurityPolicy } from '../host/shell/contentSecurityPolicy'
import { HiddenBrowser } from '../host/shell/HiddenBrowser'
import { LoopbackServer } from '../host/shell/LoopbackServer'
import { pageFiles } from '../host/shell/pageFiles'
import type { HiddenPages } from '../host/shell/Shell'
import { rootDir } from './support/application'
import { removeFolder } from './support/removeFolder'

const runtime = ManagedRuntime.make(WorkerThread.layer)
let folder: string
let server: LoopbackServer
let pages: HiddenBrowser

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvane-overlay-'))
  server = new LoopbackServer({
    appDataDir: folder,
    page: pageFiles(join(rootDir, 'dist/ui')),
    bridgeScript: () => '',
    contentSecurityPolicy: contentSecurityPolicy('http://127.0.0.1:1'),
    answer: () => null,
  })
  // The port is known only after the start, so the browser is created afterwards.
  const port = await server.start()
  pages = new HiddenBrowser(folder, () => `http://127.0.0.1:${port}`)
})

afterAll(async () => {
  // The browser goes first, while the server that its pages load from still answers.
  await pages.stop()
  server.stop()
  await runtime.dispose()
  await removeFolder(folder)
})

/**
 * Made for toSatisfy: the limits come first, the drawn area second. A blank picture is refused,
 * since its edges could lie within the limits by chance. Edges that touch a limit count as inside.
 */
const isWithin =
  ({ left, top, right, bottom }: { left: number; top: number; right: number; bottom: number }) =>
  (drawn: Awaited<ReturnType<typeof capture>>) =>
    !drawn.blank &&
    drawn.left >= left &&
    drawn.top >= top &&
    drawn.right <= right &&
    drawn.bottom <= bottom

/** Tells the edges of all that is drawn, in even numbers, and how many pictures it took. */
async function capture(template: string, state: string, config?: object, scale = 1) {
  let pictures = 0
  const counted: HiddenPages = {
    async open(path, size) {
      const page = await pages.open(path, size)
      const takePicture = () => {
        pictures++
        return page.takePicture()
      }
      // The page is copied with one method replaced, so captureOverlayPng works as usual while its
      // pictures are counted.
      return { ...page, takePicture }
    },
  }
  const cfg = config ? Buffer.from(JSON.stringify(config)).toString('base64') : ''
  // The scale changes the size of the page alone: 0.1 gives 108 by 192 with the same
  // configuration.
  const request = { cfg, state, width: 1080 * scale, height: 1920 * scale, template }
  const { png, ...area } = await runtime.runPromise(captureOverlayPng(counted, request))
  const { data } = decode(png)
  // Four bytes make a pixel: red, green, blue, alpha. A visible pixel counts as coloured when red
  // and blue differ, so white (255, 255, 255) does not and orange (255, 120, 0) does.
  const isColourful = data.some((red, at) => at % 4 === 0 && data[at + 3] && red !== data[at + 2])
  // Right and bottom are the first column and row after the drawing, so a full width gives 1080
  // and not 1079.
  const [right, bottom] = [area.x + area.width, area.y + area.height]
  return { pictures, isColourful, blank: area.blank, left: area.x, top: area.y, right, bottom }
}

/**
 * The place of the title text in a video of 1080 by 1920.
 */
const BOX = { left: 38, top: 1184, right: 1042, bottom: 1696 }

test('the parts of a torn title are drawn side by side, each alone in its place', async () => {
  const [band, box, slogan] = await Promise.all([
    capture('tiktok-torn', 'band'),
    capture('tiktok-torn', 'boxFull'),
    capture('tiktok-torn', 'slogan'),
  ])
  expect(band).toMatchObject({ left: 0, right: 1080, bottom: 1920 })
  // The band may begin at 1920 - 723 = 1197 at the highest.
  expect(band).toSatisfy(isWithin({ left: 0, top: 1920 - 723, right: 1080, bottom: 1920 }))
  expect(box).toSatisfy(isWithin(BOX))
  // 1440 is the middle between 1184 and 1696, so the slogan keeps to the lower half of the box.
  expect(slogan).toSatisfy(isWithin({ ...BOX, top: 1440 }))
})

test('what no template knows is drawn as a whole torn title', async () => {
  const drawn = await capture('of-an-older-version', 'band2')
  expect(drawn).toMatchObject({ left: 0, right: 1080, bottom: 1920 })
  // The band alone starts at 1197 or lower. A top under 1194 therefore proves that the title box
  // was drawn with it.
  expect(drawn.top).toBeLessThan(BOX.top + 10)
})

test('a text too long for the box becomes smaller; the video would cut off the rest', async () => {
  // These make 72 and 600 characters.
  const title = 'Bí quyết '.repeat(8)
  const description = 'Sản phẩm này mình đã dùng thử suốt ba tháng liền. '.repeat(12)
  expect(await capture('tiktok-torn', 'boxFull', { title, description })).toSatisfy(isWithin(BOX))
})

test('each layer of a free design is drawn alone', async () => {
  // x and y name the middle of a layer as a share of the video. The first box spans 0.25 ± 0.125 ×
  // 2 of the width, which is 0 to 540, and 0.5 ± 0.05 of the height, which is 864 to 1056. The
  // text would break a page that put it into a script or an attribute unescaped.
  const layers = [
    { kind: 'box', x: 0.25, y: 0.5, width: 0.5, height: 0.1, background: '#fff' },
    { kind: 'box', background: '#000' },
    { text: '</script> "Đẹp" 😳', y: 0.1 },
  ]
  const [box, text] = await Promise.all([
    capture('freeform', 'layer-0', { layers }),
    capture('freeform', 'layer-2', { layers }),
  ])
  expect(box).toMatchObject({ left: 0, top: 864, right: 540, bottom: 1056 })
  expect(text).toSatisfy(isWithin({ left: 76, top: 100, right: 1004, bottom: 300 }))
})

test('a small preview of a title looks like the video', async () => {
  const config = { layers: [{ text: 'Giảm giá\nchỉ hôm nay', fontSize: 32, background: '#000' }] }
  const [video, preview] = await Promise.all(
    [1, 0.1].map(async (scale) => {
      // Dividing by the scale brings both results to pixels of the video: an edge at 12 in the
      // preview counts as 120.
      const { left, top, right, bottom } = await capture('freeform', 'layer-0', config, scale)
      return [left, top, right, bottom].map((edge) => edge / scale)
    }),
  )
  const differences = video?.map((edge, index) => Math.abs(edge - (preview?.[index] ?? 0)))
  expect(Math.max(...(differences ?? []))).toBeLessThanOrEqual(20) // two pixels of the preview
})

test('emoji have their colours', async () => {
  const [emoji, plain] = await Promise.all(
    ['🔥', 'Sale'].map((text) => capture('freeform', 'layer-0', { layers: [{ text }] })),
  )
  expect([emoji?.isColourful, plain?.isColourful]).toEqual([true, false])
})

test('one picture is enough where there is nothing to draw', async () => {
  // A lone space counts as nothing, just like an empty line or a template without a configuration.
  const empty = await Promise.all([
    capture('tiktok-torn', 'slogan', { bannerLine1: '', bannerLine2: ' ' }),
    capture('freeform', 'layer-0', { layers: [{ text: ' ' }] }),
    capture('custom', 'custom'),
  ])
  expect(empty).toMatchObject(Array(3).fill({ blank: true, pictures: 1 }))
})

test('Vietnamese letters are drawn in the font of the others', async () => {
  const page = await pages.open('/overlay-capture.html?state=boxFull', {
    width: 1080,
    height: 1920,
  })
  // This page is opened without capture, so the test itself supplies the configuration and waits
  // until the page reports that it is ready.
  await page.evaluate('__OVERLAY_CFG__ = ""')
  await expect.poll(() => page.evaluate('__OVERLAY_READY__ === true')).toBe(true)
  // Browsers load a font file with a unicode range when a character of that range is used. U+1EA0
  // is the Vietnamese letter Ạ, so a loaded face of weight 900 with that range shows that no
  // substitute font was needed.
  const isLoaded = `[...document.fonts].some(({ weight, status, unicodeRange }) =>
    weight === '900' && status === 'loaded' && unicodeRange.includes('1EA0'))`
  expect(await page.evaluate(isLoaded)).toBe(true)
  await page.close()
})

test('accents that were typed as signs of their own look no different', async () => {
  const drawn = (text: string) => capture('freeform', 'layer-0', { layers: [{ text }] })
  const text = 'Quyết'.repeat(3)
  // In NFD the letter ế becomes an e with two separate marks, so 'Quyết' grows from 5 to 7 code
  // points. Edges, colours and the number of pictures must all agree.
  expect(await drawn(text.normalize('NFD'))).toEqual(await drawn(text))
})

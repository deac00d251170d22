import { mkdtemp, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { expect } from 'vitest'
import type { startApplication } from './application'
import { ffmpeg } from './clips'
import { removeFolder } from './removeFolder'

type Application = Awaited<ReturnType<typeof startApplication>>

/** Exports what the video editor shows, and answers the file. */
export async function exportVideo({ page, folder, answers }: Application, name: string) {
  const file = join(folder, name)
  answers.saveDialog.push(file)
  await page.locator('text/Export').click()
  await page.locator('text/MP4 - video').click()
  await page.waitForSelector('text/Video exported')
  await page.waitForSelector('[data-slot=dialog-footer] :focus::-p-text(Close)')
  await page.keyboard.press('Enter')
  await page.waitForSelector('[data-slot=dialog-popup]', { hidden: true })
  return file
}

/** The canvas, once it shows all of what is at the playhead. A copy of a film may have to be made for that. */
const DRAWN = '[data-slot=preview-frame]:not(:has([aria-busy=true], [role=progressbar])) canvas'

/** What the video editor shows at the playhead, as a PNG. */
async function previewPicture(page: Page) {
  const canvas = await page.waitForSelector(DRAWN)
  const address = await canvas?.evaluate((canvas) => (canvas as HTMLCanvasElement).toDataURL())
  return Buffer.from(address?.split(',')[1] ?? '', 'base64')
}

const frameFilter = (frame: number) =>
  `select=eq(n\\,${frame}),scale=in_color_matrix=bt709,format=rgb24`

interface Size {
  width: number
  height: number
}

/** The red, green and blue of a video's frame in this size. */
export function framePixels(file: string, frame: number, { width, height }: Size) {
  const small = `${frameFilter(frame)},scale=${width}:${height}:flags=area`
  return ffmpeg('-i', file, '-vf', small, '-frames:v', '1', '-f', 'rawvideo', '-')
}

/**
 * Compares what the preview shows with that frame of the exported video, both in this size. Where `missesIn` names
 * anything that differs, this fails and leaves both pictures.
 */
export async function comparePreview(
  page: Page,
  file: string,
  frame: number,
  size: Size,
  missesIn: (seen: Buffer, exported: Buffer) => unknown[],
) {
  const picture = await previewPicture(page)
  const folder = await mkdtemp(join(tmpdir(), 'quorvane-unlike-'))
  const [preview, exported] = [join(folder, 'preview.png'), join(folder, 'exported.png')]
  await writeFile(preview, picture)
  await ffmpeg('-i', file, '-vf', frameFilter(frame), '-frames:v', '1', exported)
  const misses = missesIn(await framePixels(preview, 0, size), await framePixels(exported, 0, size))
  if (misses.length === 0) await removeFolder(folder)
  const message = `Frame ${frame} is not exported as it is seen. Compare ${preview} with ${exported}`
  expect(misses, message).toEqual([])
}

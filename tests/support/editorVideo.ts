import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import type { startApplication } from './application'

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

/** The red, green and blue of what its preview shows, in this size. */
export const previewPixels = (page: Page, width: number, height: number) =>
  page.$eval(
    '[data-slot=preview-frame] canvas',
    (canvas, width, height) => {
      const context = new OffscreenCanvas(width, height).getContext('2d')
      if (!context) throw new Error('There is no canvas')
      context.imageSmoothingQuality = 'high'
      context.drawImage(canvas as HTMLCanvasElement, 0, 0, width, height)
      return [...context.getImageData(0, 0, width, height).data].filter((_, at) => at % 4 < 3)
    },
    width,
    height,
  )

import type { Page } from 'puppeteer-core'

/** Drops files and folders at a place of the page, as from another program. */
export async function dropFiles(page: Page, files: string[], { x, y } = { x: 100, y: 100 }) {
  const session = await page.createCDPSession()
  const data = { items: [], files, dragOperationsMask: 1 }
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
    await session.send('Input.dispatchDragEvent', { type, x, y, data })
  }
}
